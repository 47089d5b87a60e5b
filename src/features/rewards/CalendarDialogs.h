#pragma once

#include <memory>
#include <set>
#include <vector>

#include "features/rewards/DailyLoginRewardsManager.h"
#include "features/rewards/RewardItemVis.h"

namespace corvane {

/// A day of a calendar with its reward, stamped if it was collected. A tap shows details.
class DailyRewardCell final : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnContentCellSelected() override;
  void SetReward(const CalendarRewardTableEntry& entry, std::int32_t index, std::int32_t numGranted);
  /// Animates the stamp.
  void PlayStamp();

 private:
  engine::Ref<RewardItemVis> rewardVis_;
  engine::Ref<engine::SceneObject> collectedStamp_;
  RewardItem shown_;
};

/// "DailyLoginItemInfo": details of a day's reward.
class DailyLoginInfoDialogController final : public RewardInfoPopUpDialogController {
 public:
  using RewardInfoPopUpDialogController::SetInfo;
  void SetInfo(const RewardItem& item, std::int32_t quantity);
};

/// Interface of all calendars.
class IRewardCalendar {
 public:
  virtual ~IRewardCalendar() = default;
  /// Animates the latest rewards, which were just received.
  virtual void AnimateNewRewards(std::int32_t number) = 0;
};

/// "DailyLoginRewards": the monthly calendar.
class DailyLoginRewardsScreenDialogController final : public ScreenDialogController,
                                                      public CellsOf<DailyRewardCell>,
                                                      public IRewardCalendar {
 public:
  static constexpr int DEFAULT_MONTHLY_CALENDAR_DISPLAY_LENGTH_MAX = 31;

  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;
  void BeginScreen() override;
  void AnimateNewRewards(std::int32_t number) override;

  int NumberOfCellsInTable() override;
  using CellsOf::ConfigureCellForIndex;
  void ConfigureCellForIndex(DailyRewardCell& cell, int index) override;

 private:
  engine::Routine Count();
  void ShowTimeLeft();

  engine::Ref<ScrollViewContentController> list_;
  engine::Ref<engine::Text> expiryText_, laterText_;
  DailyLoginRewardsManager::Table rewardTable_;
  std::set<int> toAnimate_;  // indices of cells that were not configured yet
};

/// "NewPlayerRewards": the calendar for the first days, with all days visible.
class NewPlayerRewardsScreenDialogController : public BasicDialogController, public IRewardCalendar {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void AnimateNewRewards(std::int32_t number) override;

 protected:
  using CalendarTypes = DailyLoginRewardsManager::CalendarTypes;
  virtual CalendarTypes Kind() const { return CalendarTypes::NEWPLAYER; }

 private:
  std::vector<engine::Ref<DailyRewardCell>> cells_;
};

/// "LapsedPlayerRewards": a temporary calendar for players who return after a long time.
class LapsedPlayerRewardsScreenDialogController final : public NewPlayerRewardsScreenDialogController {
 public:
  void OnEnabled() override;

 private:
  CalendarTypes Kind() const override { return CalendarTypes::LAPSED; }
  engine::Routine Count();
};

}  // namespace corvane
