#pragma once

#include "foundation/EventManager.h"
#include "protocol/corvaneraids.h"

namespace corvane {

/// Client notification: the guild's boss was defeated while the player was offline. Never fired.
struct CorvaneRaidBossDefeatedEvent : EventManagerEvent {
  explicit CorvaneRaidBossDefeatedEvent(QxCorvaneRaid_OnBossKillMessage msg) : msg(std::move(msg)) {}
  QxCorvaneRaid_OnBossKillMessage msg;
};

}  // namespace corvane
