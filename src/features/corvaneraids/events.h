#pragma once

#include "foundation/EventManager.h"
#include "protocol/corvaneraids.h"

namespace corvane {

/// Client notification: the guild's boss was defeated while the player was not on a screen of boss raids.
struct CorvaneRaidBossDefeatedEvent : EventManagerEvent {
  explicit CorvaneRaidBossDefeatedEvent(QxCorvaneRaid_OnBossKillMessage msg) : msg(std::move(msg)) {}
  QxCorvaneRaid_OnBossKillMessage msg;
};

}  // namespace corvane
