#include "features/launch/MissionLaunchBaseScreenController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "account/events.h"
#include "account/items/Equipment.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "features/heroes/BusyHeroes.h"
#include "features/heroes/LeaderAbilityTabControl.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/launch/ItemDropsDialogController.h"
#include "features/launch/MissionHelpDialogController.h"
#include "features/launch/PickAttackOrderDialogController.h"
#include "features/launch/TeamChooser.h"
#include "features/launch/TeamSlots.h"
#include "features/teams/CreateTeamDialogController.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "protocol/hero.h"
#include "ui/RunningTutorials.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitKinds.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr const char* NORMAL_HEROES = "normalHeroes";
constexpr const char* OTHER_HEROES = "shadowHeroes";
constexpr const char* SAVED_TEAMS = "teams";

std::shared_ptr<Equipment> CrownOf(const Character* hero) {
  return hero && hero->HasLoadedEquipment() ? hero->getEquipmentInSlot(QxEquipment_SlotType::crown) : nullptr;
}

/// Returns true if a lesson lets the player choose the first hero of an empty team.
bool LessonClearsTeam() {
  return Services::Has<RunningTutorials>() && Services::Get<RunningTutorials>().ClearsProposedHeroes();
}

}  // namespace

void MissionLaunchBaseScreenController::Bind(engine::Binding& bind) {
  using engine::Need;
  ScreenController::Bind(bind);
  bind("titleText", titleText);
  bind("confirmButton", confirmButton);
  bind("confirmButtonText", confirmButtonText, Need::Optional);
  bind("teamSlots", teamSlots);
  bind("leaderPanel", leaderPanel_, Need::Optional);
  bind("emptyTeamHint", emptyTeamHint_, Need::Optional);
  bind("enemyContainer", enemyContainer, Need::Optional);
  bind("enemyContainers", enemyContainers, Need::Optional);
  bind("enemyLeaderPanel", enemyLeaderPanel_, Need::Optional);
  bind("characterChooser", characterChooser);
  bind("teamChooser", teamChooser_, Need::Optional);
  bind("chooserTabButtonGroup", chooserTabButtonGroup, Need::Optional);
  if (teamChooser_)
    ExpectTabs(chooserTabButtonGroup, {NORMAL_HEROES, OTHER_HEROES, {SAVED_TEAMS, &teamChooser_->Object()}});
  else
    ExpectTabs(chooserTabButtonGroup, {NORMAL_HEROES, OTHER_HEROES});
  bind("selectedTeamLabel", selectedTeamLabel_, Need::Optional);
  bind("saveTeamsButton", saveTeamsButton_, Need::Optional);
  bind("itemDropsButton", itemDropsButton_, Need::Optional);
  bind("tipsButton", tipsButton_, Need::Optional);
  bind("attackOrderPanel", attackOrderPanel, Need::Optional);
  bind("changeAttackOrderButton", changeAttackOrderButton_, Need::Optional);
}

void MissionLaunchBaseScreenController::OnCreated() {
  const auto onTap = [this](const engine::Ref<engine::Button>& button, auto action) {
    if (button) button->onClick.Add([this, action] { (this->*action)(); });
  };
  onTap(saveTeamsButton_, &MissionLaunchBaseScreenController::SaveTeam);
  onTap(changeAttackOrderButton_, &MissionLaunchBaseScreenController::ChangeAttackOrder);
  onTap(itemDropsButton_, &MissionLaunchBaseScreenController::ShowItemDrops);
  onTap(tipsButton_, &MissionLaunchBaseScreenController::displayMissionHelp);
  teamSlots->onTapped.Add([this](const Hero& hero) { toggleCharacter(hero, false); });
  teamSlots->showHealth = [this](auto& portrait, const auto& hero) { ShowHealth(portrait, hero); };
  if (chooserTabButtonGroup)
    chooserTabButtonGroup->onSelected.Add([this](const TabButton& tab) { OnTabSelected(tab); });
  Listen<CharacterRosterChangeMessage>([this](const auto&) {
    if (Director().CurrentScreen() == this) RefreshHeroes();
  });
  Listen<TeamUpdatedMessage>([this](const auto& change) { OnTeamUpdated(change.team); });
  // Hide everything that needs a mission.
  for (const auto& button : {itemDropsButton_, tipsButton_}) SafeSetActive(button, false);
  for (const auto& part : {enemyContainer, attackOrderPanel}) SafeSetActive(part, false);
  SafeSetActive(enemyLeaderPanel_, false);
}

