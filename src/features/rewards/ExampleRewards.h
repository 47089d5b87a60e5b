#pragma once

#include "protocol/reward.h"

namespace corvane {

/// Returns examples of all kinds of rewards, for previews of screens.
QxReward_RewardDefinition ExampleRewards();

}  // namespace corvane
