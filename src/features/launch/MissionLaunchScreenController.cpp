#include "features/launch/MissionLaunchScreenController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/events.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "engine/Driver.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/friends/FriendsManager.h"
#include "features/heroes/CommanderSkillsWalletManager.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/launch/PvpMission.h"
#include "features/launch/RequiredHeroesPanel.h"
#include "features/launch/TeamSlots.h"
#include "features/launch/events.h"
#include "features/worldmap/regions/RiftNode.h"
#include "foundation/EnumTable.h"
#include "foundation/LocalTime.h"
#include "foundation/Localized.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyTextControl.h"
#include "ui/currency/CurrencyTimer.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/lists/TabButton.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void MissionLaunchScreenController::Bind(engine::Binding& bind) {
  using engine::Need;
  MissionLaunchBaseScreenController::Bind(bind);
  bind("friendChooser", friendChooser_, Need::Optional);
  bind("friendsTab", friendsTab_, Need::Optional);
  bind("friendsUsedText", friendsUsedText_, Need::Optional);
  bind("friendsUsedResetText", friendsUsedResetText_, Need::Optional);
  bind("currencyToggle1", currencyToggle1_, Need::Optional);
  bind("currencyToggle2", currencyToggle2_, Need::Optional);
  bind("confirmButtonCurrency", confirmButtonCurrency_, Need::Optional);
  bind("raidAllButton", raidAllButton_, Need::Optional);
  bind("arenaRefreshButton", arenaRefreshButton_, Need::Optional);
  bind("opponentPlayerInfoPanel", opponentPlayerInfoPanel_, Need::Optional);
  bind("requiredHeroesPanel", requiredHeroesPanel_);
  bind("defenseRatingContainer", defenseRatingContainer_, Need::Optional);
  bind("defenseRatingTitle", defenseRatingTitle_, Need::Optional);
  bind("defenseRatingText", defenseRatingText_, Need::Optional);
  bind("defenseRatingInfo", defenseRatingInfo_, Need::Optional);
  bind("defenseRatingSlider", defenseRatingSlider_, Need::Optional);
}

void MissionLaunchScreenController::OnCreated() {
  MissionLaunchBaseScreenController::OnCreated();
  confirmButton->onClick.Add([this] {
    if (setup_.mission) CheckRequirements([this](const QxGukey& airship) { LaunchMission(airship); }, {});
  });
  if (raidAllButton_)
    raidAllButton_->onClick.Add(
        [this] { CheckRequirements([this](const QxGukey& airship) { CheckRaidRequirements(airship); }, {}); });
  if (arenaRefreshButton_)
    arenaRefreshButton_->onClick.Add(
        [this] { EventManager::Fire(RefreshArenaOpponentRequestEvent(setup_.isRaidable)); });
  Listen<AccountCurrencyData::Updated>([this](const auto&) { OfferOtherOpponent(); });
  Listen<FriendsUpdated>([this](const auto&) { FollowFriends(); });
  if (defenseRatingSlider_) defenseRatingSlider_->SetReadOnly(true);

  // Hide everything that needs a mission.
  for (const auto& button : {raidAllButton_, arenaRefreshButton_}) SafeSetActive(button, false);
  for (const auto& toggle : {currencyToggle1_, currencyToggle2_}) SafeSetActive(toggle, false);
  SafeSetActive(confirmButtonCurrency_, false);
  SafeSetActive(friendsTab_, false);
  SafeSetActive(opponentPlayerInfoPanel_, false);
  SafeSetActive(requiredHeroesPanel_, false);
  SafeSetActive(defenseRatingContainer_, false);
}

std::string MissionLaunchScreenController::QuestName() const {
  return ScreenKey() + '_' + std::string(convertToString(setup_.type, missionTypeMembers));
}

// --- setup ---

void MissionLaunchScreenController::Initialize(MissionLaunchSetup setup) {
  kind_ = LaunchKind::Of(setup.type);
  requiredHeroesPanel_->ShowHeroRequirements(setup.heroRequirements, false);
  MissionLaunchBaseScreenController::Initialize(std::move(setup));
  ConfigureView();
  OfferFriends();
}

