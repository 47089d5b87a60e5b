#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "account/FeatureManager.h"
#include "foundation/DateTime.h"
#include "gamedata/RewardTexts.h"
#include "protocol/dailyloginrewards.h"

namespace corvane {

/// The rewards of a day.
struct CalendarRewardTableEntry {
  std::int32_t day = 0;  ///< number shown in the cell
  std::string rewardDesc;
  std::vector<RewardItem> rewardItems;
  std::string notifString;
};

/// The days of a calendar.
class CalendarRewardTable {
 public:
  /// Creates the table on first use. Only the last requested version of each calendar is kept.
  static std::shared_ptr<const CalendarRewardTable> getTable(const std::string& calendarId, std::int32_t version);

  CalendarRewardTable(std::string calendarId, std::int32_t version);
  std::int32_t GetRewardsLength() const { return static_cast<std::int32_t>(rewardEntries.size()); }
  const CalendarRewardTableEntry& getRewardByIndex(std::int32_t index) const {
    return rewardEntries.at(static_cast<std::size_t>(index));
  }

  std::string ID;
  std::int32_t Version;
  std::vector<CalendarRewardTableEntry> rewardEntries;

 private:
  friend class DailyLoginRewardsManager;
  static inline std::map<std::string, std::shared_ptr<const CalendarRewardTable>> _parsedTables;
};

/// Rewards for daily logins. Requested at each login and at midnight once the story has unlocked the calendars. The
/// server grants them and answers with the state of all calendars.
class DailyLoginRewardsManager final : public FeatureManager {
 public:
  enum class CalendarTypes : std::int32_t { NONE, DAILY, NEWPLAYER, LAPSED };
  using Table = std::shared_ptr<const CalendarRewardTable>;

  explicit DailyLoginRewardsManager(ClientAccountData& account) : account_(account) {}
  void Start(const LoginAccountData&) override;
  void LocalPlayerDidLogin() override;

  /// True if the player's progress in the story unlocks this calendar.
  static bool CalendarUnlocked(CalendarTypes kind);
  /// `NONE` returns the calendar that currently applies. Null if there is none.
  Table GetCurrentTable(CalendarTypes kind) const;
  std::int32_t GetNumGranted(CalendarTypes kind) const;
  bool HasCompletedNewPlayerCalendar() const;
  bool HasActiveLapsedPlayerCalendar() const;
  DateTime GetLapsedExpirationTime() const;  ///< the current time if no rewards are left
  bool HasDailyLoginCalendar() const { return GetCurrentTable(CalendarTypes::NONE) != nullptr; }

  void RequestCalendarReward();
  /// For testers: resets all calendars.
  void DebugResetRewards();
  void OnDailyLoginRewardsUpdate(const QxDailyLoginRewards_RewardsDataResponse& response);

 private:
  void OnStoryProgress();
  bool HasLapsedRewardsLeft() const;
  DateTime LapsedEnd() const;

  ClientAccountData& account_;
  QxDailyLoginRewards_UpdateMessage status_;
  bool calendarsUnlocked_ = false;
  Subscription untilUnlocked_;
};

}  // namespace corvane
