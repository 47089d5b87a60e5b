#pragma once

#include <memory>
#include <vector>

#include "features/launch/MissionLaunch.h"
#include "features/launch/StageEnemies.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/BasicDialogController.h"

namespace corvane {

class CharacterPortraitContainer_Clickable_MissionLaunch;

/// The enemies of a stage, who are tapped in the order in which they are to be attacked.
class PickAttackOrderCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Changes the order given.
  void init(const StageEnemies::Enemies& enemies, std::vector<std::int32_t>& order, int stage);

 private:
  void clickedPortrait(std::int32_t index);
  void UpdateAttackOrders();

  std::vector<engine::Ref<CharacterPortraitContainer_Clickable_MissionLaunch>> portraits_;
  engine::Ref<engine::Text> title_;
  std::vector<std::int32_t>* order_ = nullptr;  // the dialog's
};

/// "PickAttackOrderDialog": whom to attack first, in each stage of a mission.
class PickAttackOrderDialogController : public BasicDialogController, public CellsOf<PickAttackOrderCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void Initialize(StageEnemies enemies, AttackOrders stageAttackOrders);
  /// One entry a stage.
  const AttackOrders& order() const { return order_; }

 private:
  int NumberOfCellsInTable() override { return enemies_.stageCount(); }
  void ConfigureCellForIndex(PickAttackOrderCell& cell, int index) override;

  StageEnemies enemies_;
  AttackOrders order_;
  engine::Ref<ScrollViewContentController> scrollView_;
};

/// Marks the enemies of a stage with their places in its order: 1 is attacked first.
void ShowAttackOrder(const std::vector<engine::Ref<CharacterPortraitContainer_Clickable_MissionLaunch>>& enemies,
                     const std::vector<std::int32_t>& order);

/// Only stages and enemies that there are, each once.
AttackOrders Fitting(AttackOrders orders, const StageEnemies& enemies);

}  // namespace corvane
