// The end of a battle: victory or defeat, rewards, and the next screen.
#include "account/ClientAccountData.h"
#include "battle/flow/BattleHost.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battle/flow/events.h"
#include "battle/show/AnimationSequenceGroup.h"
#include "battle/units/BattleEntity.h"
#include "battleview/hud/BattleHUDs.h"
#include "battleview/hud/MissionAbilityHUD.h"
#include "battleview/results/GameOverWindow.h"
#include "battleview/stage/MissionInstanceVisualizer.h"
#include "battleview/steps/ActionCameraManager.h"
#include "engine/Driver.h"
#include "engine/Templates.h"
#include "features/store/StoreManager.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "protocol/account.h"
#include "protocol/store.h"
#include "ui/RunningTutorials.h"
#include "ui/SoundManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/FloatyTextManager.h"

namespace corvane {
namespace {

bool IsOneOf(MissionType type, std::initializer_list<MissionType> types) {
  return std::ranges::find(types, type) != types.end();
}

/// Waits for a connection, but at most 20 seconds in all, because a battle must go on without one.
class Patience {
 public:
  /// True if nothing is left to wait for.
  bool operator()() const {
    return CommsManager::Instance().IsConnected() || Left() <= 0 ||
           Services::Get<MissionManager>().NeedsReconnectToSendMissionResults;  // nobody reconnects during the battle
  }
  RequestOptions Options() const { return {.timeout = std::min(RequestOptions().timeout, Left())}; }

 private:
  double Left() const { return end_ - engine::Driver::Current().UnscaledTime(); }
  double end_ = engine::Driver::Current().UnscaledTime() + 20;
};

/// Returns false if the server cannot be asked in time.
engine::RoutineOf<bool> UpdateBalances(const Patience& patience) {
  CommsManager& comms = CommsManager::Instance();
  for (;;) {
    co_await engine::Until(patience);
    if (!comms.IsConnected()) co_return false;
    const auto reply = co_await comms.Request(QxAccount_CurrencyLoginDataRequest(), patience.Options());
    if (reply.result == ResponseResult::CANCELLED) continue;  // the connection had been lost unnoticed
    if (!reply || !reply->success) co_return false;
    QxAccount_CurrencyUpdateMessage balances;
    balances.accountCurrencyData = reply->loginData.accountCurrencyData;
    comms.ReceiveForwardedServerMessage(balances);
    co_return true;
  }
}

}  // namespace

bool MissionInstanceVisualizer::IsCompetition() const {
  using enum MissionType;
  return IsOneOf(mission_->missionInfo->missionType,
                 {Arena, GuildWarPvE, GuildWarPvP, GuildWar2PvE, GuildWar2PvP, Tournament});
}

void MissionInstanceVisualizer::Celebrate() {
  const auto group = std::make_shared<AnimationSequenceGroup>();
  for (const auto& spawner : SpawnersOf(TeamType::Player))
    if (spawner && spawner->character && !spawner->character->Dead)
      playAnimationForCharacter(*spawner->character, "celebrate", *group);
  if (mission_->missionResult == QxMission_MissionResult::Victory)
    for (const BattleEntity* follower : mission_->getEntitiesFromTeam(TeamType::Opponent, false, true)) {
      EffectSequence_KillCharacter fall;  // falls together with the boss
      fall.uniqueID = follower->uniqueID;
      group->getOrCreateSequenceForCharacter(fall.uniqueID).At(0).effects.push_back(std::move(fall));
    }
  group->completeSequences.emplace_back().At(0.5f);
  group->desiredPlaybackSpeed = 1;
  group->scriptCompleteDelegate = Bound(this, [this] { ShowEnd(); });
  controller_->playAnimationGroup(group, false);
}

void MissionInstanceVisualizer::ShowEnd() {
  if (floatyTexts_) floatyTexts_->clear();
  const bool won = mission_->missionResult == QxMission_MissionResult::Victory;
  if (const auto sounds = SoundManager::instance) {
    sounds->changeMusicTrack("");
    sounds->PlaySFX("sfx", won ? "battle_won" : "battle_lost");
  }
  ToggleAbilities(false);
  HideHUD(true);
  if (bossHUD_) bossHUD_->Reset();
  AllowDrag(false);
  victoryCameraSince_ = engine::Driver::Current().Time() + lastFall;
  Run([](MissionInstanceVisualizer& screen) -> engine::Routine {
    co_await engine::Seconds(lastFall);
    if (ActionCameraManager* cameras = screen.Cameras()) cameras->activateCamera("victory");
  }(*this));
}

void MissionInstanceVisualizer::ShowDefeat(bool quit) {
  SafeSetActive(missionAbilityHUD_, false);
  const MissionType type = mission_->missionInfo->missionType;
  const bool showsWindow = type == MissionType::PathOfTheAncients
                               ? GameData::Current().gameDefs.GetOr("conquest_gameover_screen_defeat_enabled", false)
                               : !IsCompetition() && type != MissionType::TestBattle;
  if (!showsWindow || !engine::Templates::Has("Defeat")) return mission_->sendMissionResults(true);
  const bool allowContinue = !quit && mission_->missionInfo->allowContinue;
  Director().PushDialogWithKey("Defeat", Bound(this, [this, allowContinue](DefeatDialog& dialog) {
                                 dialog.isPaid = [this] { return HasPaid(); };
                                 dialog.Show(mission_->missionInfo, allowContinue,
                                             Bound(this, [this](bool continueRequested) {
                                               if (continueRequested) return static_cast<void>(Run(BuyContinue()));
                                               EventManager::Fire(BattleFinalized());
                                               mission_->sendMissionResults(false);
                                             }));
                               }));
}

/// True if the server has taken the price, although its answer was lost.
bool MissionInstanceVisualizer::HasPaid() const {
  const QxCurrency_Pair* price = GameOverWindow::Price();
  return price && LocalPlayer().currency.getCurrency(price->currencyKey) < unsurePayment_;
}

/// Continues the battle for its price. A lost connection may delay this, but not for long.
engine::Routine MissionInstanceVisualizer::BuyContinue() {
  const Patience patience;
  const ShieldHold waiting = Director().RequestWaitingShield();
  BattleHost::Current().Reconnect();
  Reply<QxStore_PurchaseOfferResponse> reply;
  // If the connection was lost during the payment, the balance shows whether the player has paid. If not, try again.
  while (co_await UpdateBalances(patience) && !HasPaid() && reply.result == ResponseResult::CANCELLED) {
    const QxCurrency_Pair* price = GameOverWindow::Price();
    if (!price) break;
    unsurePayment_ = LocalPlayer().currency.getCurrency(price->currencyKey);
    QxStore_PurchaseOfferRequest request;
    request.transactionType = QxItem_TransactionType::MissionContinue;
    request.offerID = "mission_continue";
    request.telemetryContext = QxTelemetry_TelemetryPurchaseContext::CUSTOM;
    reply = co_await CommsManager::Instance().Request(std::move(request), patience.Options());
    if (!reply) continue;
    LocalPlayer().Get<StoreManager>().HandleStoreOffersUpdatedMessage(reply->updatedOffersMessage);
    break;
  }
  const bool isDone = (reply && reply->success) || HasPaid();
  if (reply || isDone) unsurePayment_ = 0;
  if (isDone) co_return mission_->continueMission();
  Logger::Error("** request continue purchase error");
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "label_error",
       .message = reply ? reply->failReasonStr : "errormessage_serverfailedrespond",
       .onConfirmed = Bound(this, [this] { ShowDefeat(false); })});
}

