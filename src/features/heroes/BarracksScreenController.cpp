#include "features/heroes/BarracksScreenController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/HeroCollection.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/heroes/BarracksPanels.h"
#include "features/heroes/events.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "gamedata/events.h"
#include "net/CommsManager.h"
#include "protocol/quest.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr const char* tabPreference = "BarracksTab";
constexpr const char* spiritTab = "shadowHeroes";

}  // namespace

void BarracksScreenController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenController::Bind(bind);
  bind("heroInfoTabGroup", heroInfoTabGroup_);
  bind("heroTypeTabGroup", heroTypeTabGroup_);
  bind("viewPanel", viewPanel_, Optional);
  bind("heroArea", heroArea_, Optional);
  bind("dialogTitleText", dialogTitleText_, Optional);
  bind("ascendAvailableBadge", ascendAvailableBadge_, Optional);
  bind("chooser", chooser_);
  bind("heroCollectionButton", heroCollectionButton_, Optional);
  bind("reserveButton", reserveButton_, Optional);
  bind("commanderSkillsButton", commanderSkillsButton_, Optional);
  bind("goldCurrency", goldCurrency_, Optional);
}

void BarracksScreenController::OnCreated() {
  heroTypeTabGroup_->onSelected.Add([this](TabButton&) { OnHeroTypeTabSelected(); });
  heroInfoTabGroup_->onSelected.Add([this](TabButton&) { OnHeroInfoTabSelected(); });
  if (heroCollectionButton_) heroCollectionButton_->onClick.Add([] { Director().PushDialogWithKey("HeroCollection"); });
  if (reserveButton_) reserveButton_->onClick.Add([] { Director().PushScreenWithKey("ReserveBarracks"); });
  if (commanderSkillsButton_)
    commanderSkillsButton_->onClick.Add([] { Director().PushScreenWithKey("CommanderSkills"); });
  Listen<CharacterRosterChangeMessage>([this](const auto&) { OnRosterChanged(); });
  Listen<InventoryDataChangeMessage>([this](const auto&) { UpdateHeroCount(); });
  Listen<AccountCurrencyData::Updated>([this](const auto&) { UpdateAscensionAvailable(); });
  // A sale can end with the day.
  Keep(CommsManager::Instance().AddServerMessageListener<QxQuest_DailyQuestResetMessage>(
      [this](const auto&) { UpdateAscensionAvailable(); }));
  Listen<LocaleChanged>([this](const auto&) {
    ShowTitle();
    UpdateChooser();
  });
  Listen<HeroAscendedMessage>([this](const auto&) {
    OnRosterChanged();
    OnHeroInfoTabSelected();
    UpdateAscensionAvailable();
  });
}

void BarracksScreenController::BeginScreen() {
  auto& barracks = Services::Get<BarracksManager>();
  // Empty if nobody is in view, or if another player's heroes could not be loaded. The player's own heroes may have
  // changed since they were loaded.
  using enum HeroBarracksType;
  if (barracks.ViewingLocalPlayer() ||
      (barracks.GetHeroesInBarracks(RGBOC).empty() && barracks.GetHeroesInBarracks(SE).empty()))
    barracks.LoadBarracks();
  isLocal_ = barracks.ViewingLocalPlayer();
  TakeHeroes();
  SafeSetActive(goldCurrency_, isLocal_);
  SafeSetActive(heroCollectionButton_, isLocal_ && engine::Templates::Has("HeroCollection"));
  SafeSetActive(reserveButton_, isLocal_ && engine::Templates::Has("ReserveBarracks"));
  SafeSetActive(commanderSkillsButton_, isLocal_);
  ShowTitle();
  const bool showsSpirits = engine::Preferences::GetInt(tabPreference) == 1;
  heroTypeTabGroup_->setSelectedByData(showsSpirits ? spiritTab : "normalHeroes");
}

void BarracksScreenController::ShowTitle() {
  if (isLocal_)
    NullSafeSetTextFromLoc(dialogTitleText_, "barracks_title_local_player");
  else
    NullSafeSetTextFromLoc(dialogTitleText_, "barracks_title_other_player",
                           {AsTyped(Services::Get<BarracksManager>().GetViewedPlayerName())});
}

void BarracksScreenController::EndScreen() { Services::Get<BarracksManager>().ResetHeroes(); }

void BarracksScreenController::TakeHeroes() {
  const auto& barracks = Services::Get<BarracksManager>();
  for (const HeroBarracksType type : {HeroBarracksType::RGBOC, HeroBarracksType::SE})
    heroes_[static_cast<std::size_t>(type)] = barracks.GetHeroesInBarracks(type);
}

// --- list of heroes ---

void BarracksScreenController::OnHeroTypeTabSelected() {
  const TabButton* tab = heroTypeTabGroup_->CurrentlySelectedTabButton();
  const bool showsSpirits = tab && tab->tabData == spiritTab;
  selectedHeroType_ = showsSpirits ? HeroBarracksType::SE : HeroBarracksType::RGBOC;
  engine::Preferences::SetInt(tabPreference, showsSpirits);
  UpdateChooser();
}

