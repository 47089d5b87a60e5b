#pragma once

#include "features/corvaneraids/CorvaneRaidInfo.h"

namespace corvane {

// For screens that show nothing by themselves: a wounded boss, a bounty with three demands, and what comes of it.
CorvaneRaidInfo ExampleHunt();
QxReward_RewardDefinition ExampleBounties();
QxCorvaneRaid_MissionResult ExampleScore();
QxCorvaneRaid_OnBossKillMessage ExampleKill();

}  // namespace corvane
