/*
 * Fights the battles of a raid on the client while its state is PreComputing, then sends the
 * results to the server. Start launches FightAhead, which simulates the first battles one after
 * another, draws results for the rest and sends the list; an exception in these steps stops the
 * raid and leads to a message. The steps share precompute_->results, where the entry at index i
 * belongs to segment i.
 */
#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "features/raids/BattlesAhead.h"
#include "features/raids/QxTask.h"
#include "features/raids/RaidStartDialogController.h"
#include "features/worldmap/regions/NodeData.h"
#include "foundation/Logger.h"
#include "foundation/Random.h"
#include "ui/screens/CorvaneDialogPresenter.h"

namespace corvane {

using enum QxWorldMap_RaidState;
using enum QxMission_MissionResult;

/// The first battles are simulated. The results of the others are drawn with the same odds.
struct QxRaidTask::Precompute {
  engine::RoutineHandle routine;
  // Optional so that ShutDownBattles can destroy the battles while the results stay readable.
  std::optional<BattlesAhead> battles{std::in_place};
  std::vector<QxMission_MissionResultInfo> results;
};

// The base is initialized before record_, so it reads participantIDs before the record is moved
// from.
QxRaidTask::QxRaidTask(QxWorldMap_RaidTask record) : QxTask(record.participantIDs), record_(std::move(record)) {}

QxRaidTask::~QxRaidTask() { ShutDownBattles(); }

void QxRaidTask::Start() {
  if (raidState() != PreComputing || precompute_) return;
  // Has to exist before the routine uses it, and its presence makes a second Start do nothing.
  precompute_ = std::make_unique<Precompute>();
  precompute_->routine = engine::Run(FightAhead(), this);
}

float QxRaidTask::GetPrecomputeProgress() const {
  if (raidState() != PreComputing) return 1;
  const std::size_t fought = precompute_ ? precompute_->results.size() : 0;
  return static_cast<float>(fought) / static_cast<float>(std::max(record_.maxSegments, MAXIMUM_BATTLES_TO_SIM));
}

/// Waits for the dialog that starts a raid, because it closes all others at its end.
static engine::Routine TellThatRaidStopped() {
  const auto hasStarted = [] { return !RaidStartDialogController::IsAnyActive(); };
  co_await engine::Until(hasStarted);
  BasicDialogPresenter::PresentDefaultBasicCloseDialog(
      {.title = "worldmap_raid_stopped", .message = "worldmap_raid_precompute_error"});
}

engine::Routine QxRaidTask::FightAhead() {
  try {
    co_await FightBattles();
    EstimateOthers();
    co_await SendRaidResults();
  } catch (const std::exception& error) {
    Logger::Exception(error, "raid stuck in precompute battles", Logger::LocalAndRemote);
    StopRaid(TapShieldType::None);
    // C++ does not allow co_await in a catch handler, so the wait for the dialog runs as a routine
    // of its own.
    engine::Run(TellThatRaidStopped(), &LocalPlayer());
  }
}

engine::Routine QxRaidTask::FightBattles() {
  MissionParams params;
  params.regionID = regionID();
  params.nodeKey = GetNodeKey();
  params.missionFilename = NodeTypeData::Of(GetNodeKey()).MissionFileName;
  params.characterIDs = ParticipantsWhoAreStillThere();

  auto mission = BattlesAhead::MissionText(params.missionFilename);
  params.missionXMLString = co_await mission;

  const std::size_t count = std::min<std::size_t>(GetSegments().size(), MAXIMUM_BATTLES_TO_SIM);
  for (std::size_t i = 0; i < count; ++i) {
    params.ticketID = GetSegments()[i].ticket;
    co_await Fight(i, MissionManager::CreateMissionInfo(params));
  }
}

engine::Routine QxRaidTask::Fight(std::size_t segment, std::shared_ptr<MissionInfo> info) {
  SimulationOptions options;
  for (const QxWorldMap_RaidAttackOrder& order : record_.attackOrders)
    options.lastStageAttackOrder.push_back(order.attackOrder);
  options.forceReplaySave = segment == 0;
  auto battle = precompute_->battles->Fight(std::move(info), std::move(options));
  precompute_->results.push_back(co_await battle);
}

void QxRaidTask::EstimateOthers() {
  auto& results = precompute_->results;
  const auto fought = static_cast<std::int64_t>(results.size());
  // Without a fought battle there are no odds, and the divisions below would be by zero.
  if (fought == 0) return;
  std::int64_t duration = 0;
  for (const auto& info : results) duration += info.durationInSimulatedMilliSeconds;
  const float wins = static_cast<float>(std::ranges::count(results, Victory, &QxMission_MissionResultInfo::result)) /
                     static_cast<float>(fought);
  const float timeouts =
      static_cast<float>(std::ranges::count(results, Timeout, &QxMission_MissionResultInfo::result)) /
      static_cast<float>(fought);
  while (results.size() < GetSegments().size()) {
    const float roll = static_cast<float>(Random::Between(0, 1'000'000)) / 1'000'000;
    QxMission_MissionResultInfo& info = results.emplace_back();
    // With 10 battles fought, 6 won and 1 timed out, the limits are 0.6 and 0.7: a roll of 0.5
    // gives Victory, 0.65 Timeout and 0.9 Defeat. Results of other kinds, such as Error, add to
    // the share of Defeat.
    info.result = roll <= wins ? Victory : roll <= wins + timeouts ? Timeout : Defeat;
    info.durationInSimulatedMilliSeconds = duration / fought;
  }
}

engine::Routine QxRaidTask::SendRaidResults() {
  // The raid can have left this state while the battles were being fought.
  if (raidState() != PreComputing) co_return;
  QxWorldMap_RaidCompletePrecomputeRequest request;
  request.regionID = regionID();
  request.results = precompute_->results;
  const RequestOptions options{.shield = TapShieldType::None};
  const auto reply = co_await AskAcrossReconnects(std::move(request), options);
  // A missing reply only shows a dialog, whereas a refusal throws and makes FightAhead stop the
  // raid.
  if (!reply) co_return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond");
  if (!reply->success) throw std::runtime_error("The server refused the battles: " + reply->failReasonStr);
  UpdateTask(reply->raidTask);
}

void QxRaidTask::ShutDownBattles() {
  if (!precompute_) return;
  // The routine goes first because it may be waiting for a battle that the next line destroys.
  precompute_->routine.Stop();
  precompute_->battles.reset();
}

}  // namespace corvane