void MissionLaunchBaseScreenController::BeginScreen() {
  NullSafeSetTextFromLoc(titleText, "missionlaunch_title_battle");
  NullSafeSetTextFromLoc(confirmButtonText, "missionlaunch_button_battle");
  const bool showsSpirits = engine::Preferences::GetInt(TabPreference()) == 1 && !LessonClearsTeam();
  selectedHeroType_ = showsSpirits ? HeroBarracksType::SE : HeroBarracksType::RGBOC;
  if (chooserTabButtonGroup && selectedHeroType_ == HeroBarracksType::SE)
    chooserTabButtonGroup->setSelectedByData(OTHER_HEROES);
}

void MissionLaunchBaseScreenController::ScreenDidAppear() { RefreshHeroes(); }

void MissionLaunchBaseScreenController::EndScreen() {
  if (teamChooser_ && Session::Current().LoggedIn()) TeamChooser::RemoveDeletedTeams();
}

// --- setup ---

void MissionLaunchBaseScreenController::Initialize(MissionLaunchSetup setup) {
  if (!setup.mission) throw NullError("There is no mission to launch");
  setup_ = std::move(setup);
  if (LessonClearsTeam()) setup_.initialIDs.clear();
  if (!setup_.title.empty()) NullSafeSetText(titleText, setup_.title);
  const GameData& data = GameData::Current();
  SafeSetActive(itemDropsButton_, data.itemDropsData.Find(setup_.itemDropsKey) != nullptr);
  SafeSetActive(tipsButton_, bool(data.missionHelpData.Find(setup_.missionHelpKey)));
  stageEnemies_ = {};
  stageAttackOrders_ = setup_.initialAttackOrders;
  characterFilters_ = CharacterFilters();
  Services::Get<BarracksManager>().LoadBarracks();

  if (teamChooser_) {
    teamChooser_->init([this](const std::shared_ptr<Team>& team) { OnTeamChosen(team); });
    teamChooser_->SetSelectWhenBusyFunc([this](const Character& hero) { TellWhyBusy(hero); });
  }
  ForgetSavedTeam();
  teamSlots->Open(setup_.mission->TeamSize);
  UpdateCharacterChooser();
  ChooseInitialHeroes();
}

Rules<CharacterFilter> MissionLaunchBaseScreenController::CharacterFilters() const {
  Rules<CharacterFilter> filters{std::make_shared<CharacterFilter_Delegate>(
      std::vector<CharacterFilter_Delegate::Condition>{&Character::IsUsableInCombat})};
  const auto& its = setup_.mission->Filters;
  filters.insert(filters.end(), its.begin(), its.end());
  return filters;
}

std::vector<QxGukey> MissionLaunchBaseScreenController::GetBusyCharacterIDs() const {
  return LocalPlayer().getOccupiedItemIDsByContext(setup_.context);
}

std::string MissionLaunchBaseScreenController::SortingContext() const {
  return setup_.type == MissionType::Coop2VBoss ? "MissionLaunch" : ScreenKey();
}

void MissionLaunchBaseScreenController::UpdateCharacterChooser() {
  if (!setup_.mission) return;
  if (teamChooser_) teamChooser_->setBusyCharacterIDs(GetBusyCharacterIDs());
  characterChooser->Init(
      {.maxSelected = setup_.mission->TeamSize,
       .optionsContext = SortingContext(),
       .selectFunc = [this](const Hero& hero, bool selected) { toggleCharacter(hero, selected); },
       .listFunc = [this] { return Services::Get<BarracksManager>().GetHeroesInBarracks(selectedHeroType_); },
       .busyCharacterIDs = GetBusyCharacterIDs(),
       .filters = characterFilters_,
       .showHealth = [this](auto& portrait, const auto& hero) { ShowHealth(portrait, hero); }});
  // Even if there is only one slot, the player must empty it before choosing another hero.
  characterChooser->SetReplaceSelectedCharacter(false);
  characterChooser->SetMinSelectedCharacters(0);
  characterChooser->SetSelectWhenBusyFunc([this](const Hero& hero) { TellWhyBusy(*hero); });
}

