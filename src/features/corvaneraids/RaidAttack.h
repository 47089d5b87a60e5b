#pragma once

#include <functional>
#include <vector>

#include "features/corvaneraids/CorvaneRaidInfo.h"
#include "foundation/QxGukey.h"

namespace corvane {

/// Attacks a boss: simulates the battle, sends it to the server and shows the result. Calls `onCounted` before the
/// result is shown, to close the launch screen. Calls `onFailed` if the attack was rejected or the answer is missing.
void AttackBoss(CorvaneRaidInfo info, std::vector<QxGukey> chars, std::function<void()> onCounted,
                std::function<void()> onFailed);

}  // namespace corvane
