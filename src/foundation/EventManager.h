#pragma once

#include <functional>
#include <memory>
#include <source_location>
#include <type_traits>
#include <typeindex>
#include <utility>

namespace corvane {

class JsonObject;

/// Base of every event. Classes are named after what happened and stand in the `events.h` of the folder that fires
/// them.
class EventManagerEvent {
 public:
  virtual ~EventManagerEvent() = default;
  /// Events that a recorded battle holds write themselves here; the others have no stored form.
  virtual void ToJson(JsonObject& out) const;
};

/// Keeps a listener subscribed. Once it has gone, the listener is never called again, also not in a dispatch under way.
class Subscription {
 public:
  Subscription() = default;
  /// For whoever hands out subscriptions: keeps the listener here and only watches it.
  explicit Subscription(std::shared_ptr<void> listener) : listener_(std::move(listener)) {}
  Subscription(Subscription&&) noexcept = default;
  Subscription& operator=(Subscription&&) noexcept = default;

  void Cancel() { listener_.reset(); }
  explicit operator bool() const { return listener_ != nullptr; }

 private:
  std::shared_ptr<void> listener_;
};

/// The bus of the process: who subscribed to exactly this class of event is called at once, in the order of
/// subscription. A listener added during a dispatch hears later events only; one that throws is logged, with where it
/// subscribed, and the others still run. Main thread only.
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
