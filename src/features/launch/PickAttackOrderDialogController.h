#pragma once

#include <memory>
#include <vector>

#include "features/launch/MissionLaunch.h"
#include "features/launch/StageEnemies.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/BasicDialogController.h"

namespace corvane {

class CharacterPortraitContainer_Clickable_MissionLaunch;

/// The enemies of a stage. The player taps them in the order of attack.
class PickAttackOrderCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Taps change `order` directly.
  void init(const StageEnemies::Enemies& enemies, std::vector<std::int32_t>& order, int stage);

 private:
  void clickedPortrait(std::int32_t index);
  void UpdateAttackOrders();

  std::vector<engine::Ref<CharacterPortraitContainer_Clickable_MissionLaunch>> portraits_;
  engine::Ref<engine::Text> title_;
  std::vector<std::int32_t>* order_ = nullptr;  // owned by the dialog
};

/// "PickAttackOrderDialog": chooses the order in which enemies are attacked, for each stage of a mission.
class PickAttackOrderDialogController : public BasicDialogController, public CellsOf<PickAttackOrderCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void Initialize(StageEnemies enemies, AttackOrders stageAttackOrders);
  /// Contains an entry for each stage.
  const AttackOrders& order() const { return order_; }

 private:
  int NumberOfCellsInTable() override { return enemies_.stageCount(); }
  void ConfigureCellForIndex(PickAttackOrderCell& cell, int index) override;

  StageEnemies enemies_;
  AttackOrders order_;
  engine::Ref<ScrollViewContentController> scrollView_;
};

/// Marks the enemies of a stage with their position in the attack order, from 1.
void ShowAttackOrder(const std::vector<engine::Ref<CharacterPortraitContainer_Clickable_MissionLaunch>>& enemies,
                     const std::vector<std::int32_t>& order);

/// Returns an order for each stage, without invalid enemies and duplicates.
AttackOrders Fitting(AttackOrders orders, const StageEnemies& enemies);

}  // namespace corvane
