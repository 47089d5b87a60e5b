#include "battleview/results/RewardDialogController.h"

#include <algorithm>
#include "foundation/Culture.h"

#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "battle/abilities/Ability.h"
#include "battle/flow/BattleDetailTracker.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/Character.h"
#include "battleview/hud/CombatStatsController.h"
#include "battleview/results/AbilityUnlockPanel.h"
#include "battleview/results/CombatItemRewardDialog.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/heroes/events.h"
#include "features/quests/QuestManager.h"
#include "features/raids/QxTask.h"
#include "foundation/Numbers.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/heroes/RewardWindowCharacterPanel.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

const char* OutcomeKey(QxMission_MissionResult result) {
  switch (result) {
    case QxMission_MissionResult::Victory:
      return "worldmap_raid_victory";
    case QxMission_MissionResult::Defeat:
      return "worldmap_raid_defeat";
    case QxMission_MissionResult::Error:
      return "worldmap_raid_error";
    case QxMission_MissionResult::Timeout:
      return "worldmap_raid_timeout";
    default:
      return nullptr;
  }
}

}  // namespace

std::vector<std::shared_ptr<Character>> TaughtHeroes(const QxReward_RewardDefinition& rewards) {
  std::vector<std::shared_ptr<Character>> heroes;
  for (const QxGukey& id : QxRewardDefinitionExtensions::AllXpUpdatedHeroIDs(rewards))
    if (auto hero = LocalPlayer().getHeroByID(id, true); hero && !std::ranges::count(heroes, hero))
      heroes.push_back(std::move(hero));
  return heroes;
}

void RewardDialogController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenDialogController::Bind(bind);
  bind("rewardPanel", rewardPanel_);
  bind("missionNameText", missionNameText_, Optional);
  bind("missionResultText", missionResultText_, Optional);
  bind("missionResultFlare", missionResultFlare_, Optional);
  bind("missionDefeatText", missionDefeatText_, Optional);
  bind("missionDefeatFlare", missionDefeatFlare_, Optional);
  bind("softCurrencyText", softCurrencyText_, Optional);
  bind("characterRewardPanels", characterRewardPanels_, Optional);
  bind("enemyContainers", enemyContainers_, Optional);
  bind("opponentPlayerInfoPanel", opponentPlayerInfoPanel_, Optional);
  bind("abilityUnlockPanel", abilityUnlockPanel_, Optional);
  bind("showBattleDetailsButton", showBattleDetailsButton_, Optional);
}

void RewardDialogController::OnCreated() {
  ScreenDialogController::OnCreated();
  rewardPanel_->onClick.Add([this] { OnTapped(); });
  if (abilityUnlockPanel_) abilityUnlockPanel_->onClosed.Add([this] { showNextPanel(); });
  if (showBattleDetailsButton_)
    showBattleDetailsButton_->onClick.Add([this] {
      if (!battleDetails_.empty()) CombatStatsController::OnCombatStatsButtonClick(battleDetails_.back());
    });
}

void RewardDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  NullSafeSetText(missionNameText_, "");
  SafeSetActive(abilityUnlockPanel_, false);
  SafeSetActive(showBattleDetailsButton_, false);
}

void RewardDialogController::Show(std::shared_ptr<MissionInfo> info, const QxMission_MissionResultsResponse& results,
                                  std::shared_ptr<MissionInstance> mission, bool showEnemyInfo,
                                  std::function<void()> onDone) {
  onConfirmed = std::move(onDone);
  if (mission) battleDetails_ = mission->battleDetailTracker().damageSummaries();
  SafeSetActive(showBattleDetailsButton_,
                !battleDetails_.empty() && LocalPlayer().Get<QuestManager>().IntroTutorialsCompleted());
  info_ = std::move(info);
  results_ = results;
  NullSafeSetText(missionNameText_, info_->missionName);
  ShowOutcome(results_.result);
  showsEnemies_ = showEnemyInfo && ShowEnemies();
  if (!showsEnemies_) {
    SafeSetActive(opponentPlayerInfoPanel_, false);
    for (const auto& portrait : enemyContainers_) SafeSetActive(portrait, false);
  }
  std::int64_t gold = 0;
  for (const QxCurrency_Pair& pair : results_.rewards.currencyAwarded)
    if (pair.currencyKey == "soft_currency") gold += pair.currencyAmount;
  constexpr const char* amount = R"(<sprite="InlineSprites" name="gold">{0:N0})";
  NullSafeSetText(softCurrencyText_, gold < 1 ? "" : Culture::Current().Format(amount, {gold}));
  ShowHeroes();
  QueueUnlockedAbilities();
}

