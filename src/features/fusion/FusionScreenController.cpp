#include "features/fusion/FusionScreenController.h"

#include <algorithm>
#include <cmath>

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/fusion/FusionMaterialChecks.h"
#include "features/fusion/FusionModes.h"
#include "features/fusion/FusionState_RankUp.h"
#include "features/fusion/MaterialSlots.h"
#include "features/fusion/XPGainedInfoPanel.h"
#include "features/heroes/BusyHeroes.h"
#include "features/heroes/CharacterPortraitRankup.h"
#include "features/heroes/HeroViewer.h"
#include "features/heroes/events.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/store/StoreManager.h"
#include "foundation/Localized.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "ui/SoundManager.h"
#include "ui/controls/EffectTriggers.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/StarWidget.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/FloatyTextManager.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr const char* tabPreference = "fusionTab";
constexpr const char* spirits = "ShadowEthereal";

constexpr std::pair<StatType, const char*> shownStats[] = {{StatType::HP, "fusion_increase_hp"},
                                                           {StatType::Armor, "fusion_increase_armor"},
                                                           {StatType::Power, "fusion_increase_power"}};

/// Returns the state for the hero's next improvement.
FusionStateEnum NextFor(const Character& hero) {
  if (!hero.IsMaxLevel()) return hero.IsUsableInCombat() ? FusionStateEnum::Training : FusionStateEnum::Empty;
  if (!hero.isMaxStar()) return FusionStateEnum::Evolution;
  if (!hero.isMaxSkilled()) return FusionStateEnum::SkillUp;
  return hero.Rank < GameData::Current().gameDefs.GetOr("rankup_fusion_max_rank", 3) ? FusionStateEnum::Ranking
                                                                                     : FusionStateEnum::RankXpUp;
}

}  // namespace

FusionScreenController::FusionScreenController() {
  states_.push_back(std::make_unique<FusionState_Empty>(*this));
  states_.push_back(std::make_unique<FusionState_Training>(*this));
  states_.push_back(std::make_unique<FusionState_Evolve>(*this));
  states_.push_back(std::make_unique<FusionState_SkillUp>(*this));
  states_.push_back(std::make_unique<FusionState_RankUp>(*this));
  states_.push_back(std::make_unique<FusionState_RankXpUp>(*this));
  currentState_ = states_.front().get();
}

FusionScreenController::~FusionScreenController() = default;

void FusionScreenController::Bind(engine::Binding& bind) {
  using engine::Need;
  ScreenController::Bind(bind);
  bind("heroViewer", heroViewer_);
  bind("stars", stars_, Need::Optional);
  bind("xpGainedInfoPanel", xpGainedInfoPanel);
  bind("mainText", mainText_);
  bind("evolutionHint", evolutionHint_, Need::Optional);
  bind("materialContainer", materialContainer_);
  bind("materials", materials);
  bind("button", button);
  bind("buttonText", buttonText);
  bind("tabButtonGroups", tabButtonGroup_);
  bind("characterChooser", characterChooser);
  bind("floatyTextManager", floatyTextManager);
  bind("fusionVFXAnimator", fusionVFXAnimator_, Need::Optional);
  ExpectTabs(tabButtonGroup_, {"Mortal", spirits});
}

void FusionScreenController::OnCreated() {
  tabButtonGroup_->onSelected.Add([this](const TabButton& tab) { OnTabSelected(tab); });
  button->onClick.Add([this] { currentState_->OnClick(); });
  materials->onSlotTapped.Add([this](MaterialSlots::Slot& slot) { currentState_->OnSlotTapped(slot); });
  materials->onWildcardTapped.Add([this](MaterialSlots::Slot& slot) { currentState_->OnWildcardTapped(slot); });
  heroViewer_->onHeroViewClicked.Add([this] {
    if (currentTargetCharacter_) toggleCharacter(currentTargetCharacter_, false);
  });
  characterChooser->SetSelectWhenBusyFunc([this](const Hero& hero) {
    const Character& learner = currentTargetCharacter_ ? *currentTargetCharacter_ : *hero;
    if (!IsFullyGrown(learner)) return ShowWhyBusy(*hero);
    TellPlayer("fusion_newlevel_max", Localized("char_busy_grown", {learner.LocalizedName()}));
  });
  Listen<StoreManager::Updated>([this](const auto&) {
    if (currentState_->targetCharacter()) currentState_->ShowPrice();
  });
  Listen<CharacterRosterChangeMessage>([this](const auto&) { rosterChanged_ = true; });
  Listen<InventoryDataChangeMessage>([this](const auto&) { UpdateChooserHeroCounts(); });
  Listen<ShowFusionMessage>([this](const ShowFusionMessage& message) {
    if (!message.initialTarget || !Object().ActiveInTree()) return;  // ignored if another "Fusion" covers this one
    Show(GetBarracksType(*message.initialTarget));
    characterChooser->SelectCharacter(message.initialTarget, true);
  });
}