void MissionLaunchBaseScreenController::TellWhyBusy(const Character& hero) const {
  if (ShowWhyAway(hero, setup_.context)) return;
  // Heroes can fall in the second war. Other teams may not contain the same hero twice.
  const char* why = setup_.context == BusyContext::GuildWar2 ? "char_busy_fallen" : "char_busy_same";
  TellPlayer("char_busy_title", Localized(why, {hero.LocalizedName()}));
}

void MissionLaunchBaseScreenController::ShowHealth(CharacterPortraitContainer& portrait, const Character& hero) const {
  const auto its = setup_.characterHealthFractions.find(hero.uniqueID);
  portrait.SetCharacterHealthFraction(its == setup_.characterHealthFractions.end() ? 1 : its->second,
                                      setup_.characterHealthBarsEnabled);
}

void MissionLaunchBaseScreenController::ChooseInitialHeroes() {
  const ClientAccountData& player = LocalPlayer();
  const std::vector<QxGukey> busy = GetBusyCharacterIDs();
  Heroes heroes;
  int proposed = 0;
  for (const QxGukey& id : setup_.initialIDs) {
    if (player.getAirshipByID(id) || ++proposed > setup_.mission->TeamSize) continue;
    if (std::ranges::find(busy, id) == busy.end()) heroes.push_back(player.getHeroByID(id));
  }
  FillTeam(std::move(heroes));
}

void MissionLaunchBaseScreenController::RefreshHeroes() {
  if (!setup_.mission) return;
  Services::Get<BarracksManager>().LoadBarracks();  // another screen may have shown another player's heroes
  characterChooser->RecreateAllCells();
  Heroes team = teamSlots->Team();
  for (Hero& hero : team) {
    if (hero && hero->teamType == TeamType::Player) hero = LocalPlayer().getHeroByID(hero->uniqueID);
    const auto accepts = [&](const auto& filter) { return filter->Accepts(*hero); };
    if (hero && !std::ranges::all_of(characterFilters_, accepts)) hero = nullptr;
  }
  teamSlots->Clear();  // also shows the new levels
  teamSlots->Show(team);
  if (leaderPanel_) leaderPanel_->setCharacter(nullptr, {}, true);  // the leader may wear another crown
  OnTeamChanged();
}

void MissionLaunchBaseScreenController::FillTeam(Heroes heroes) {
  std::erase(heroes, nullptr);
  for (const auto& filter : characterFilters_) filter->filter(heroes);
  teamSlots->Clear();
  for (const Hero& hero : heroes) teamSlots->Put(hero);
  OnTeamChanged();
  Character::LoadEquipmentIfNeeded(std::move(heroes), Bound(this, [this] { OnTeamChanged(); }));
}

// --- team ---

void MissionLaunchBaseScreenController::OnTabSelected(const TabButton& tab) {
  const bool isMortal = tab.tabData == NORMAL_HEROES;
  const bool hasHeroes = isMortal || tab.tabData == OTHER_HEROES;
  SafeSetActive(characterChooser, hasHeroes);
  if (!hasHeroes) return;
  selectedHeroType_ = isMortal ? HeroBarracksType::RGBOC : HeroBarracksType::SE;
  engine::Preferences::SetInt(TabPreference(), isMortal ? 0 : 1);
  UpdateCharacterChooser();
}

void MissionLaunchBaseScreenController::setActiveChooser(bool isCharacterChooser) {
  const char* heroes = selectedHeroType_ == HeroBarracksType::SE ? OTHER_HEROES : NORMAL_HEROES;
  if (chooserTabButtonGroup) return chooserTabButtonGroup->setSelectedByData(isCharacterChooser ? heroes : SAVED_TEAMS);
  SafeSetActive(characterChooser, isCharacterChooser);
  SafeSetActive(teamChooser_, !isCharacterChooser);
}

bool MissionLaunchBaseScreenController::FocusOnCharacter(std::string_view baseXMLName) {
  return characterChooser->FocusOnCharacter(baseXMLName);
}

void MissionLaunchBaseScreenController::toggleCharacter(const Hero& hero, bool selected) {
  ForgetSavedTeam();
  if (!selected)
    teamSlots->Remove(hero->uniqueID);
  else if (!teamSlots->Put(hero))
    CharacterChooserScrollViewController::TellFull();
  OnTeamChanged();
  if (!hero->HasLoadedEquipment()) Character::LoadEquipmentIfNeeded({hero}, Bound(this, [this] { OnTeamChanged(); }));
}