void MissionLaunchScreenController::ConfigureView() {
  if (setup_.title.empty()) NullSafeSetTextFromLoc(titleText, kind_.title);
  const bool isArenaRaid = setup_.type == MissionType::Arena && setup_.isRaidable;
  SafeSetActive(confirmButton, kind_.button && !isArenaRaid);
  if (kind_.button) NullSafeSetTextFromLoc(confirmButtonText, kind_.button);
  SafeSetActive(raidAllButton_, setup_.isRaidable && kind_.canRaid);
  SafeSetActive(confirmButtonCurrency_, setup_.currencyCost > 0 && !kind_.currency.empty());
  if (confirmButtonCurrency_ && !kind_.currency.empty())
    confirmButtonCurrency_->SetWithCurrencyPair(std::string(kind_.currency), setup_.currencyCost);

  const auto showBalance = [](const engine::Ref<CurrencyTimerToggle>& toggle, std::string_view currency) {
    SafeSetActive(toggle, !currency.empty());
    if (toggle && !currency.empty()) toggle->SetCurrencyType(std::string(currency));
  };
  showBalance(currencyToggle1_, kind_.currency);
  showBalance(currencyToggle2_, kind_.secondCurrency);

  const bool hasEnemies = kind_.enemies != LaunchKind::Enemies::None && !setup_.mission->Stages.empty();
  if (hasEnemies) LoadEnemyData();
  SafeSetActive(enemyContainer, hasEnemies && kind_.enemies == LaunchKind::Enemies::Shown);
  SafeSetActive(attackOrderPanel,
                hasEnemies && kind_.hasAttackOrder &&
                    LocalPlayer().perkManager.hasPerk(QxAccount_PerkType::AttackOrderSelectorUnlocked));
  SafeSetActive(opponentPlayerInfoPanel_, false);
  SafeSetActive(arenaRefreshButton_, false);

  SafeSetActive(defenseRatingContainer_, setup_.type == MissionType::MineDefense);
  NullSafeSetTextFromLoc(defenseRatingTitle_, "missionlaunch_defense_title");
  NullSafeSetTextFromLoc(defenseRatingInfo_, "missionlaunch_defense_info");
}

std::vector<QxGukey> MissionLaunchScreenController::GetBusyCharacterIDs() const {
  std::vector<QxGukey> busy = MissionLaunchBaseScreenController::GetBusyCharacterIDs();
  if (kind_.IsDefense())  // current defenders can stay
    std::erase_if(busy, [this](const QxGukey& id) { return std::ranges::count(setup_.initialIDs, id) > 0; });
  return busy;
}

void MissionLaunchScreenController::OnTeamChanged() {
  MissionLaunchBaseScreenController::OnTeamChanged();
  if (friendChooser_) friendChooser_->SetSelectedCharacterIDs(teamSlots->IDs(TeamType::Ally));
  if (setup_.type == MissionType::MineDefense) RateDefense();
  const Heroes heroes = teamSlots->Heroes();
  if (requiredHeroesPanel_->MeetsHeroRequirements(heroes))
    requiredHeroesPanel_->ShowHeroRequirements(setup_.heroRequirements, false);
  if (setup_.noXPCheck) requiredHeroesPanel_->ShowNoXP(setup_.noXPCheck({heroes.begin(), heroes.end()}));
}

// --- friends' heroes ---

void MissionLaunchScreenController::OfferFriends() {
  auto* friends = LocalPlayer().Find<FriendsManager>();
  const bool areLent =
      friendChooser_ && friends && FriendsManager::CanUseFriendHeroes(setup_.type) && setup_.mission->AllySize > 0;
  SafeSetActive(friendsTab_, areLent);
  if (!areLent) return;
  const std::string reset = Localized(
      "friends_used_reset_text", {Culture::Current().Format("{0:HH:mm}", {LocalTime(FriendsManager::GetNextReset())})});
  NullSafeSetText(friendsUsedResetText_, reset);
  friendChooser_->Init({.maxSelected = setup_.mission->AllySize,
                        .optionsContext = ScreenKey(),
                        .selectFunc = [this](const Hero& hero, bool selected) { toggleCharacter(hero, selected); },
                        .listFunc =
                            [] {
                              Heroes heroes;
                              for (const auto& lent :
                                   LocalPlayer().Get<FriendsManager>().GetFriendsRepresentativeHeroes())
                                heroes.push_back(lent.hero);
                              return heroes;
                            },
                        .filters = characterFilters_});
  friendChooser_->SetMinSelectedCharacters(0);
  friendChooser_->SetSelectWhenBusyFunc([reset](const Hero&) { TellPlayer("char_busy_title", reset); });
  FollowFriends();
  friends->RequestListFriends(Bound(this, [this] { FollowFriends(); }), TapShieldType::None);
}

/// Shows the heroes of the current friends. A friend in the team may have left or lent another hero.
void MissionLaunchScreenController::FollowFriends() {
  if (!friendsTab_ || !friendsTab_->Object().ActiveSelf()) return;
  const auto& friends = LocalPlayer().Get<FriendsManager>();
  friendChooser_->SetBusyCharacters(friends.GetFriendsUsedRepresentativeHeroes());
  friendChooser_->RecreateAllCells();
  NullSafeSetTextFromLoc(friendsUsedText_, "friends_used_text", {friends.GetHeroesUsed(), friends.GetMaxHeroUsage()});
  Heroes team = teamSlots->Team();
  for (Hero& hero : team)
    if (hero && hero->teamType == TeamType::Ally) hero = friends.GetFriendHeroForHeroID(hero->uniqueID);
  if (team == teamSlots->Team()) return;
  teamSlots->Show(team);
  OnTeamChanged();
}

