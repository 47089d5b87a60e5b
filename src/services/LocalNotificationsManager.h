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

/// Takes down what the player is to be reminded of.
class Reminders {
 public:
  /// By the server's clock, with a text of the language tables. What is past is no matter, and neither is never.
  void At(DateTime date, std::string_view textKey, std::initializer_list<FormatArgument> arguments = {}) const;
  /// Of a kind of its own.
  void At(DateTime date, std::string_view textKey, const std::string& id) const;

 private:
  friend class LocalNotificationsManager;
  explicit Reminders(const char* id) : id_(id) {}
  void Schedule(DateTime date, std::string text, std::string id) const;
  const char* id_;
};

/// Calls the player back when something is ready: whoever looks away has reminders, whoever comes back has none.
///
///   LocalNotificationsManager::Add({"energyFull", [](const Reminders& remind) {
///     remind.At(LocalPlayer().CurrencyFullDate("energy"), "notif_energy_full");
///   }});
class LocalNotificationsManager final : public IService, public Tracked {
 public:
  struct Kind {
    const char* id;
    void (*find)(const Reminders& remind);  ///< only called with a player
    bool afterIntroTutorials = false;       ///< newcomers are not bothered with it
  };
  static void Add(Kind kind);
  /// When the game's day ends.
  static DateTime NextDailyReset();

  LocalNotificationsManager();
  void ScheduleLocalNotifications() const;
  void CancelAllLocalNotifications() const;

  /// A player may not want any.
  static bool NotificationsEnabled();
  static void SetNotificationsEnabled(bool enabled);

  /// When rare rifts will appear, as the server last said.
  const std::vector<DateTime>& EpicDates() const { return epicDates_; }
  /// For testers: a text that comes 15 seconds after each time the player looks away.
  std::string testNotifID;

 private:
  engine::Routine AskForEpicTimes();

  std::vector<DateTime> epicDates_;
  engine::StepHold focus_;
  Subscription login_;
};

}  // namespace corvane
