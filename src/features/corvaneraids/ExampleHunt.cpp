/*
 * Builds fixed sample values to fill the raid screens without a real attack. ExampleHunt is the
 * base: the rewards and the kill message take their boss or raid ID from it, so they agree on one
 * raid. Game data must be loaded first, as the raid, character and mission are looked up there.
 */
#include "features/corvaneraids/ExampleHunt.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "battle/flow/MissionXML.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameData.h"
#include "gamedata/RaidLookups.h"

namespace corvane {

CorvaneRaidInfo ExampleHunt() {
  CorvaneRaidInfo hunt;
  // Uses the first raid of the table, so the table must not be empty.
  hunt.boss.raidId = (*GameData::Current().corvaneRaidData.begin()).Key();
  hunt.boss.maxHp = 200'000;
  hunt.boss.hp = 123'456;
  hunt.bossC = GetCharacterForBoss(hunt.boss);
  hunt.mxml = Definitions::Load<MissionXML>(GetMissionXMLName(hunt.boss));
  hunt.bounty.quality = QxCorvaneRaid_BountyQuality::Epic;
  for (const char* demand :
       {R"({"EVO_STAR": 5, "ELEMENT": "fire"})", R"({"ELEMENT": "water"})", R"({"ROLE": "support"})",
        R"({"FACTION": "imperium"})", R"({"EVO_STAR": 6, "ELEMENT": "nature"})"})
    hunt.bounty.constraints.emplace_back().jsonData = demand;
  return hunt;
}

QxReward_RewardDefinition ExampleBounties() {
  QxReward_RewardDefinition rewards;
  rewards.currencyAwarded = GetLeaderboardRewardsForRank(GameData::Current(), 1, ExampleHunt().boss.raidId);
  return rewards;
}

QxCorvaneRaid_MissionResult ExampleScore() {
  QxCorvaneRaid_MissionResult score;
  // The numbers add up: 140 percent of 482 adds 192.8, 110 percent of the resulting 674.8 adds
  // about 67.5, and the sum of 742.3 is shown as 742.
  score.battleDamage = 48'210;
  score.leaderboardSubtotal = 482;
  score.leaderboardBonusMult = 140;
  score.amtFromBonusMult = 192.8f;
  score.leaderboardBonusVIPMult = 110;
  score.amtFromVIPMult = 67.5f;
  score.leaderboardTotal = 742;
  return score;
}

QxCorvaneRaid_OnBossKillMessage ExampleKill() {
  QxCorvaneRaid_OnBossKillMessage kill;
  kill.boss = ExampleHunt().boss;
  kill.raidID = kill.boss.raidId;
  kill.rewards = ExampleBounties();
  kill.raidScore = 2'480;
  kill.leaderboardRank = 2;
  kill.completeTime = 7'320;
  kill.bestCompleteTime = 5'100;
  // Without a guild the field keeps its default.
  if (const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData())
    kill.bestCompleteCorvane = guild->guildID.ToString();
  return kill;
}

}  // namespace corvane
