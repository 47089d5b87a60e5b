#pragma once

#include "protocol/reward.h"

namespace corvane {

/// A little of everything, for screens that show rewards.
QxReward_RewardDefinition ExampleRewards();

}  // namespace corvane
