#pragma once

#include <vector>

#include "engine/Routine.h"
#include "features/corvaneraids/CorvaneRaidScrollViewContentCell.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenController.h"

namespace corvane {

/// "CorvaneRaid": the bosses that the guild fights one after another. The current one leads to the bounties, and from
/// there to the attack.
class CorvaneRaidBossSelectView final : public ScreenController, public CellsOf<CorvaneRaidScrollViewContentCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void ScreenDidAppear() override;

  /// Returns true if there are no boss raids now, and tells the player.
  static bool IsClosed();

 private:
  engine::Routine Leave();
  void LoadBosses();
  void OnStateUpdated();
  void ShowBosses(const std::vector<QxCorvaneRaid_RaidBoss>& bosses);
  void ChooseBounty(const QxCorvaneRaid_RaidBoss& boss);
  int NumberOfCellsInTable() override { return static_cast<int>(raidBosses_.size()); }
  void ConfigureCellForIndex(CorvaneRaidScrollViewContentCell& cell, int index) override;

  engine::Ref<engine::Text> nameOfEvent_;
  engine::Ref<ScrollViewContentController> scrollView_;
  std::vector<QxCorvaneRaid_RaidBoss> raidBosses_;  // in the order of their floors
  int currentBossIndex_ = 0;                        // the number of bosses if all are defeated
};

}  // namespace corvane