void FusionScreenController::BeginScreen() {
  selectedHeroType_ = engine::Preferences::GetInt(tabPreference) == 1 ? HeroBarracksType::SE : HeroBarracksType::RGBOC;
  if (selectedHeroType_ == HeroBarracksType::SE) tabButtonGroup_->setSelectedByData(spirits);
  UpdateChooser(true);
  EnterState(currentState_->state());
}

/// Heroes can also change on other screens, after a lost answer and after a reconnect.
void FusionScreenController::OnStep() {
  if (rosterChanged_ && !isAsking) FollowRoster();
}

void FusionScreenController::ScreenDidAppear() {
  if (Services::Get<BarracksManager>().ViewingLocalPlayer()) return;
  UpdateChooser(false);  // the barracks may have shown another player's heroes
  RefreshBusyHeroes();
  ShowTarget();
}

bool FusionScreenController::FocusOnCharacter(std::string_view baseXMLName) {
  return characterChooser->FocusOnCharacter(baseXMLName);
}

/// Heroes can be locked in dialogs.
void FusionScreenController::ScreenDidHideDialog() { RefreshBusyHeroes(); }

// --- list ---

void FusionScreenController::UpdateChooser(bool wipePreviousSelections) {
  auto& barracks = Services::Get<BarracksManager>();
  barracks.LoadBarracks(false);
  selectedCharacters_ = barracks.GetHeroesInBarracks(selectedHeroType_);
  rosterChanged_ = false;
  if (wipePreviousSelections)
    characterChooser->Init({.maxSelected = 1,
                            .optionsContext = ScreenKey(),
                            .selectFunc = [this](const Hero& hero, bool selected) { toggleCharacter(hero, selected); },
                            .listFunc = [this] { return selectedCharacters_; }});
  else
    characterChooser->RecreateAllCells();
  UpdateChooserHeroCounts();
}

void FusionScreenController::FollowRoster() {
  UpdateChooser(false);
  const auto hasGone = [](const Hero& hero) { return !LocalPlayer().checkHeroIDExists(hero->uniqueID); };
  const Hero target = currentTargetCharacter_;
  if (!target) return RefreshBusyHeroes();
  if (hasGone(target)) return EnterState(FusionStateEnum::Empty);
  if (GrowthOf(*target) == growth_ && std::ranges::none_of(materials->fodderCharacters(), hasGone)) {
    for (const Hero& hero : materials->fodderCharacters())
      if (hero->IsLocked || IsLent(*hero)) toggleCharacter(hero, false);
    return RefreshBusyHeroes();
  }
  characterChooser->SetSelectedCharacterIDs({target->uniqueID});
  SetFusionTarget(target);
}

void FusionScreenController::UpdateChooserHeroCounts() {
  const std::int32_t limit = BarracksManager::GetHeroLimit(selectedHeroType_);
  const auto count = static_cast<std::int32_t>(selectedCharacters_.size());
  const auto& label = characterChooser->heroCountText;
  SafeSetActive(label, true);
  if (limit == InventoryData::UNLIMITED)
    NullSafeSetTextFromLoc(label, "label_number", {count});
  else
    NullSafeSetTextFromLoc(label, "fusion_hero_count", {count, limit});
}

void FusionScreenController::OnTabSelected(const TabButton& tab) {
  const auto type = tab.tabData == spirits ? HeroBarracksType::SE : HeroBarracksType::RGBOC;
  if (type == selectedHeroType_) return;
  selectedHeroType_ = type;
  engine::Preferences::SetInt(tabPreference, type == HeroBarracksType::SE ? 1 : 0);
  UpdateChooser(false);
  RefreshBusyHeroes();
}

void FusionScreenController::Show(HeroBarracksType type) {
  if (type != selectedHeroType_) tabButtonGroup_->setSelectedByData(type == HeroBarracksType::SE ? spirits : "Mortal");
}

void FusionScreenController::RefreshBusyHeroes() { characterChooser->SetBusyCharacters(currentState_->GetBusyIDs()); }

// --- target and state ---

void FusionScreenController::SetFusionTarget(Hero target) {
  if (!target) return;
  currentTargetCharacter_ = std::move(target);
  ShowTarget();
  EnterState(NextFor(*currentTargetCharacter_));
}

void FusionScreenController::ShowTarget() {
  SafeSetActive(heroViewer_, true);
  SafeSetActive(stars_, currentTargetCharacter_ != nullptr);
  if (stars_ && currentTargetCharacter_) stars_->SetEntity(*currentTargetCharacter_);
  if (heroViewer_->LoadedHero() != currentTargetCharacter_) heroViewer_->SetHero(currentTargetCharacter_);
}

