#pragma once

#include "realm/game/GuildWars.h"

namespace corvane::realm {

/// Returns a hero's health in a war where wounds remain.
QxGuildWar2_CharacterDamageData WoundsOf(const GuildWar<SecondWar>& war, const QxGukey& hero);
/// Returns 0 to 1. Defeated heroes return with full health.
float HealthOf(const QxGuildWar2_CharacterDamageData& wounds);

/// Stores the health that the player reports after a battle for the node.
void TakeWounds(GuildWar<SecondWar>& war, QxGuildWar2_Node& node, Player& player,
                const QxGuildWar2_BattleResultsRequest& battle);
/// Restores the hero's full health.
void Heal(GuildWar<SecondWar>& war, Player& player, const QxGukey& hero);

}  // namespace corvane::realm