void BarracksScreenController::UpdateChooser() {
  chooser_->ClearSelectedCharacters();
  chooser_->Init({.maxSelected = 1,
                  .optionsContext = ScreenKey(),
                  .selectFunc =
                      [this](const auto& hero, bool selected) {
                        if (selected) ShowCharacter(hero);
                      },
                  .listFunc = [this] { return Heroes(); }});
  UpdateHeroCount();
  const auto first = chooser_->GetCharacterDisplayedAtIndex(0);
  chooser_->SelectCharacter(first, false);
  SafeSetActive(heroArea_, first != nullptr);
  if (!first) wanted_ = currentCharacter_ = nullptr;
  ShowCharacter(first);
}

void BarracksScreenController::UpdateHeroCount() {
  const auto& label = chooser_->heroCountText;
  const auto count = static_cast<std::int32_t>(Heroes().size());
  const std::int32_t limit = BarracksManager::GetHeroLimit(selectedHeroType_);
  SafeSetActive(label, true);
  if (isLocal_ && limit != InventoryData::UNLIMITED)
    NullSafeSetTextFromLoc(label, "barracks_hero_count", {count, limit});
  else
    NullSafeSetTextFromLoc(label, "barracks_hero_count_no_limit", {count});
}

void BarracksScreenController::OnRosterChanged() {
  if (isLocal_) {
    Services::Get<BarracksManager>().LoadBarracks();
    TakeHeroes();
  }
  chooser_->RecreateAllCells();
  UpdateHeroCount();
  if (viewPanel_) viewPanel_->setCharacter(currentCharacter_);
  // The selected hero may be gone, or the first hero may have arrived.
  if (wanted_ ? !std::ranges::count(Heroes(), wanted_) : !Heroes().empty()) UpdateChooser();
}

// --- selected hero ---

void BarracksScreenController::ShowCharacter(const std::shared_ptr<Character>& hero) {
  if (!hero) return;
  wanted_ = hero;
  LocalPlayer().Get<HeroCollection>().SetHeroSeen(hero->XmlName());
  Character::LoadEquipmentIfNeeded({hero}, Bound(this, [this, hero] {
                                     if (hero == wanted_) ShowLoaded(hero);
                                   }));
}

void BarracksScreenController::ShowLoaded(const std::shared_ptr<Character>& hero) {
  currentCharacter_ = hero;
  hero->ReloadAbilities();
  if (viewPanel_) viewPanel_->setCharacter(hero);
  OfferPanels(*heroInfoTabGroup_, *hero);
  const PanelBase* panel = PanelOf(heroInfoTabGroup_->CurrentlySelectedTabButton());
  if (panel && !panel->CanDisplayHero(*hero))
    heroInfoTabGroup_->SetDefaultTabSelected();
  else
    OnHeroInfoTabSelected();
  UpdateAscensionAvailable();
}

void BarracksScreenController::OnHeroInfoTabSelected() {
  PanelBase* panel = PanelOf(heroInfoTabGroup_->CurrentlySelectedTabButton());
  if (panel && currentCharacter_) panel->setCharacter(currentCharacter_);
}

void BarracksScreenController::UpdateAscensionAvailable() {
  if (!ascendAvailableBadge_ || !currentCharacter_ || !isLocal_) return;
  const Character& hero = *currentCharacter_;
  ascendAvailableBadge_->SetActive((hero.CanBeAscended() && hero.CanLocalPlayerAffordAscension()) ||
                                   (hero.IsAscended && hero.CanLocalPlayerAffordAStatAscension()));
}

// --- screens and dialogs above this one ---

void BarracksScreenController::ScreenDidAppear() {
  ScreenController::ScreenDidAppear();
  auto& barracks = Services::Get<BarracksManager>();
  // Another player's barracks may have been open above this screen.
  if (isLocal_ && !barracks.ViewingLocalPlayer()) {
    barracks.LoadBarracks();
    OnRosterChanged();
  }
  ShowCharacter(currentCharacter_);
}

void BarracksScreenController::ScreenDidPresentDialog() {
  for (const auto& tab : heroInfoTabGroup_->tabButtonList)
    if (PanelBase* panel = PanelOf(tab.Get())) panel->ParentScreenDidPresentDialog();
}

bool BarracksScreenController::FocusOnCharacter(std::string_view baseXMLName) {
  return chooser_->FocusOnCharacter(baseXMLName);
}

void BarracksScreenController::ScreenDidHideDialog() {
  if (!Session::Current().HasLocalPlayer()) return;
  for (const auto& tab : heroInfoTabGroup_->tabButtonList)
    if (PanelBase* panel = PanelOf(tab.Get())) panel->ParentScreenDidHideDialog();
  ShowCharacter(currentCharacter_);
  chooser_->RecreateAllCells();
}

}  // namespace corvane
