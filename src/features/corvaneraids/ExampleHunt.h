#pragma once

#include "features/corvaneraids/CorvaneRaidInfo.h"

namespace corvane {

// Example data for screens: an injured boss, a bounty with five constraints, and the results.
CorvaneRaidInfo ExampleHunt();
QxReward_RewardDefinition ExampleBounties();
QxCorvaneRaid_MissionResult ExampleScore();
QxCorvaneRaid_OnBossKillMessage ExampleKill();

}  // namespace corvane
