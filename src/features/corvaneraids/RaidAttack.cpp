/*
 * Carries out one attack as a coroutine. AttackBoss moves its arguments into an Attack and starts
 * Run, which lets Fight simulate the battle on the client and then sends the resulting request to
 * the server. An accepted attack leads to the result dialog, anything else to onFailed. A hold on
 * kill messages is taken before the battle and handed on to the dialog, so that the news of a
 * defeated boss doesn't get ahead of the result.
 */
#include "features/corvaneraids/RaidAttack.h"

#include "account/ClientAccountData.h"
#include "battle/flow/MissionInstanceCorvaneRaid.h"
#include "battle/flow/MissionManager.h"
#include "features/corvaneraids/CorvaneRaidBattleCompleteDialog.h"
#include "features/corvaneraids/CorvaneRaidManager.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

// Owns everything by value, because the caller's variables may be gone when the routine resumes.
// Run keeps it in its own frame while it awaits Fight, so the reference passed there stays valid.
struct Attack {
  CorvaneRaidInfo info;
  std::vector<QxGukey> chars;
  std::function<void()> onCounted, onFailed;
};

void Tell(const char* message) { TellPlayer("worldmap_error", message); }

engine::RoutineOf<QxCorvaneRaid_RaidRequest> Fight(const Attack& attack) {
  const Row floor = GameData::Current().corvaneRaidData.At(attack.info.boss.raidId);
  MissionParams params;
  params.characterIDs = attack.chars;
  params.missionFilename = GetMissionXMLName(attack.info.boss);
  params.missionXMLString = attack.info.smxml;
  params.nodeLevel = floor.GetOr("nodeLevel", 143);
  engine::Answer<QxMission_MissionResultInfo> result;
  SimulationOptions options;
  // The callback has its own copy of the answer, which must share its state with the one awaited
  // below.
  options.resultCallback = [result](const QxMission_MissionResultInfo& info) mutable { result.Set(info); };
  options.forceReplaySave = true;
  // Kept until the end of the routine, since the damage is read from the battle after its result
  // has arrived.
  const MissionManager::Battle battle =
      Services::Get<MissionManager>().SimulateCorvaneRaid(params, attack.info.boss, floor, std::move(options));

  QxCorvaneRaid_RaidRequest request;
  request.missionResult = co_await result.Arrived();
  // Must follow the await, because the damage is final only then. The cast throws if the battle is
  // of another type.
  request.damageDone = TruncateToInt64(dynamic_cast<const MissionInstanceCorvaneRaid&>(*battle).GetDamageDone());
  request.boss = attack.info.boss;
  request.bounty = attack.info.bounty;
  request.metConstraints = attack.info.metConstraints;
  // The IDs come from the first damage summary and not from the chosen characters, and only team 0
  // is included. Without a summary the list stays empty.
  if (!request.missionResult.damageSummaries.empty())
    for (const QxMission_HeroDamage& hero : request.missionResult.damageSummaries.front().heroDamages)
      if (hero.teamID == 0) request.characterIDs.push_back(hero.heroID);
  co_return request;
}

void ShowResult(const CorvaneRaidInfo& info, const QxCorvaneRaid_RaidResponse& response,
                const QxMission_MissionResultInfo& mri, const std::shared_ptr<void>& heldKills) {
  ScreenDirector::Director().PushDialogWithKey(
      "CorvaneRaidBountyResults", [=](CorvaneRaidBattleCompleteDialog& dialog) {
        // The dialog now shares the hold, which therefore outlasts Run, whose own reference ends
        // with the routine.
        dialog.heldKills = heldKills;
        dialog.Show(response.task.rewards,
                    mri.damageSummaries.empty() ? QxMission_MissionDamageSummary() : mri.damageSummaries.back(), info,
                    response.updatedBoss, mri.ticket);
        dialog.Breakdown(response.missionResult);
      });
}

engine::Routine Run(Attack attack) {
  // If this attack defeats the boss, the server may report that before its answer.
  const std::shared_ptr<void> heldKills = LocalPlayer().Get<CorvaneRaidManager>().HoldKills();
  ShieldHold waiting = ScreenDirector::Director().RequestWaitingShield();
  const QxCorvaneRaid_RaidRequest request = co_await Fight(attack);
  const auto reply = co_await CommsManager::Instance().Request(request);
  // Removes the shield before a dialog or message appears. Until here it covers both the battle
  // and the request.
  waiting = {};
  if (reply && reply->success) {
    attack.onCounted();
    ShowResult(attack.info, *reply.response, request.missionResult, heldKills);
    Logger::Log("boss hp = " + std::to_string(reply->updatedBoss.hp));
    co_return;
  }
  // A reply without success is reported as a boss that is already dead. Without any reply, the
  // player is informed only if the session still takes requests. In each of these cases onFailed
  // runs, which lets the launch screen attack again.
  if (reply) {
    Tell("corvane_raid_failed_boss_dead");
  } else if (Session::Current().TakesRequests()) {  // the attack may have counted, so request the state
    Tell("corvane_raid_attack_unanswered");
    LocalPlayer().Get<CorvaneRaidManager>().RequestState();
  }
  attack.onFailed();
}

}  // namespace

void AttackBoss(CorvaneRaidInfo info, std::vector<QxGukey> chars, std::function<void()> onCounted,
                std::function<void()> onFailed) {
  engine::Run(Run({std::move(info), std::move(chars), std::move(onCounted), std::move(onFailed)}),
              &LocalPlayer().Get<CorvaneRaidManager>());
}

}  // namespace corvane