void MissionLaunchBaseScreenController::OnTeamChanged() {
  const std::vector<QxGukey> chosen = teamSlots->IDs(TeamType::Player);
  characterChooser->SetSelectedCharacterIDs(chosen);  // heroes without a slot are not selected
  const bool isEmpty = teamSlots->Heroes().empty();
  SafeSetActive(emptyTeamHint_, isEmpty);
  // The button still works when dimmed, and then tells what is missing.
  const bool mayBeEmpty = setup_.type == MissionType::MineDefense || setup_.type == MissionType::SetFriendlyDefense;
  confirmButton->Object().GetOrAdd<engine::CanvasGroup>().SetOpacity(isEmpty && !mayBeEmpty ? 0.55f : 1);
  if (leaderPanel_) SafeSetActive(leaderPanel_, ShowLeader(*leaderPanel_, teamSlots->Team()) && !isEmpty);
  EventManager::Fire(
      TutorialSignal(TutorialSignal::Kind::SelectedCharacters, {}, static_cast<std::int32_t>(chosen.size())));
}

bool MissionLaunchBaseScreenController::ShowLeader(LeaderAbilityTabControl& panel, const Heroes& team) {
  const Hero leader = team.empty() ? nullptr : team.front();
  std::vector<std::int32_t> levels;  // levels of the same crown on other heroes, which strengthen the leader's
  if (const auto crown = CrownOf(leader.get()))
    for (auto member = team.begin() + 1; member != team.end(); ++member)
      if (const auto other = CrownOf(member->get()); other && other->abilityKey == crown->abilityKey)
        levels.push_back(other->level);
  return panel.setCharacter(leader, std::move(levels), false);
}

// --- saved teams ---

void MissionLaunchBaseScreenController::OnTeamChosen(const std::shared_ptr<Team>& team) {
  Heroes heroes;
  for (const auto& hero : team->getAllEntities()) heroes.push_back(std::static_pointer_cast<Character>(hero));
  FillTeam(std::move(heroes));
  NullSafeSetText(selectedTeamLabel_, AsTyped(team->getName()));
}

void MissionLaunchBaseScreenController::OnTeamUpdated(const std::shared_ptr<Team>& team) {
  if (!teamChooser_ || !teamChooser_->SelectedTeam || teamChooser_->SelectedTeam->teamID != team->teamID) return;
  if (team->getTeamData().heroes == teamSlots->IDs(TeamType::Player))
    return NullSafeSetText(selectedTeamLabel_, AsTyped(team->getName()));
  ForgetSavedTeam();
  teamChooser_->forceSelectTeam(team);  // does nothing if one of its heroes is busy
}

void MissionLaunchBaseScreenController::ForgetSavedTeam() {
  if (teamChooser_) teamChooser_->forceSelectTeam(nullptr);
  NullSafeSetText(selectedTeamLabel_, "");
}

void MissionLaunchBaseScreenController::SaveTeam() {
  const auto& teams = LocalPlayer().getAllTeams();
  const auto most = static_cast<std::size_t>(GameData::Current().gameDefs.Get<std::int32_t>("player_max_team_count"));
  if (teams.size() < most) return NameTeam();
  // Really remove teams that the player has deleted, to make room.
  TeamChooser::RemoveDeletedTeams(Bound(this, [this, most] {
    if (LocalPlayer().getAllTeams().size() < most) return NameTeam();
    OnlyInform("save_team_max_team_title", "save_team_max_team_limit_reached");
  }));
}

void MissionLaunchBaseScreenController::NameTeam() {
  const std::vector<QxGukey> heroes = teamSlots->IDs(TeamType::Player);
  if (heroes.empty()) return OnlyInform("Error", "save_team_empty_hero");
  const auto onSaved = Bound(this, [this](bool success, const std::shared_ptr<Team>& team) {
    if (!success) return;
    NullSafeSetText(selectedTeamLabel_, AsTyped(team->getName()));
    if (!teamChooser_) return;
    setActiveChooser(false);
    teamChooser_->SelectedTeam = team;
  });
  Director().PushDialogWithKey("CreateTeam",
                               [=](CreateTeamDialogController& dialog) { dialog.Init(heroes, nullptr, onSaved); });
}

// --- enemies ---

