/*
 * Gives the first enemy of the first stage the floor's stats and the boss's remaining health, then
 * measures its health again when a stage ends, so that the difference is the damage done.
 */
#include "battle/flow/MissionInstanceCorvaneRaid.h"

#include "account/Team.h"
#include "battle/flow/MissionInfo.h"
#include "battle/units/Character.h"
#include "protocol/corvaneraids.h"

namespace corvane {

MissionInstanceCorvaneRaid::MissionInstanceCorvaneRaid(std::shared_ptr<MissionInfo> info,
                                                       const QxCorvaneRaid_RaidBoss& bossInfo,
                                                       MissionResultCallback onResult, const Row& floor)
    : MissionInstance(std::move(info), true, std::move(onResult)) {
  // Without a boss both health values stay 0, so the damage is 0 too.
  if (missionInfo->stages.empty() || missionInfo->stages[0].opposingTeam->getAllEntities().empty()) return;
  auto& boss = static_cast<Character&>(*missionInfo->stages[0].opposingTeam->getAllEntities()[0]);
  boss.applyNPCStatMods_FromCSVData(floor);
  boss.SetCurrentHP(static_cast<float>(bossInfo.hp));
  boss.maxHPOnMissionBegin = false;
  boss_ = &boss;
  bossHPPreBattle_ = bossHPPostBattle_ = boss.HP();
}

void MissionInstanceCorvaneRaid::endStage(bool completed, bool quit) {
  // Must precede the base call, so that anything it triggers already sees the final damage.
  if (boss_) bossHPPostBattle_ = boss_->HP();
  MissionInstance::endStage(completed, quit);
}

}  // namespace corvane
