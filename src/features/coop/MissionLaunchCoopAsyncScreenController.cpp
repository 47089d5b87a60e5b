#include "features/coop/MissionLaunchCoopAsyncScreenController.h"

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "features/coop/CoopAllies.h"
#include "features/coop/CoopHeroFilter.h"
#include "features/heroes/LeaderAbilityTabControl.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/launch/LastUsedTeamManager.h"
#include "features/launch/LaunchCurrency.h"
#include "features/launch/TeamSlots.h"
#include "features/raids/RaidAmountDialogController.h"
#include "features/worldmap/nodes/NodeLaunch.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "foundation/Localized.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr const char* ALLY_HEROES = "allyHeroes";
constexpr const char* energy = "coop_dungeon_energy";

}  // namespace

void MissionLaunchCoopAsyncScreenController::Open(std::shared_ptr<CoopRegion> region,
                                                  CoopLaunchScreenResultDelegate onResult) {
  if (region->NodesData().empty()) return;
  NodeLaunch::LoadMission(region->NodesData().back()->missionFileName, [region, onResult](const auto& mission) {
    if (!mission) return TellPlayer("label_error", "coop_dungeon_err_cant_find_node");
    Director().PushScreenWithKey("MissionLaunchCoopAsync", [=](MissionLaunchCoopAsyncScreenController& screen) {
      screen.Init(region, mission, onResult);
    });
  });
}

void MissionLaunchCoopAsyncScreenController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("allies", allies_);
  MissionLaunchBaseScreenController::Bind(bind);
  bind("selectAllyLabel", selectAllyLabel_, Optional);
  bind("allyTeamContainer", allyTeamContainer_, Optional);
  bind("allyDetailsPanel", allyDetailsPanel_, Optional);
  bind("allyLeaderPanel", allyLeaderPanel_, Optional);
  bind("allyHeroContainers", allyHeroContainers_, Required, 5);
  bind("saveTeamButton", saveTeamButton_, Optional);
}

void MissionLaunchCoopAsyncScreenController::OnCreated() {
  MissionLaunchBaseScreenController::OnCreated();
  confirmButton->onClick.Add([this] { ConfirmClick(); });
  if (saveTeamButton_) saveTeamButton_->onClick.Add([this] { SaveCoopTeam(); });
  allies_->onChanged = [this] { ShowAlly(); };
  SafeSetActive(allies_, false);
  ShowAlly();
}

void MissionLaunchCoopAsyncScreenController::Init(std::shared_ptr<CoopRegion> region,
                                                  std::shared_ptr<const MissionXML> mission,
                                                  CoopLaunchScreenResultDelegate onResult) {
  coopRegion_ = std::move(region);
  onResult_ = std::move(onResult);
  MissionLaunchSetup setup;
  setup.type = MissionType::Coop2VBoss;
  setup.context = BusyContext::RiftExploreMission;
  setup.mission = std::move(mission);
  setup.title = Localized("label_coop_async_title");
  setup.missionHelpKey = coopRegion_->NodesData().back()->missionFileName;
  setup.nodeLevel = coopRegion_->NodesData().back()->nodeLevel;
  setup.currencyCost = coopRegion_->CurrencyCostForNodeKey({});
  setup.initialIDs = LastUsedTeamManager::GetLastUsedTeam(coopRegion_->regionKey, true);
  std::erase_if(setup.initialIDs, [](const QxGukey& id) { return !LocalPlayer().checkHeroIDExists(id); });
  Initialize(std::move(setup));
  NullSafeSetTextFromLoc(confirmButtonText, "missionLaunch_autoBattlebtn");
  if (!setup_.mission->Stages.empty()) LoadEnemyData();
  SafeSetActive(enemyContainer, true);
  SafeSetActive(attackOrderPanel, stageEnemies_.getLastStageEnemies().size() > 1);
  allies_->LoadAllies();
}

// --- player's team ---

Rules<CharacterFilter> MissionLaunchCoopAsyncScreenController::CharacterFilters() const {
  auto filters = MissionLaunchBaseScreenController::CharacterFilters();
  filters.push_back(CoopHeroFilter());
  return filters;
}

void MissionLaunchCoopAsyncScreenController::OnTeamChanged() {
  MissionLaunchBaseScreenController::OnTeamChanged();
  characterChooser->SetLockDuplicates(teamSlots->Heroes());
  if (saveTeamButton_) saveTeamButton_->SetInteractable(!teamSlots->Heroes().empty());
  RefreshConfirmButton();
}

