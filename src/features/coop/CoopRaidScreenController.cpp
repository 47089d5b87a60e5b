#include "features/coop/CoopRaidScreenController.h"

#include "account/GlobalDataCache.h"
#include "battle/units/Character.h"
#include "battleview/hud/CombatStatsController.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/coop/CoopDifficultySelectDialog.h"
#include "features/coop/CoopRegionsView.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/events.h"
#include "net/ClientTime.h"
#include "protocol/account.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/heroes/RewardWindowCharacterPanel.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;
using Battle = QxCoop_BattleSummary;

/// Battles that were won before the raid have no statistics.
static bool HasStatistics(const Battle& battle) { return !battle.damageSummary.heroDamages.empty(); }

// --- battles ---

void CoopRaidBattleCell::Bind(engine::Binding& bind) {
  bind("onImg", onImg_, Need::Optional);
  bind("offImg", offImg_, Need::Optional);
  bind("completeImg", completeImg_, Need::Optional);
  bind("failImg", failImg_, Need::Optional);
  bind("progressSlider", progressSlider_, Need::Optional);
}

void CoopRaidBattleCell::OnCreated() {
  if (auto* button = Object().Get<engine::Button>()) button->onClick.Add([this] { onTapped(); });
}

void CoopRaidBattleCell::Show(const Battle* battle) {
  const DateTime now = ClientTime::CurrentTime();
  const bool hasBegun = battle && battle->beginDate <= now, hasEnded = hasBegun && battle->endDate <= now;
  const bool isWon = battle && battle->result == QxMission_MissionResult::Victory;
  SafeSetActive(onImg_, hasBegun);
  SafeSetActive(offImg_, !hasBegun);
  SafeSetActive(completeImg_, hasEnded && isWon);
  SafeSetActive(failImg_, hasEnded && !isWon);
  SafeSetActive(progressSlider_, hasBegun && !hasEnded);
  if (progressSlider_ && hasBegun && !hasEnded)
    progressSlider_->SetValue(static_cast<float>((now - battle->beginDate).TotalSeconds() /
                                                 (battle->endDate - battle->beginDate).TotalSeconds()));
  if (auto* button = Object().Get<engine::Button>()) button->SetInteractable(hasEnded && HasStatistics(*battle));
}

// --- runs ---

void CoopRaidScrollViewContentCell::Bind(engine::Binding& bind) {
  RaidScrollViewContentCell::Bind(bind);
  bind("floorCells", floorCells_, Need::Required, 5);
}

void CoopRaidScrollViewContentCell::OnCreated() {
  RaidScrollViewContentCell::OnCreated();
  for (std::size_t floor = 0; floor < floorCells_.size(); ++floor)
    floorCells_[floor]->onTapped = [this, floor] { ShowStatistics(floor); };
  if (showBattleDetailsButton_) showBattleDetailsButton_->onClick.Add([this] { ChooseBattle(); });
}

void CoopRaidScrollViewContentCell::SetCoopRaidSummary(std::shared_ptr<QxCoopTask> task, std::size_t index,
                                                       const OnSell& onSell) {
  coopTask_ = std::move(task);
  Begin(index, onSell);
  Refresh();
}

void CoopRaidScrollViewContentCell::Refresh() {
  if (!coopTask_ || index_ >= coopTask_->GetRaidSegments().size()) return;
  const QxCoop_RaidSummary& run = coopTask_->GetRaidSegments()[index_];
  const bool isComputing = coopTask_->GetCoopState() == QxCoop_CoopState::RaidPreComputing;
  const bool isFought = !isComputing && !run.battles.empty() && run.battles.back().endDate < ClientTime::CurrentTime();
  AllowToSell(coopTask_->IsComplete());
  if (isFought) ShowRewards(run.rewards);
  ShowStatus(isComputing ? "worldmap_raid_updating" : run.battles.empty() ? "worldmap_raid_stopped" : nullptr);
  SafeSetActive(progressContainer_, !isComputing && !run.battles.empty());
  SafeSetActive(showBattleDetailsButton_, isFought);
  for (std::size_t floor = 0; floor < floorCells_.size(); ++floor) floorCells_[floor]->Show(BattleOf(floor));
}