engine::Routine MissionInstanceVisualizer::ShowResults(QxMission_MissionResultsResponse results) {
  engine::Driver::Current().SetTimeScale(1);
  AllowDrag(false);
  if (mission_->missionResult == QxMission_MissionResult::Victory) {
    constexpr double longest = 8;  // time limit for the celebration
    const double began = engine::Driver::Current().Time();
    const auto isCelebrated = [this, began] {
      return victoryCameraSince_ > 0 || engine::Driver::Current().Time() > began + longest;
    };
    co_await engine::Until(isCelebrated);
  }
  const double delay = GameData::Current().gameDefs.GetOr("victory_cam_delay", 0.0);
  while (engine::Driver::Current().Time() - victoryCameraSince_ < delay) co_await engine::Seconds(0.5);
  RemoveBillboards();
  const MissionType type = mission_->missionInfo->missionType;
  using enum MissionType;
  const QxReward_RewardDefinition& rewards = results.rewards;
  const bool hasRewards = !rewards.currencyAwarded.empty() || !rewards.equipmentRewards.empty() ||
                          !rewards.jewelRewards.empty() || !rewards.heroRewards.empty() || rewards.heroXPReward > 0;
  bool shows = results.result == QxMission_MissionResult::Victory || hasRewards || type == Tournament;
  shows &= mission_->showVictoryScreenOnMissionSuccess;
  const bool isGuildWar = IsOneOf(type, {GuildWarPvE, GuildWarPvP, GuildWar2PvE, GuildWar2PvP});
  const char* const key = type == Tournament                                        ? "TournamentRewardDialog"
                          : isGuildWar || IsOneOf(type, {Arena, PathOfTheAncients}) ? "RewardDialogNoXP"
                                                                                    : "RewardDialog";
  if (!(shows || isGuildWar) || !engine::Templates::Has(key)) {
    LeaveAfterResults();
    co_return;
  }
  const bool showEnemyInfo = IsOneOf(type, {Tournament, Arena, GuildWarPvP, GuildWar2PvP});
  Director().PushDialogWithKey(key, Bound(this, [this, results, showEnemyInfo](BattleResultDialog& dialog) {
                                 dialog.Show(mission_->missionInfo, results, mission_, showEnemyInfo,
                                             Bound(this, [this] { LeaveAfterResults(); }));
                               }));
}

void MissionInstanceVisualizer::LeaveAfterResults() {
  const auto* tutorials = Services::Find<RunningTutorials>();
  // Tutorials do not continue after a defeat.
  const bool won = mission_->missionResult == QxMission_MissionResult::Victory;
  if (!won || !tutorials || !tutorials->ControlsMissionExit()) DoRemoveScreenActions();
}

void MissionInstanceVisualizer::DoRemoveScreenActions() {
  auto* tutorials = IsTutorial() ? Services::Find<RunningTutorials>() : nullptr;
  const std::string next = tutorials ? tutorials->GetTutorialMissionKey() : "";
  if (next.empty()) return DoPopScreen();
  if (!std::exchange(isLeaving_, true)) tutorials->LaunchTutorialMission(next);
}

}  // namespace corvane
