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

/// What one day of a calendar gives.
struct CalendarRewardTableEntry {
  std::int32_t day = 0;  ///< the number that its cell shows
  std::string rewardDesc;
  std::vector<RewardItem> rewardItems;
  std::string notifString;
};

/// The days of a calendar in their order.
class CalendarRewardTable {
 public:
  /// Made when first asked for. Of each calendar the last version is kept.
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

/// The gifts for coming back. The server gives them; the account learns at each login how far its calendars are.
class DailyLoginRewardsManager final : public FeatureManager {
 public:
  enum class CalendarTypes : std::int32_t { NONE, DAILY, NEWPLAYER, LAPSED };
  using Table = std::shared_ptr<const CalendarRewardTable>;

  explicit DailyLoginRewardsManager(ClientAccountData& account) : account_(account) {}
  void Start(const LoginAccountData&) override;
  void LocalPlayerDidLogin() override;

  /// Whether the story has come to it.
  static bool CalendarUnlocked(CalendarTypes kind);
  /// Of no kind: the calendar that matters now. Null without one.
  Table GetCurrentTable(CalendarTypes kind) const;
  std::int32_t GetNumGranted(CalendarTypes kind) const;
  bool HasCompletedNewPlayerCalendar() const;
  bool HasActiveLapsedPlayerCalendar() const;
  DateTime GetLapsedExpirationTime() const;  ///< now, when there is nothing left to expire
  bool HasDailyLoginCalendar() const { return GetCurrentTable(CalendarTypes::NONE) != nullptr; }

  void RequestCalendarReward();
  /// For testers: all calendars begin anew.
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
