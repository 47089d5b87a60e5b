#include "features/launch/PickAttackOrderDialogController.h"

#include <algorithm>

#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "ui/heroes/CharacterPortraitKinds.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void ShowAttackOrder(const std::vector<engine::Ref<CharacterPortraitContainer_Clickable_MissionLaunch>>& enemies,
                     const std::vector<std::int32_t>& order) {
  for (std::size_t i = 0; i < enemies.size(); ++i) {
    const auto place = std::ranges::find(order, static_cast<std::int32_t>(i));
    enemies[i]->setAttackOrder(place == order.end() ? -1 : static_cast<int>(place - order.begin()) + 1);
  }
}

AttackOrders Fitting(AttackOrders orders, const StageEnemies& enemies) {
  orders.resize(static_cast<std::size_t>(enemies.stageCount()));
  for (std::size_t stage = 0; stage < orders.size(); ++stage) {
    const auto count = static_cast<std::int32_t>(enemies.enemiesByStage[stage].size());
    std::vector<std::int32_t> order;
    for (const std::int32_t enemy : orders[stage])
      if (enemy >= 0 && enemy < count && std::ranges::find(order, enemy) == order.end()) order.push_back(enemy);
    orders[stage] = std::move(order);
  }
  return orders;
}

void PickAttackOrderCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("portraits", portraits_, engine::Need::Required, 5);
  bind("title", title_);
}

void PickAttackOrderCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  for (std::size_t i = 0; i < portraits_.size(); ++i)
    portraits_[i]->Button().onClick.Add([this, i] { clickedPortrait(static_cast<std::int32_t>(i)); });
}

void PickAttackOrderCell::init(const StageEnemies::Enemies& enemies, std::vector<std::int32_t>& order, int stage) {
  NullSafeSetTextFromLoc(title_, "attack_order_stage_title", {stage + 1});
  order_ = &order;
  ShowCharacters(portraits_, enemies);
  UpdateAttackOrders();
}

void PickAttackOrderCell::clickedPortrait(std::int32_t index) {
  if (!order_) return;
  if (std::erase(*order_, index) == 0) order_->push_back(index);
  UpdateAttackOrders();
}

void PickAttackOrderCell::UpdateAttackOrders() { ShowAttackOrder(portraits_, *order_); }

void PickAttackOrderDialogController::Bind(engine::Binding& bind) {
  BasicDialogController::Bind(bind);
  bind.List("scrollView", scrollView_).Cells<PickAttackOrderCell>(this);
}

void PickAttackOrderDialogController::Initialize(StageEnemies enemies, AttackOrders stageAttackOrders) {
  enemies_ = std::move(enemies);
  order_ = Fitting(std::move(stageAttackOrders), enemies_);
  scrollView_->RecreateAllCells();
}

void PickAttackOrderDialogController::ConfigureCellForIndex(PickAttackOrderCell& cell, int index) {
  cell.init(enemies_.getEnemiesForStage(index), order_.at(static_cast<std::size_t>(index)), index);
}

}  // namespace corvane
