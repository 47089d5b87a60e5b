#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Driver.h"
#include "engine/Routine.h"
#include "foundation/Culture.h"
#include "foundation/DateTime.h"
#include "foundation/EventManager.h"
#include "foundation/Services.h"
#include "foundation/Tracked.h"

namespace corvane {

/// Collects the reminders for the player.
class Reminders {
 public:
  /// `date` is server time and `textKey` a localisation key. Ignores past dates and `Never`.
  void At(DateTime date, std::string_view textKey, std::initializer_list<FormatArgument> arguments = {}) const;
  /// Uses a separate id.
  void At(DateTime date, std::string_view textKey, const std::string& id) const;

 private:
  friend class LocalNotificationsManager;
  explicit Reminders(const char* id) : id_(id) {}
  void Schedule(DateTime date, std::string text, std::string id) const;
  const char* id_;
};

/// Schedules reminders when the player leaves the game and cancels them on return:
///
///   LocalNotificationsManager::Add({"energyFull", [](const Reminders& remind) {
///     remind.At(LocalPlayer().CurrencyFullDate("energy"), "notif_energy_full");
///   }});
class LocalNotificationsManager final : public IService, public Tracked {
 public:
  struct Kind {
    const char* id;
    void (*find)(const Reminders& remind);  ///< only called while a player is logged in
    bool afterIntroTutorials = false;       ///< not for new players
  };
  static void Add(Kind kind);
  /// Returns the end of the game's day.
  static DateTime NextDailyReset();

  LocalNotificationsManager();
  void ScheduleLocalNotifications() const;
  void CancelAllLocalNotifications() const;

  /// False if the player has turned them off.
  static bool NotificationsEnabled();
  static void SetNotificationsEnabled(bool enabled);

  /// The dates of rare rifts from the server.
  const std::vector<DateTime>& EpicDates() const { return epicDates_; }
  /// For testers: a text that appears 15 seconds after leaving the game.
  std::string testNotifID;

 private:
  engine::Routine AskForEpicTimes();

  std::vector<DateTime> epicDates_;
  engine::StepHold focus_;
  Subscription login_;
};

}  // namespace corvane
