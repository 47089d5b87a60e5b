#pragma once

#include "realm/game/GuildWars.h"

namespace corvane::realm {

/// How a hero is in a war that keeps wounds.
QxGuildWar2_CharacterDamageData WoundsOf(const GuildWar<SecondWar>& war, const QxGukey& hero);
/// From 0 to 1. Who has fallen comes back well.
float HealthOf(const QxGuildWar2_CharacterDamageData& wounds);

/// After a battle for that node, of which the player reports how all are.
void TakeWounds(GuildWar<SecondWar>& war, QxGuildWar2_Node& node, Player& player,
                const QxGuildWar2_BattleResultsRequest& battle);
/// The hero is well again.
void Heal(GuildWar<SecondWar>& war, Player& player, const QxGukey& hero);

}  // namespace corvane::realm
