#pragma once

#include "realm/game/GuildWars.h"

// What the two kinds of war do differently, or only one of them does.
namespace corvane::realm {

std::int32_t& FreeArtifactPerTick(QxGuildWar_Node& node);
std::int32_t& FreeArtifactPerTick(QxGuildWar2_Node& node);

/// Of those who defend the territory.
void ShowWounds(const GuildWar<FirstWar>& war, QxGuildWar_Territory& territory);
void ShowWounds(const GuildWar<SecondWar>& war, QxGuildWar2_Territory& territory);

/// Nobody's nodes are guarded by those of their mission, who can be worn down, too.
void PostGuards(const Player& player, QxGuildWar_Node& node);
void PostGuards(const Player& player, QxGuildWar2_Node& node);

/// Clients of the second war see by themselves who is busy.
void TellBusy(Player& player, const GuildWar<FirstWar>& war);
void TellBusy(Player& player, const GuildWar<SecondWar>& war);

// --- airships ---

constexpr std::int64_t flightSeconds = 180;  ///< to the next territory

/// To all who take part: which airships are on their way.
void TellFlights(const GuildWars<SecondWar>& wars, const GuildWar<SecondWar>& war);
/// A team sets out for the next territory.
void SetOut(const GuildWars<SecondWar>& wars, GuildWar<SecondWar>& war, const QxGukey& guild, const WarTeam& team,
            const std::string& from, const std::string& to);

/// A rival sets out to attack the node. Says how many seconds that takes.
std::int64_t Approach(const GuildWars<FirstWar>& wars, GuildWar<FirstWar>& war, Player& attacker,
                      const QxGuildWar_Node& node);
std::int64_t Approach(const GuildWars<SecondWar>& wars, GuildWar<SecondWar>& war, Player& attacker,
                      const QxGuildWar2_Node& node);
/// And has arrived.
void Land(const GuildWars<FirstWar>& wars, GuildWar<FirstWar>& war, const Player& attacker);
void Land(const GuildWars<SecondWar>& wars, GuildWar<SecondWar>& war, const Player& attacker);

}  // namespace corvane::realm
