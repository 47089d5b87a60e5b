#pragma once

#include "features/coop/QxCoopTask.h"
#include "features/raids/RaidBaseScreenController.h"

namespace corvane {

class CharacterPortraitContainer;

/// The state of a battle in a run. A tap shows its statistics.
class CoopRaidBattleCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Null if there is no battle on this floor.
  void Show(const QxCoop_BattleSummary* battle);
  std::function<void()> onTapped;

 private:
  engine::Ref<engine::SceneObject> onImg_, offImg_, completeImg_, failImg_;
  engine::Ref<engine::Slider> progressSlider_;
};

/// A run through the dungeon, with its floors and rewards.
class CoopRaidScrollViewContentCell final : public RaidScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetCoopRaidSummary(std::shared_ptr<QxCoopTask> task, std::size_t index, const OnSell& onSell);
  void Refresh() override;

 private:
  const QxCoop_BattleSummary* BattleOf(std::size_t floor) const;
  void ChooseBattle() const;
  void ShowStatistics(std::size_t floor) const;

  std::vector<engine::Ref<CoopRaidBattleCell>> floorCells_;
  std::shared_ptr<QxCoopTask> coopTask_;
};

/// "CoopRaid": a raid in a co-op dungeon, with the ally's team.
class CoopRaidScreenController final : public RaidBaseScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Initialize(std::shared_ptr<QxCoopTask> task, ViewRaidsEvent::StartAction startAction);

 private:
  void BindRows(engine::Binding& bind) override;
  const QxTask* Task() const override { return coopTask_.get(); }
  bool RaidIsComplete() const override { return coopTask_->IsComplete(); }
  bool RaidIsPrecomputing() const override { return coopTask_->GetCoopState() == QxCoop_CoopState::RaidPreComputing; }
  bool RaidHasRewards() const override { return true; }
  std::int32_t GetSpeedupCost() const override { return coopTask_->GetSpeedupCost(); }
  std::int32_t GetCurrentSegment() const override { return 1; }
  std::string TitleKey() const override { return "missionlaunch_title_raid"; }
  void StopRaid() override { coopTask_->StopRaid(); }
  void OnSpeedUp() override { coopTask_->SpeedUpRaid(); }
  void DoEndRaid(std::vector<QxWorldMap_RaidItemSellInfoRecord> sellInfos) override;
  void SetUpHeros(bool showResults) override;
  /// Closes the dialog if the raid was collected on another device, even if a new one has begun there.
  void CloseIfCollected();

  int NumberOfCellsInTable() override { return coopTask_ ? static_cast<int>(coopTask_->GetRaidSegments().size()) : 0; }
  void ConfigureCellForIndex(RaidScrollViewContentCell& cell, int index) override;

  engine::Ref<engine::Text> allyNameLabel_;
  std::vector<engine::Ref<CharacterPortraitContainer>> allyHeroContainers_;
  std::shared_ptr<QxCoopTask> coopTask_;
  DateTime begun_;  // identifies the raid, because the task can be reused for the next one
};

}  // namespace corvane
