#pragma once

#include <functional>
#include <map>
#include <typeindex>

#include "engine/Binding.h"
#include "features/notifications/NotificationsManager.h"

namespace corvane {

/// Shows waiting notifications one after another, never above a dialog. Part of the map's screen. Features register
/// what happens with their notifications at startup:
///
///   NotificationsHandler::On<RateGameEvent>([](const auto&) { AskForRating(); });
class NotificationsHandler : public engine::Component {
 public:
  /// Notifications without a rule stay in their queue. `pause` is the time in seconds before the next notification, so
  /// that the player can see the effect of this one.
  template <class Notif>
  static void On(std::function<void(const std::shared_ptr<const Notif>&)> show, float pause = 0) {
    Add<Notif>([show = std::move(show)](const auto& notif) { show(std::static_pointer_cast<const Notif>(notif)); },
               pause);
  }

  void Bind(engine::Binding& bind) override { bind.Value("waitForDialogs", waitForDialogs_, true); }
  void OnLateStep() override;

 private:
  template <class Base>
  struct Rule {
    std::function<void(const std::shared_ptr<const Base>&)> show;
    float pause = 0;
  };
  template <class Base>
  using Rules = std::map<std::type_index, Rule<Base>>;
  template <class Base>
  static Rules<Base>& All() {
    static Rules<Base> rules;
    return rules;
  }
  template <class Notif, class Show>
  static void Add(Show show, float pause) {
    using Base = std::conditional_t<std::is_base_of_v<EventManagerEvent, Notif>, EventManagerEvent, QxNetMessageBase>;
    All<Base>()[typeid(Notif)] = {std::move(show), pause};
  }
  template <class Base>
  bool ShowNext(NotificationsManager<Base>& queue, NotificationsPriority least = NotificationsPriority::Low);

  bool waitForDialogs_ = true;
  float msgCooldown_ = 0;
};

}  // namespace corvane
