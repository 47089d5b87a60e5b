#pragma once

#include <functional>
#include <vector>

#include "features/corvaneraids/CorvaneRaidInfo.h"
#include "foundation/QxGukey.h"

namespace corvane {

/// Sends heroes against a boss: the battle is fought at once and unseen, the server counts it, and the player reads
/// what it brought. `onCounted` is called first then, to close the screen on which the team was chosen; `onFailed` when
/// it did not count, or nobody knows.
void AttackBoss(CorvaneRaidInfo info, std::vector<QxGukey> chars, std::function<void()> onCounted,
                std::function<void()> onFailed);

}  // namespace corvane