const Battle* CoopRaidScrollViewContentCell::BattleOf(std::size_t floor) const {
  if (!coopTask_ || index_ >= coopTask_->GetRaidSegments().size()) return nullptr;
  const std::vector<Battle>& battles = coopTask_->GetRaidSegments()[index_].battles;
  return floor < battles.size() ? &battles[floor] : nullptr;
}

void CoopRaidScrollViewContentCell::ShowStatistics(std::size_t floor) const {
  if (const Battle* battle = BattleOf(floor))
    CombatStatsController::OnCombatStatsButtonClick(battle->damageSummary, coopTask_->GetAllyTeam());
}

void CoopRaidScrollViewContentCell::ChooseBattle() const {
  const auto region = coopTask_ ? coopTask_->Region() : nullptr;
  if (!region || !BattleOf(0)) return;
  const std::int32_t floors = region->GetNodeCount();
  const std::vector<Battle>& battles = coopTask_->GetRaidSegments()[index_].battles;
  const auto last = static_cast<std::int32_t>(battles.size()) - 1;
  const auto first = static_cast<std::int32_t>(std::ranges::find_if(battles, HasStatistics) - battles.begin());
  const auto show = Bound(this, [this](std::int32_t floor) { ShowStatistics(static_cast<std::size_t>(floor)); });
  ScreenDirector::Director().PushDialogWithKey("CoopDifficultySelectDialog", [=](CoopDifficultySelectDialog& dialog) {
    dialog.Init(CoopDifficultySelectDialog::Type::ViewCombatStats, floors, last, show, first);
  });
}

// --- screen ---

void CoopRaidScreenController::BindRows(engine::Binding& bind) {
  bind.List("segments", segments_).Cells<CoopRaidScrollViewContentCell>(this);
}

void CoopRaidScreenController::Bind(engine::Binding& bind) {
  RaidBaseScreenController::Bind(bind);
  bind("allyNameLabel", allyNameLabel_, Need::Optional);
  bind("allyHeroContainers", allyHeroContainers_);
}

void CoopRaidScreenController::OnCreated() {
  RaidBaseScreenController::OnCreated();
  Listen<WorldMapUpdatedMessage>([this](const auto&) { CloseIfCollected(); });
}

void CoopRaidScreenController::Initialize(std::shared_ptr<QxCoopTask> task, ViewRaidsEvent::StartAction startAction) {
  coopTask_ = std::move(task);
  begun_ = coopTask_->record().beginDate;
  ShowRaid();
  if (startAction == ViewRaidsEvent::StartAction::Stop) StopRaid();
}

void CoopRaidScreenController::CloseIfCollected() {
  if (!coopTask_) return;
  const auto region = coopTask_->Region();
  if (region && region->coopTask() == coopTask_ && coopTask_->record().beginDate == begun_) return;
  CloseQuestion();
  Director().Close(*this);
}

void CoopRaidScreenController::ConfigureCellForIndex(RaidScrollViewContentCell& cell, int index) {
  dynamic_cast<CoopRaidScrollViewContentCell&>(cell).SetCoopRaidSummary(coopTask_, static_cast<std::size_t>(index),
                                                                        OnSellItemInfoUpdated());
}

void CoopRaidScreenController::SetUpHeros(bool showResults) {
  RaidBaseScreenController::SetUpHeros(showResults);
  ShowCharacters(allyHeroContainers_, coopTask_->GetAllyTeam());
  const QxGukey ally = coopTask_->GetAllyID();
  if (ally.IsEmpty()) return;
  GlobalDataCache::getPlayerData({ally.ToString()},
                                 Bound(this,
                                       [this](bool success, const auto& players) {
                                         if (success && players.front())
                                           NullSafeSetText(allyNameLabel_, AsTyped(players.front()->accountName));
                                       }),
                                 TapShieldType::None);
}

void CoopRaidScreenController::DoEndRaid(std::vector<QxWorldMap_RaidItemSellInfoRecord> sellInfos) {
  coopTask_->CompleteRaid(std::move(sellInfos), Bound(this, [this](bool success) {
                            if (!success) return;
                            DialogDidCancel();
                            CoopRegionsView::Open();
                          }));
}

}  // namespace corvane