void FusionScreenController::EnterState(FusionStateEnum state) {
  currentState_->PreLeaveState();
  const auto found = std::ranges::find(states_, state, [](const auto& it) { return it->state(); });
  if (found == states_.end()) return;
  currentState_ = found->get();
  const bool isEmpty = state == FusionStateEnum::Empty;
  if (isEmpty) {
    currentTargetCharacter_ = nullptr;
    heroViewer_->SetHero(nullptr);
    SafeSetActive(stars_, false);
  }
  SafeSetActive(mainText_, isEmpty);
  SafeSetActive(evolutionHint_, state == FusionStateEnum::Evolution);
  materialContainer_->SetActive(!isEmpty);
  button->Object().SetActive(!isEmpty);
  currentState_->PreEnterState(currentTargetCharacter_);
  RefreshBusyHeroes();
  CheckOldStats();
}

void FusionScreenController::toggleCharacter(const Hero& hero, bool selected) {
  if (!currentTargetCharacter_) {
    if (selected) SetFusionTarget(hero);
    return;
  }
  if (hero->uniqueID == currentTargetCharacter_->uniqueID) return EnterState(FusionStateEnum::Empty);

  using enum FusionStateEnum;
  const FusionStateEnum state = currentState_->state();
  const Character& target = *currentTargetCharacter_;
  if (selected && state == Evolution && !IsHeroUsableInEvolution(target, *hero))
    return SwitchTo(SkillUp, hero, [&](const Character& it) { return IsHeroUsableInTraining(target, it); });
  if (selected && (state == SkillUp || state == Ranking || state == Training) && hero->EntityData().isRankXpHero)
    return SwitchTo(RankXpUp, hero, [](const Character& it) { return it.EntityData().isRankXpHero; });

  currentState_->toggleMaterialCharacter(hero, selected);
  RefreshBusyHeroes();
  if (!selected && materials->fodderCharacters().empty()) SetFusionTarget(currentTargetCharacter_);
}

void FusionScreenController::SwitchTo(FusionStateEnum state, const Hero& hero,
                                      const std::function<bool(const Character&)>& suits) {
  auto heroes = materials->fodderCharacters();
  heroes.push_back(hero);
  EnterState(state);
  characterChooser->SetSelectedCharacterIDs({currentTargetCharacter_->uniqueID});
  for (const Hero& chosen : heroes)
    if (suits(*chosen)) characterChooser->SelectCharacter(chosen, true);
}

// --- requests ---

void FusionScreenController::onPreRequestSend() {
  PlayEffect(fusionVFXAnimator_, "fusion_loop");
  if (SoundManager::instance) SoundManager::instance->PlaySFX(SoundManager::UI_SFX_BUNDLE, "ui_summon");
}

void FusionScreenController::onRequestFailure() { StopEffects(fusionVFXAnimator_); }

void FusionScreenController::onRequestSuccess() {
  currentTargetCharacter_ = currentState_->targetCharacter();
  heroViewer_->PlayCelebrate();
  PlayEffect(fusionVFXAnimator_, "fusion_burst_sp");
  UpdateChooser(true);
  EventManager::Fire(TutorialSignal(TutorialSignal::Kind::FusionCompletion));
  ShowGains();
  if (LocalPlayer().AutoDeselectAfterEvolution && currentState_->state() == FusionStateEnum::Evolution)
    EnterState(FusionStateEnum::Empty);
  else
    SetFusionTarget(currentTargetCharacter_);
}

FusionScreenController::Growth FusionScreenController::GrowthOf(const Character& hero) {
  return {hero.XP, hero.RankXP, hero.Stars, hero.Rank, hero.AbilityUpgradeCount};
}

void FusionScreenController::CheckOldStats() {
  oldStats_.clear();
  if (!currentTargetCharacter_) return;
  growth_ = GrowthOf(*currentTargetCharacter_);
  for (const auto& [stat, text] : shownStats)
    oldStats_[stat] = TruncateToInt32(currentTargetCharacter_->getBaseValue(stat));
}

void FusionScreenController::ShowGains() {
  constexpr float lineHeight = 40, pause = 0.5f;
  float shown = 0;
  for (const auto& [stat, text] : shownStats) {
    const std::int32_t gain = TruncateToInt32(currentTargetCharacter_->getBaseValue(stat)) - oldStats_[stat];
    if (gain <= 0) continue;
    floatyTextManager->factory(FloatyTextType::Normal, Localized(text, {gain}), shown * pause, heroViewer_->Object(),
                               -shown * lineHeight);
    ++shown;
  }
}

}  // namespace corvane
