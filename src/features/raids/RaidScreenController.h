/*
 * Fills in the raid dialog for QxRaidTask: the queries of the base class are answered from raid_,
 * the one raid of raids_ that is on show. ShowRaid(index) and OnEndRaid are the places that change
 * raid_; derived classes read it through Raid() and can show heroes of their choice with
 * ShowHeroes.
 */
#pragma once

#include "features/raids/RaidBaseScreenController.h"
#include "features/raids/events.h"

namespace corvane {

class GuildConquestStatusPanel;

/// "Raid": shows a list of raids, one at a time.
class RaidScreenController : public RaidBaseScreenController {
 public:
  using Raids = std::vector<std::shared_ptr<QxRaidTask>>;
  using StartAction = ViewRaidsEvent::StartAction;
  static void ShowRaidsOf(Raids raids, StartAction startAction = StartAction::None, std::size_t start = 0,
                          bool showsConquest = false);

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Shows the raid at index `start` and performs `startAction` on it.
  void Initialize(Raids raids, std::size_t start = 0, StartAction startAction = StartAction::None,
                  bool showsConquest = false);

 protected:
  std::string TitleKey() const override;
  void ConfigureCellForIndex(RaidScrollViewContentCell& cell, int index) override;
  void SetUpHeros(bool showResults) override;
  void ShowHeroes(const std::vector<std::shared_ptr<Character>>& heroes, bool showResults);
  const std::shared_ptr<QxRaidTask>& Raid() const { return raid_; }

 private:
  const QxTask* Task() const override { return raid_.get(); }
  // This and the queries below read raid_ unchecked, so callers must test Task() first.
  bool RaidIsComplete() const override { return raid_->IsComplete(); }
  bool RaidIsPrecomputing() const override { return raid_->raidState() == QxWorldMap_RaidState::PreComputing; }
  bool RaidHasRewards() const override { return raid_->HasRewards(); }
  std::int32_t GetSpeedupCost() const override { return raid_->GetSpeedUpCost(); }
  std::int32_t GetCurrentSegment() const override { return raid_->GetCurrentSegment(); }
  void StopRaid() override;
  void OnSpeedUp() override { raid_->SpeedUpRaid(); }
  void DoEndRaid(std::vector<QxWorldMap_RaidItemSellInfoRecord> sellInfos) override;

  int NumberOfCellsInTable() override { return raid_ ? static_cast<int>(raid_->GetSegments().size()) : 0; }
  void Refresh() override;

  // Hides the ShowRaid() of the base class, so a call of that one has to name its class.
  void ShowRaid(std::size_t index);
  /// Shows the average statistics of each hero.
  void ShowAverageRaid() const;
  void OnEndRaid();

  engine::Ref<engine::Button> leftRaid_, rightRaid_, averageCombatStatsBtn_;
  engine::Ref<GuildConquestStatusPanel> guildPanel_;  // for raids that earn points for the guild
  Raids raids_;
  std::shared_ptr<QxRaidTask> raid_;  // the raid that is shown
  std::size_t index_ = 0;
  // Whether the dialog closes when the last raid has ended; false if it was opened to stop a raid
  // and nothing has been collected since.
  bool closeOnNoTasksLeft_ = true;
  // True from the player's collecting until OnEndRaid, which thereby tells it apart from a raid
  // ended elsewhere.
  bool isCollecting_ = false;
  Subscription ended_;
};

}  // namespace corvane
