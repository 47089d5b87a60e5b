#include "features/heroes/CharacterSummaryDialog.h"

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "battle/units/Character.h"
#include "battleview/hud/CombatEffectDialog.h"
#include "engine/ui/Button.h"
#include "features/heroes/AbilityPanel.h"
#include "features/heroes/BarracksPanels.h"
#include "features/heroes/CommanderSkillsWalletManager.h"
#include "features/heroes/HeroInfoControl.h"
#include "features/heroes/HeroRatingPanel.h"
#include "features/heroes/HeroViewer.h"
#include "gamedata/HeroLookups.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitKinds.h"
#include "ui/lists/TabButtonGroup.h"

namespace corvane {

void CharacterSummaryDialog::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenDialogController::Bind(bind);
  bind("heroviewer", heroviewer_, Optional);
  bind("abilityPanel", abilityPanel_);
  bind("heroInfoPanel", heroInfoPanel_);
  bind("tabButtonGroup", tabButtonGroup_);
  bind("heroRatingPanel", heroRatingPanel_, Optional);
  bind("extraPanelBases", extraPanelBases_, Optional);
  bind("comingSoonContainer", comingSoonContainer_, Optional);
  bind("ratingTab", ratingTab_, Optional);
  bind("waitingSpinner", waitingSpinner_, Optional);
}

void CharacterSummaryDialog::OnCreated() { SafeSetActive(waitingSpinner_, false); }

void CharacterSummaryDialog::SetCharacter(std::shared_ptr<Character> hero) {
  if (!hero) return;
  character_ = hero;
  if (heroviewer_) heroviewer_->SetHero(hero);
  abilityPanel_->setCharacter(hero);
  heroInfoPanel_->SetHero(hero);
  for (const auto& panel : extraPanelBases_) panel->setCharacter(hero);
  OfferPanels(*tabButtonGroup_, *hero);
  const HeroData* kind = FindHero(hero->BaseXMLName);
  const bool isCollectible = kind && kind->isCollectible;
  if (ratingTab_ && heroRatingPanel_) {
    ratingTab_->SetInteractable(isCollectible);
    if (isCollectible) heroRatingPanel_->Init(hero->BaseXMLName);
    const TabButton* chosen = tabButtonGroup_->CurrentlySelectedTabButton();
    if (!isCollectible && chosen == ratingTab_.Get()) tabButtonGroup_->SetDefaultTabSelected();
    tabButtonGroup_->RefreshVisualState();
  }
  SafeSetActive(comingSoonContainer_, isCollectible && !hero->IsReleased());
}

void CharacterSummaryDialog::RequestCharacterUpdate(const QxGukey& ownerID, const QxGukey& heroID) {
  requestedHero_ = heroID;
  SafeSetActive(waitingSpinner_, true);
  // Commander skills change the hero's stats, so load them first.
  Services::Get<CommanderSkillsWalletManager>().RequestSkillWalletForKesplayer(
      ownerID, Bound(this, [this, ownerID, heroID](const auto*) { AskForHero(ownerID, heroID); }));
}

void CharacterSummaryDialog::AskForHero(const QxGukey& ownerID, const QxGukey& heroID) {
  const auto show = [this, heroID](std::shared_ptr<Character> hero) {
    if (heroID != requestedHero_) return;
    SafeSetActive(waitingSpinner_, false);
    SetCharacter(std::move(hero));
  };
  // The server would send a copy, which does not follow changes of the player's own hero.
  if (const auto own = LocalPlayer().FindAnyHero(heroID))
    return Character::LoadEquipmentIfNeeded({own}, Bound(this, [show, own] { show(own); }));
  GlobalDataCache::requestCharacter(ownerID, heroID, TapShieldType::Invisible, Bound(this, show));
}

// --- in battles ---

void CharacterSummaryDialogCombat::Bind(engine::Binding& bind) {
  CharacterSummaryDialog::Bind(bind);
  bind("enemyTeam", enemyTeam_);
  bind("yourTeam", yourTeam_);
  bind("combatEffects", combatEffects_);
  bind("effectsTab", effectsTab_, engine::Need::Optional);
}

void CharacterSummaryDialogCombat::Setup(const Heroes& enemyTeam, const Heroes& yourTeam) {
  previouslySelectedCharacter_ = nullptr;
  SetupTeam(enemyTeam_, enemyTeam);
  SetupTeam(yourTeam_, yourTeam);
  if (!yourTeam_.empty()) SelectCharacter(yourTeam_.front());
}

void CharacterSummaryDialogCombat::SetupTeam(const std::vector<Portrait>& portraits, const Heroes& heroes) {
  for (std::size_t i = 0; i < portraits.size(); ++i) {
    const Portrait& portrait = portraits[i];
    portrait->Object().SetActive(i < heroes.size());
    if (i >= heroes.size()) continue;
    portrait->setCharacter(heroes[i]);
    portrait->longPressEnabled = false;
    portrait->setSelected(false);
    auto& button = portrait->Object().GetOrAdd<engine::Button>();
    button.onClick.Clear();
    button.onClick.Add([this, portrait] { SelectCharacter(portrait); });
  }
}

void CharacterSummaryDialogCombat::SelectCharacter(const Portrait& portrait) {
  const auto& hero = portrait->GetCharacter();
  if (!hero) return;
  if (previouslySelectedCharacter_) previouslySelectedCharacter_->setSelected(false);
  portrait->setSelected(true);
  previouslySelectedCharacter_ = portrait;
  SetCharacter(hero);
  const std::vector<EffectType> effects = CombatEffectDialog::EffectsOf(*hero);
  if (effectsTab_) effectsTab_->SetInteractable(!effects.empty());
  tabButtonGroup_->SetDefaultTabSelected();
  for (std::size_t i = 0; i < combatEffects_.size(); ++i) {
    combatEffects_[i]->Object().SetActive(i < effects.size());
    if (i < effects.size()) combatEffects_[i]->SetEffect(effects[i]);
  }
}

}  // namespace corvane
