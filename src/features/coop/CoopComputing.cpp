#include "account/ClientAccountData.h"
#include "battleview/replays/ReplayManager.h"
#include "features/coop/QxCoopTask.h"
#include "features/raids/BattlesAhead.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "foundation/Logger.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "protocol/EnumNames.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"

namespace corvane {

using enum QxCoop_CoopState;
using Battle = QxCoop_BattleSummary;
using Run = QxCoop_RaidSummary;

/// The battles in progress. Kept apart from the record, which the server can update at any time.
struct QxCoopTask::Computing {
  engine::RoutineHandle routine;
  std::optional<BattlesAhead> battles{std::in_place};
  bool isReporting = false;
};

QxCoopTask::QxCoopTask(const QxCoop_CoopTask& record) : QxTask(record.participantIDs), record_(record) {}

QxCoopTask::~QxCoopTask() { ShutDownBattles(); }

void QxCoopTask::Start() {
  if (computing_ && computing_->routine.Running()) return;
  if (GetCoopState() != RaidPreComputing && (GetCoopState() != PreComputing || !IsLeader())) return;
  computing_ = std::make_unique<Computing>();
  computing_->routine = engine::Run(GetCoopState() == PreComputing ? FightBattle() : FightRaid(), this);
}

bool QxCoopTask::IsReporting() const { return computing_ && computing_->isReporting; }

void QxCoopTask::ShutDownBattles() {
  if (!computing_) return;
  computing_->routine.Stop();
  computing_->battles.reset();
}

engine::RoutineOf<QxMission_MissionResultInfo> QxCoopTask::Fight(std::string nodeKey, QxGukey ticket, bool isRecorded) {
  const auto region = Region();
  const auto node = region ? region->GetNodeDataForKey(nodeKey) : nullptr;
  if (!node) throw KeyError("Unknown floor " + nodeKey);
  MissionParams params;
  params.missionType = MissionType::Coop2VBoss;
  params.ticketID = ticket;
  params.regionID = record_.regionID;
  params.nodeKey = nodeKey;
  params.nodeLevel = node->nodeLevel;
  params.teams = record_.teams;
  params.missionFilename = node->missionFileName;
  params.characterIDs = ParticipantsWhoAreStillThere();
  auto mission = BattlesAhead::MissionText(node->missionFileName);
  params.missionXMLString = co_await mission;

  SimulationOptions options{.forceReplaySave = isRecorded, .limitsReplaySize = false};
  for (const QxWorldMap_RaidAttackOrder& order : record_.attackOrders)
    options.lastStageAttackOrder.push_back(order.attackOrder);
  auto battle = computing_->battles->Fight(std::move(params), std::move(options));
  co_return co_await battle;
}

// --- battles; the leader's client simulates them for both players ---

engine::Routine QxCoopTask::FightBattle() {
  const QxGukey ticket = QxGukey::NewRandom();
  auto battle = Fight(record_.nodeKey, ticket, true);
  const QxMission_MissionResultInfo info = co_await battle;
  engine::Answer<bool> uploaded;
  Services::Get<ReplayManager>().UploadReplay(ticket, [uploaded](bool success) mutable { uploaded.Set(success); });
  if (!co_await uploaded.Arrived()) co_return;  // the server ends the battle after a timeout
  QxCoop_ReportReplayCompletedRequest report;
  report.leaderID = record_.leaderID;
  report.replayID = ticket.ToString();
  report.result = info.result;
  report.duration = info.durationInSimulatedMilliSeconds;
  report.lastStage = info.lastStage;
  if (!info.damageSummaries.empty()) report.damageSummary = info.damageSummaries.back();
  CommsManager::Instance().SendServerMessage(std::move(report));
}

// --- raids ---

engine::RoutineOf<std::vector<Run>> QxCoopTask::FightRuns() {
  const auto region = Region();
  const auto first = record_.raidNodeStartIndex;
  std::vector<Run> runs;
  if (!region || first < 0 || first >= region->GetNodeCount()) co_return runs;
  DateTime time = ClientTime::CurrentTime();  // battles follow each other without a pause
  while (std::ssize(runs) < record_.raidCount) {
    Run run;
    for (std::int32_t floor = 0; floor < region->GetNodeCount(); ++floor) {
      Battle& summary = run.battles.emplace_back();
      const QxGukey ticket = QxGukey::NewRandom();
      summary.nodeKey = region->GetNodeDataAtIndex(floor)->nodeKey;
      summary.replayID = ticket.ToString();
      summary.beginDate = summary.endDate = time;
      summary.result = QxMission_MissionResult::Victory;
      summary.durationInSimulatedMilliSeconds = -1;
      summary.lastStage = 1;
      if (floor < first) continue;  // already won before
      auto battle = Fight(summary.nodeKey, ticket, false);
      const QxMission_MissionResultInfo info = co_await battle;
      summary.result = info.result;
      summary.durationInSimulatedMilliSeconds = info.durationInSimulatedMilliSeconds;
      summary.lastStage = info.lastStage;
      if (!info.damageSummaries.empty()) summary.damageSummary = info.damageSummaries.back();
      summary.endDate = time = time + TimeSpan::FromMilliseconds(info.durationInSimulatedMilliSeconds);
      run.lastFloorCompleted = floor;
      if (info.result != QxMission_MissionResult::Victory) break;
    }
    runs.push_back(std::move(run));
  }
  co_return runs;
}

engine::Routine QxCoopTask::FightRaid() {
  QxCoop_PreComputeRaidCompleteRequest request;
  request.regionID = record_.regionID;
  auto runs = FightRuns();
  try {
    request.results = co_await runs;
  } catch (const std::exception& error) {
    Logger::Exception(error, "Simulating the battles of a raid failed", Logger::LocalAndRemote);
  }
  if (request.results.empty()) {
    const auto self = shared_from_this();  // the region releases this task
    if (const auto region = Region()) region->CancelPrecomputeRaid();
    co_return;
  }
  computing_->isReporting = true;
  const auto reply = co_await CommsManager::Instance().Request(request, {.shield = TapShieldType::None});
  computing_->isReporting = false;
  if (reply && reply->success && !reply->coopTask.isNull) {
    UpdateTask(reply->coopTask);
    if (const auto region = Region()) region->BeginCoopRaid();
  } else if (reply.result == ResponseResult::FAILURE) {
    CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond");
  } else if (reply) {
    Logger::Error("QxCoopTask got a failed QxCoop_PreComputeRaidCompleteResponse", Logger::LocalAndRemote,
                  {{"failReasonStr", reply->failReasonStr}});
    TellPlayer("refusal_title", reply->failReasonStr);
  }
}

}  // namespace corvane