void RewardDialogController::ShowOutcome(QxMission_MissionResult result) {
  if (const char* key = OutcomeKey(result)) NullSafeSetTextFromLoc(missionResultText_, key);
  const bool isDefeat = result == QxMission_MissionResult::Defeat;
  SafeSetActive(missionDefeatText_, isDefeat);
  SafeSetActive(missionDefeatFlare_, isDefeat);
  SafeSetActive(missionResultText_, !isDefeat || !missionDefeatText_);
  SafeSetActive(missionResultFlare_, !isDefeat || !missionDefeatFlare_);
}

bool RewardDialogController::ShowEnemies() {
  const auto& stages = info_->missionXML->Stages;
  if (stages.empty() || stages.front().Enemies.empty()) return false;
  std::string owner = stages.front().Enemies.front().OwnerGukey;
  if (owner.empty() || owner == QxGukey().ToString())
    owner = info_->opponentGukey.IsEmpty() ? "" : info_->opponentGukey.ToString();
  SafeSetActive(opponentPlayerInfoPanel_, !owner.empty());
  if (opponentPlayerInfoPanel_ && !owner.empty()) opponentPlayerInfoPanel_->setPlayer(owner, true, true);

  const std::shared_ptr<Team> enemies = info_->stages.empty() ? nullptr : info_->stages.back().opposingTeam;
  for (std::size_t i = 0; i < enemyContainers_.size(); ++i) {
    const bool isThere = enemies && i < enemies->getAllEntities().size();
    enemyContainers_[i]->Object().SetActive(isThere);
    if (!isThere) continue;
    const auto& unit = enemies->getAllEntities()[i];
    if (const auto hero = std::dynamic_pointer_cast<Character>(unit)) hero->ResetToDefault();  // as before the battle
    enemyContainers_[i]->setCharacter(unit);
  }
  return true;
}

void RewardDialogController::ShowHeroes() {
  const auto heroes =
      results_.rewards.heroXPReward < 1 ? std::vector<std::shared_ptr<Character>>() : TaughtHeroes(results_.rewards);
  for (std::size_t i = 0; i < characterRewardPanels_.size(); ++i) {
    const auto& panel = characterRewardPanels_[i];
    panel->Object().SetActive(i < heroes.size());
    if (i >= heroes.size()) continue;
    panel->setCharacter(heroes[i], results_.rewards, true, true);
  }
}

const BattleEntity* RewardDialogController::BeforeBattle(const Character& hero) const {
  for (const auto& unit : info_->primaryTeam->getAllEntities())
    if (unit->uniqueID == hero.uniqueID) return unit.get();
  return nullptr;
}

void RewardDialogController::QueueUnlockedAbilities() {
  unlockQueue_.clear();
  for (const auto& hero : TaughtHeroes(results_.rewards)) {
    const BattleEntity* before = BeforeBattle(*hero);
    if (!before) continue;
    for (const auto& ability : hero->Abilities)
      if (ability->isUnlocked() && !ability->isUnlocked(before->Stars, before->Level()))
        unlockQueue_.push_back({hero, ability});
  }
}

void RewardDialogController::OnTapped() {
  if (std::exchange(wasTapped_, true)) return;
  TellOfMaximum();
  const auto listen = [this](ItemRewardDialog& dialog) {
    // A tap next to the dialog also closes it, even while rewards are still being shown.
    dialog.onConfirmed = dialog.onCancelled = Bound(this, [this] { showNextPanel(); });
  };
  if (showsEnemies_)
    Director().PushDialogWithKey("ItemRewardDialog", Bound(this, [this, listen](ItemRewardDialog& dialog) {
                                   listen(dialog);
                                   dialog.show(results_.rewards, ItemRewardDialogStyle::Combat);
                                 }));
  else
    Director().PushDialogWithKey("CombatItemRewardDialog", Bound(this, [this, listen](CombatItemRewardDialog& dialog) {
                                   listen(dialog);
                                   dialog.show(results_.rewards, info_, results_.isFirstComplete);
                                 }));
}

void RewardDialogController::TellOfMaximum() const {
  if (results_.rewards.heroXPReward < 1) return;
  for (const auto& hero : TaughtHeroes(results_.rewards)) {
    const BattleEntity* before = BeforeBattle(*hero);
    if (hero->isMaxStar() && hero->IsMaxLevel() && before && !hero->isLevelMaxLevel(before->Level()))
      EventManager::Fire(HeroNews(HeroNews::Kind::ReachedMaxLevel, hero));
  }
}

void RewardDialogController::showNextPanel() {
  if (unlockQueue_.empty() || !abilityUnlockPanel_) return DialogDidConfirm();
  const Unlocked next = std::move(unlockQueue_.front());
  unlockQueue_.pop_front();
  abilityUnlockPanel_->configure(next.hero, *next.ability);
}

bool RewardDialogController::OnBackButtonClicked() {
  showNextPanel();
  return true;
}

}  // namespace corvane
