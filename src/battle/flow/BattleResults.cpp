// Handling of a battle's result, which goes to the server or to the code that simulated the battle.
#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "account/events.h"
#include "battle/flow/BattleDetailTracker.h"
#include "battle/flow/BattleHost.h"
#include "battle/flow/BattleTrace.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/flow/MissionManager.h"
#include "battle/flow/events.h"
#include "battle/units/BattleEntity.h"
#include "engine/Routine.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "net/CommsManager.h"
#include "protocol/guildwar.h"
#include "protocol/guildwar2.h"
#include "protocol/quest.h"

namespace corvane {

namespace {

std::vector<std::string> Telemetry(const Team& team) {
  std::vector<std::string> texts;
  for (const auto& unit : team.getAllEntities()) texts.push_back(unit->GetTelemetryContextString());
  return texts;
}

float HealthLeft(const BattleEntity& unit) {
  const float most = unit.getStatValue(StatType::HP);
  return most > 0 ? unit.HP() / most : 0;
}

}  // namespace

void MissionInstance::finalizeBattleComplete() {
  if (simulateCombat_) return sendSimulationResults();
  EventManager::Fire(BattleFinalized());
  const auto* manager = Services::Find<MissionManager>();
  if (visualizerAttached && manager && manager->NeedsReconnectToSendMissionResults && !Session::Current().LoggedIn())
    return DisplayCantSendResultsDialog();
  sendMissionResults(true);
}

void MissionInstance::sendSimulationResults() {
  state_ = State::Completed;
  QxMission_MissionResultInfo result;
  result.ticket = missionInfo->ticketID();
  result.result = missionResult;
  result.durationInSimulatedMilliSeconds = TruncateToInt64(duration_ * 1000);
  result.lastStage = currentStage_;
  result.damageSummaries = tracker_->damageSummaries();
  EventManager::Fire(ShutdownMissionEvent(missionInfo));
  if (onResult_) onResult_(result);
}

void MissionInstance::sendMissionResults(bool blockForResponse) {
  if (state_ == State::PendingResults || state_ == State::Completed) return;
  state_ = State::PendingResults;
  if (BattleTrace::attacks) BattleTrace::Say({"sendMissionResults ", convertToString(missionResult)});

  const bool won = missionResult == QxMission_MissionResult::Victory;
  const auto ofFour = [won](std::int32_t defeated) { return won ? 4 : static_cast<float>(std::min(defeated, 4)); };
  const std::int32_t opponents = opponentTeam ? static_cast<std::int32_t>(opponentTeam->getAllEntities().size()) : 0;
  switch (missionInfo->missionType) {
    case MissionType::GuildWarPvE:
    case MissionType::GuildWarPvP: {
      QxGuildWar_BattleResultsRequest request;
      FillResults(request, ofFour(4 - opponents + FallenOpponents()));
      return Send(std::move(request), blockForResponse);
    }
    case MissionType::GuildWar2PvE:
    case MissionType::GuildWar2PvP: {
      QxGuildWar2_BattleResultsRequest request;
      FillResults(request, ofFour(4 - opponents + FallenOpponents()));
      if (!won && opponentTeam)
        for (std::size_t i = 0; i < std::min(enemyStartHealthFractions_.size(), std::size_t(opponents)); ++i) {
          const float lost = enemyStartHealthFractions_[i] - HealthLeft(*opponentTeam->getAllEntities()[i]);
          request.enemyCharacterDamage.push_back(std::max(lost, 0.0f));
        }
      for (const auto& unit : playerTeam->getAllEntities()) {
        request.playerCharacterHealthPerc.push_back(HealthLeft(*unit));
        request.playerCharacterIDs.push_back(unit->uniqueID);
      }
      return Send(std::move(request), blockForResponse);
    }
    case MissionType::Arena: {
      QxMission_ArenaBattleResultsRequest request;
      FillResults(request, ofFour(FallenOpponents()));
      request.arenaOppTelemetryStrings = OpponentTelemetry();
      return Send(std::move(request), blockForResponse);
    }
    case MissionType::Tournament: {
      QxMission_TournamentBattleResultsRequest request;
      FillResults(request, ofFour(FallenOpponents()));
      request.disableRewards = true;
      request.tournamentOppTelemetryStrings = OpponentTelemetry();
      return Send(std::move(request), blockForResponse);
    }
    case MissionType::PathOfTheAncients: {
      QxMission_PathOfTheAncientsBattleResultsRequest request;
      FillResults(request, won ? 1 : 0);
      if (won)
        for (const auto& unit : playerTeam->getAllEntities()) {
          auto& hero = request.heroResults.emplace_back();
          hero.heroID = unit->uniqueID;
          hero.healthFractionRemaining = HealthLeft(*unit);
        }
      return Send(std::move(request), blockForResponse);
    }
    default: {
      QxMission_MissionResultsRequest request;
      FillResults(request, won || missionInfo->missionType == MissionType::QuestMission ? 1 : GetProgress());
      return Send(std::move(request), blockForResponse);
    }
  }
}

void MissionInstance::FillResults(QxMission_MissionResultsRequest& request, float progress) const {
  request.ticket = missionInfo->ticketID();
  request.result = missionResult;
  request.test = debugWon_;
  request.progress = progress;
  request.disableRewards = !grantRewardsOnMissionSuccess;
  request.finalStage = currentStage_;
  request.duration = TruncateToInt32(duration_);
  request.isAutoplayEnabled = autoPlayState == AutoplayState::Active;
  request.isAttackOrderSet = !lastStageAttackOrder.empty();
  request.continueCount = continueCount_;
}

/// Keeps the battle alive until the response arrives, even if its screen is closed.
template <class Request>
void MissionInstance::Send(Request request, bool blockForResponse) {
  const auto self = shared_from_this();
  // Without a connection the player is asked to send the result again, which also ends the screen.
  const bool leavesAtOnce = visualizerAttached && !blockForResponse && CommsManager::Instance().IsConnected();
  const TapShieldType shield = blockForResponse && visualizerAttached ? TapShieldType::Show : TapShieldType::None;
  BattleHost::Current().LoadGuildConquest(
      shield, [self, request = std::move(request), shield, leavesAtOnce](const GuildConquest& before) mutable {
        const auto take = [self, before, leavesAtOnce](ResponseResult, QxMission_MissionResultsResponse* response) {
          // Players who have given up a battle are not asked about it on the map.
          if (response || !leavesAtOnce) self->OnResults(response, before);
        };
        CommsManager& comms = CommsManager::Instance();
        if (self->visualizerAttached && !comms.IsConnected()) return take(ResponseResult::CANCELLED, nullptr);
        comms.Request(std::move(request), {.shield = shield, .timeout = 15}, take);
      });
  if (leavesAtOnce) BattleHost::Current().LeaveBattleScreen();
}

void MissionInstance::OnResults(const QxMission_MissionResultsResponse* response, const GuildConquest& conquestBefore) {
  if (state_ != State::PendingResults) return;
  if (!response) return DisplayCantSendResultsDialog();
  if (!response->success && response->failReasonCode == QxMission_FailReasonCode::TicketProcessing) {
    Logger::Log("Mission Results Request got a ticket processing response", Logger::LocalAndRemote);
    if (++timesPutOff_ > 3) return DisplayCantSendResultsDialog();
    engine::Run([](std::shared_ptr<MissionInstance> self) -> engine::Routine {
      co_await engine::RealSeconds(3);
      if (self->state_ != State::PendingResults) co_return;
      self->state_ = State::PendingEnd;
      self->sendMissionResults(true);
    }(shared_from_this()));
    return;
  }

  BattleHost& host = BattleHost::Current();
  if (response->success) {
    conquestBefore.TellThresholds(response->rewards.currencyAwarded);
    if (visualizerAttached)
      EventManager::Fire(MissionCompleteEvent(*response, missionInfo));
    else
      host.ShowRewards(missionInfo, *response);
  } else if (response->failReasonCode == QxMission_FailReasonCode::MissionDefeatedByAnotherPlayer) {
    host.ShowMessage("guildwar_already_defeated_title", response->failReasonStr,
                     [info = missionInfo, answer = *response] { BattleHost::Current().ShowRewards(info, answer); });
  } else {
    Logger::Error("The server refused the result of a battle", Logger::LocalAndRemote,
                  {{"reason", response->failReasonStr}});
    const bool isRegionGone = response->failReasonCode == QxMission_FailReasonCode::BadRegionID;
    host.ShowMessage(isRegionGone ? "Region Expired" : "refusal_title",
                     isRegionGone ? "The region expired!  Exiting mission!" : response->failReasonStr,
                     [self = shared_from_this()] {
                       const auto* manager = Services::Find<MissionManager>();
                       if (manager && manager->currentVisibleInstance() == self)
                         BattleHost::Current().LeaveBattleScreen();
                     });
  }
  if (missionResult == QxMission_MissionResult::Victory)
    EventManager::Fire(QuestObjective(QxQuest_ObjectiveType::NodeDefeat, missionInfo->getNodeKey()));
}

void MissionInstance::DisplayCantSendResultsDialog() {
  BattleHost::Current().AskToSendAgain([self = shared_from_this()](bool reconnected) {
    if (self->state_ == State::Completed) return;
    self->state_ = State::PendingEnd;
    if (auto* manager = Services::Find<MissionManager>(); manager && reconnected) manager->DidReconnectManually();
    self->finalizeBattleComplete();
  });
}

void MissionInstance::EndFriendlyBattle(bool victory) {
  if (victory) missionResult = QxMission_MissionResult::Victory;
  QxMission_DuelResultsRequest request;
  request.result = missionResult;
  request.progress = victory ? 4 : FallenOpponents();
  request.oppoTelemetryStrings = OpponentTelemetry();
  request.playerTelemetryStrings = Telemetry(*playerTeam);
  request.duration = TruncateToInt32(duration_);
  CommsManager::Instance().SendServerMessage(std::move(request));
  stagehand->SetPlayerWon(victory);
  BattleHost::Current().ShowReplayComplete(missionInfo, victory);
}

std::int32_t MissionInstance::FallenOpponents() const {
  std::int32_t fallen = 0;
  if (opponentTeam)
    for (const auto& unit : opponentTeam->getAllEntities()) fallen += unit->Dead;
  return fallen;
}

std::vector<std::string> MissionInstance::OpponentTelemetry() const {
  const QxGukey& opponent = missionInfo->opponentGukey;
  std::vector<std::string> texts{opponent.IsEmpty() ? "n/a" : opponent.ToString()};
  if (opponentTeam)
    for (std::string& text : Telemetry(*opponentTeam)) texts.push_back(std::move(text));
  return texts;
}

}  // namespace corvane