void MissionLaunchBaseScreenController::LoadEnemyData() {
  stageEnemies_ = {};
  for (const StageXML& stage : setup_.mission->Stages)
    stageEnemies_.enemiesByStage.push_back(
        StageEnemies::Of(*setup_.mission, stage, setup_.nodeLevel, setup_.enemyRankModifier));
  stageAttackOrders_ = Fitting(std::move(stageAttackOrders_), stageEnemies_);
  const StageEnemies::Enemies last = stageEnemies_.getLastStageEnemies();
  for (std::size_t i = 0; i < enemyContainers.size(); ++i) {
    SafeSetActive(enemyContainers[i], i < last.size());
    enemyContainers[i]->setCharacter(i < last.size() ? last[i] : nullptr, setup_.enemyRankModifier);
  }
  ShowAttackOrder();
  if (enemyLeaderPanel_) SafeSetActive(enemyLeaderPanel_, ShowLeader(*enemyLeaderPanel_, last) && !last.empty());
}

void MissionLaunchBaseScreenController::ChangeAttackOrder() {
  Director().PushDialogWithKey("PickAttackOrderDialog", [this](PickAttackOrderDialogController& dialog) {
    dialog.Initialize(stageEnemies_, stageAttackOrders_);
    dialog.onDialogConfirmed.Add(Bound(this, [this, &dialog] {
      stageAttackOrders_ = dialog.order();
      ShowAttackOrder();
    }));
  });
}

void MissionLaunchBaseScreenController::ShowAttackOrder() {
  corvane::ShowAttackOrder(enemyContainers,
                           stageAttackOrders_.empty() ? std::vector<std::int32_t>() : stageAttackOrders_.back());
}

void MissionLaunchBaseScreenController::ShowItemDrops() {
  Director().PushDialogWithKey(
      "ItemDrops", [key = setup_.itemDropsKey](ItemDropsDialogController& dialog) { dialog.SetRowKey(key); });
}

void MissionLaunchBaseScreenController::displayMissionHelp() {
  Director().PushDialogWithKey(
      "MissionHelp", [key = setup_.missionHelpKey](MissionHelpDialogController& dialog) { dialog.Init(key); });
}

// --- result ---

std::vector<QxGukey> MissionLaunchBaseScreenController::currentTeam() const {
  std::vector<QxGukey> ids;
  for (const Hero& hero : teamSlots->Heroes()) ids.push_back(hero->uniqueID);
  return ids;
}

MissionLaunchScreenResult MissionLaunchBaseScreenController::MakeResult(const QxGukey& airshipID) const {
  MissionLaunchScreenResult result;
  result.selectedAirshipID = airshipID;
  const auto isSet = [](const std::vector<std::int32_t>& order) { return !order.empty(); };
  if (std::ranges::any_of(stageAttackOrders_, isSet)) result.stageAttackOrders = stageAttackOrders_;
  result.allyHeroIDs = teamSlots->IDs(TeamType::Ally);
  LocalPlayer().lastTeamUsed = result.selectedHeroIDs = currentTeam();
  return result;
}

void MissionLaunchBaseScreenController::LaunchMission(const QxGukey& airshipID) {
  ConfirmEmptyPlaces(Bound(this, [this, airshipID] { HandOverTeam(airshipID); }));
}

void MissionLaunchBaseScreenController::HandOverTeam(const QxGukey& airshipID) {
  Character::LoadEquipmentIfNeeded(teamSlots->Heroes(),
                                   Bound(this, [this, airshipID] { setup_.onResult(MakeResult(airshipID)); }));
}

void MissionLaunchBaseScreenController::ConfirmEmptyPlaces(std::function<void()> then) {
  const auto full = static_cast<std::size_t>(GameData::Current().gameDefs.GetOr("max_team_size", 4));
  const bool mayBeSmall = setup_.type == MissionType::Explore || setup_.type == MissionType::SetFriendlyDefense;
  if (mayBeSmall || teamSlots->Heroes().size() >= full) return then();
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "missionlaunch_empty_hero_slot_title",
                                                   .message = "missionlaunch_empty_hero_slot_message",
                                                   .onConfirmed = std::move(then),
                                                   .showsCancelButton = true});
}

void MissionLaunchBaseScreenController::OnlyInform(const char* title, const char* message, std::function<void()> then) {
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = title, .message = message, .onConfirmed = std::move(then)});
}

}  // namespace corvane