void MissionLaunchCoopAsyncScreenController::OnTabSelected(const TabButton& tab) {
  MissionLaunchBaseScreenController::OnTabSelected(tab);
  SafeSetActive(allies_, tab.tabData == ALLY_HEROES);
}

void MissionLaunchCoopAsyncScreenController::SaveCoopTeam() {
  QxCoop_SetCoopTeamRequest request;
  request.heroIDs = teamSlots->IDs(TeamType::Player);
  CommsManager::Instance().SendServerMessage(std::move(request));
  if (saveTeamButton_) saveTeamButton_->SetInteractable(false);  // until the team changes
}

// --- ally's team ---

void MissionLaunchCoopAsyncScreenController::ShowAlly() {
  const QxCoop_Ally* ally = allies_->selectedAlly();
  SafeSetActive(selectAllyLabel_, !ally);
  SafeSetActive(allyTeamContainer_, ally != nullptr);
  for (std::size_t i = 0; i < allyHeroContainers_.size(); ++i) {
    const bool isThere = ally && i < ally->team.heroes.size();
    const Hero hero = isThere ? GlobalDataCache::CharacterOf(ally->team.heroes[i]) : nullptr;
    allyHeroContainers_[i]->setCharacter(hero);
    if (i == 0 && allyLeaderPanel_) SafeSetActive(allyLeaderPanel_, allyLeaderPanel_->setCharacter(hero, {}, false));
  }
  if (ally && allyDetailsPanel_) allyDetailsPanel_->setPlayer(ally->team.ownerGukey.ToString(), true, true);
  RefreshConfirmButton();
}

void MissionLaunchCoopAsyncScreenController::RefreshConfirmButton() {
  confirmButton->SetInteractable(allies_->selectedAlly() && !teamSlots->Heroes().empty());
}

// --- launching ---

void MissionLaunchCoopAsyncScreenController::ConfirmClick() {
  if (!coopRegion_ || !allies_->selectedAlly()) return;
  LastUsedTeamManager::SetLastUsedTeam(coopRegion_->regionKey, teamSlots->IDs(TeamType::Player), true);
  CheckRequirements([this](const QxGukey& airshipID) { CheckRaidRequirements(airshipID); }, {});
}

void MissionLaunchCoopAsyncScreenController::CheckRequirements(OnRequirementsMet then,
                                                               std::function<void()> onFailure) {
  if (teamSlots->Heroes().empty())
    return OnlyInform("missionlaunch_title_no_characters", "missionlaunch_text_no_characters", std::move(onFailure));
  const QxGukey airshipID = LocalPlayer().firstAvailableAirshipID(setup_.context);
  if (airshipID.IsEmpty()) return CorvaneDialogPresenter::ShowOutOfAirships(std::move(onFailure));
  CheckCurrencyAndGo(energy, setup_.currencyCost,
                     Bound(this, [then = std::move(then), airshipID] { then(airshipID); }));
}

void MissionLaunchCoopAsyncScreenController::CheckRaidRequirements(const QxGukey& airshipID) {
  const QxCoop_Ally* ally = allies_->selectedAlly();
  if (!ally) return;
  const auto onAmount = Bound(this, [this, airshipID](bool confirmed, std::int32_t amount) {
    if (confirmed) StartRaid(airshipID, amount);
  });
  Director().PushDialogWithKey("RaidAmount",
                               [=, cost = setup_.currencyCost, most = CoopAllies::UsesLeft(*ally)](
                                   RaidAmountDialogController& dialog) { dialog.Init(cost, energy, onAmount, most); });
}

void MissionLaunchCoopAsyncScreenController::StartRaid(const QxGukey& airshipID, std::int32_t amount) {
  const QxCoop_Ally* ally = allies_->selectedAlly();
  if (!ally) return;
  const MissionLaunchScreenResult launch = MakeResult(airshipID);
  CoopLaunchScreenResult result;
  result.selectedHeroIDs = launch.selectedHeroIDs;
  result.selectedAirshipID = launch.selectedAirshipID;
  result.attackOrders = launch.stageAttackOrders;
  result.allyTeams = {ally->team};
  result.ally = *ally;
  result.raidCount = amount;
  const auto tell = onResult_;
  Director().Close(*this);
  tell(true, result);
}

}  // namespace corvane