// --- defence of mines ---

void MissionLaunchScreenController::RateDefense() {
  const float rating = MineNode::DefenseRatingForPowerScore(static_cast<float>(teamSlots->PowerScore()),
                                                            static_cast<float>(setup_.targetPowerScore));
  NullSafeSetTextFromLoc(defenseRatingText_,
                         rating < 1 ? "missionlaunch_defense_unsafe" : "missionlaunch_defense_safe");
  if (!defenseRatingSlider_ || defenseRatingSlider_->Value() == rating) return;
  movingRating_.Stop();
  movingRating_ = Run(MoveRating(rating));
}

engine::Routine MissionLaunchScreenController::MoveRating(float rating) {
  constexpr float duration = 0.5f;
  for (float elapsed = 0; elapsed < duration;) {
    co_await engine::NextFrame();
    elapsed += static_cast<float>(engine::Driver::Current().DeltaTime());
    const float value = defenseRatingSlider_->Value();
    defenseRatingSlider_->SetValue(value + (rating - value) * std::min(elapsed / duration, 1.0f));
  }
}

// --- other players' teams ---

void MissionLaunchScreenController::InitializeFromArenaTeam(MissionLaunchSetup setup, ArenaLaunch arena) {
  const auto pvp = std::make_shared<const PvpMission>(arena.opponentID, "arena", arena.team.heroes);
  if (QxGukey::IsGukey(arena.opponentID))
    Services::Get<CommanderSkillsWalletManager>().RequestSkillWalletForKesplayer(QxGukey(arena.opponentID));
  const bool isWar = setup.context == BusyContext::GuildWar || setup.context == BusyContext::GuildWar2;
  setup.mission = pvp->mission;
  setup.currencyCost = isWar ? arena.refreshCost : 1;
  setup.onResult = [pvp, onResult = arena.onResult,
                    opponent = arena.raidOpponent](const MissionLaunchScreenResult& launch) {
    ArenaLaunchScreenResult result;
    result.raidAmount = launch.raidAmount;
    result.confirmed = launch.confirmed;
    result.confirmFailReasonStr = launch.confirmFailReasonStr;
    result.selectedHeroIDs = launch.selectedHeroIDs;
    result.selectedAirshipID = launch.selectedAirshipID;
    result.fakeMissionInfo = pvp->MakeBattle(launch.selectedHeroIDs, MissionType::Arena);
    result.lastStageAttackOrder = launch.stageAttackOrders;
    result.opponent = opponent;
    onResult(result);
  };
  Initialize(std::move(setup));
  ShowOpponent(arena.opponentID);
  arenaRefreshCost_ = arena.refreshCost;
  if (setup_.type == MissionType::Arena) OfferOtherOpponent();
}

void MissionLaunchScreenController::OfferOtherOpponent() {
  if (setup_.type != MissionType::Arena || !arenaRefreshButton_) return;
  SafeSetActive(arenaRefreshButton_, true);
  if (engine::Text* caption = GetTextLabel(arenaRefreshButton_))
    caption->SetText(Localized("pvp_refresh_cost_button_label", {"gold", arenaRefreshCost_}));
  arenaRefreshButton_->SetInteractable(LocalPlayer().currency.getCurrency("soft_currency") >= arenaRefreshCost_);
}

void MissionLaunchScreenController::InitializeFromFriendlyPVPTeam(const std::string& opponentID,
                                                                  const QxPVP_FullTeam& team) {
  const auto pvp = std::make_shared<const PvpMission>(opponentID, "pvp_default", team.heroes);
  MissionLaunchSetup setup;
  setup.type = MissionType::FriendlyBattle;
  setup.mission = pvp->mission;
  setup.needsAirship = false;
  setup.onResult = [pvp, screen = engine::Ref<ScreenController>(this)](const MissionLaunchScreenResult& launch) {
    // The name may be unknown until the opponent's panel is loaded.
    const QxAccount_PlayerSummary* opponent = GlobalDataCache::getPlayerData(pvp->opponentID);
    ShowPvpBattle(
        pvp->MakeBattle(launch.selectedHeroIDs, MissionType::FriendlyBattle),
        "Duel: " + LocalPlayer().AccountName() + " vs " + (opponent ? opponent->accountName : pvp->opponentID),
        launch.stageAttackOrders, screen);
  };
  Initialize(std::move(setup));
  ShowOpponent(opponentID);
}

void MissionLaunchScreenController::ShowOpponent(const std::string& opponentID) {
  if (!opponentPlayerInfoPanel_ || !QxGukey::IsGukey(opponentID) || QxGukey(opponentID).IsEmpty()) return;
  SafeSetActive(opponentPlayerInfoPanel_, true);
  opponentPlayerInfoPanel_->setPlayer(opponentID, true, true);
}

}  // namespace corvane
