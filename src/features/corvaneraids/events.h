#pragma once

#include "foundation/EventManager.h"
#include "protocol/corvaneraids.h"

namespace corvane {

/// A boss of the guild has fallen while the player was elsewhere. Kept as a notification, not fired.
struct CorvaneRaidBossDefeatedEvent : EventManagerEvent {
  explicit CorvaneRaidBossDefeatedEvent(QxCorvaneRaid_OnBossKillMessage msg) : msg(std::move(msg)) {}
  QxCorvaneRaid_OnBossKillMessage msg;
};

}  // namespace corvane
