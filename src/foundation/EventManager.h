#pragma once

#include <functional>
#include <memory>
#include <source_location>
#include <type_traits>
#include <typeindex>
#include <utility>

namespace corvane {

class JsonObject;

/// Base of all events. An event is named after what happened and declared in the `events.h` of the folder that fires
/// it.
class EventManagerEvent {
 public:
  virtual ~EventManagerEvent() = default;
  /// Implemented by events that recorded battles store.
  virtual void ToJson(JsonObject& out) const;
};

/// Keeps a listener subscribed. The listener is never called after this object is destroyed, even during a dispatch.
class Subscription {
 public:
  Subscription() = default;
  /// Owns the listener. The sender of the events keeps only a weak pointer.
  explicit Subscription(std::shared_ptr<void> listener) : listener_(std::move(listener)) {}
  Subscription(Subscription&&) noexcept = default;
  Subscription& operator=(Subscription&&) noexcept = default;

  void Cancel() { listener_.reset(); }
  explicit operator bool() const { return listener_ != nullptr; }

 private:
  std::shared_ptr<void> listener_;
};

/// The event bus of the process. Calls the subscribers of exactly this event class at once, in the order of
/// subscription. Listeners added during a dispatch receive only later events. Errors of a listener are logged with the
/// place of its subscription, and the others still run. Main thread only.
class EventManager {
 public:
  template <class Event>
  [[nodiscard]] static Subscription Listen(std::function<void(const Event&)> listener,
                                           std::source_location where = std::source_location::current()) {
    static_assert(std::is_base_of_v<EventManagerEvent, Event>);
    return Add(
        typeid(Event),
        [listener = std::move(listener)](const EventManagerEvent& event) {
          listener(static_cast<const Event&>(event));
        },
        where);
  }

  static void Fire(const EventManagerEvent& event);

 private:
  using Listener = std::function<void(const EventManagerEvent&)>;
  static Subscription Add(std::type_index type, Listener listener, std::source_location where);
};

}  // namespace corvane
