#pragma once

#include "realm/game/GuildWars.h"

// Differences between the two kinds of guild war.
namespace corvane::realm {

std::int32_t& FreeArtifactPerTick(QxGuildWar_Node& node);
std::int32_t& FreeArtifactPerTick(QxGuildWar2_Node& node);

/// Shows the wounds of the territory's defenders.
void ShowWounds(const GuildWar<FirstWar>& war, QxGuildWar_Territory& territory);
void ShowWounds(const GuildWar<SecondWar>& war, QxGuildWar2_Territory& territory);

/// Fills a node that belongs to nobody with the enemies of its mission, who can be wounded, too.
void PostGuards(const Player& player, QxGuildWar_Node& node);
void PostGuards(const Player& player, QxGuildWar2_Node& node);

/// Tells the client which heroes are busy. Clients of the second war find out on their own.
void TellBusy(Player& player, const GuildWar<FirstWar>& war);
void TellBusy(Player& player, const GuildWar<SecondWar>& war);

// --- airships ---

constexpr std::int64_t flightSeconds = 180;  ///< time to the next territory

/// Tells all participants which airships are travelling.
void TellFlights(const GuildWars<SecondWar>& wars, const GuildWar<SecondWar>& war);
/// Sends a team to the next territory.
void SetOut(const GuildWars<SecondWar>& wars, GuildWar<SecondWar>& war, const QxGukey& guild, const WarTeam& team,
            const std::string& from, const std::string& to);

/// A rival starts an attack on the node. Returns the duration of the flight in seconds.
std::int64_t Approach(const GuildWars<FirstWar>& wars, GuildWar<FirstWar>& war, Player& attacker,
                      const QxGuildWar_Node& node);
std::int64_t Approach(const GuildWars<SecondWar>& wars, GuildWar<SecondWar>& war, Player& attacker,
                      const QxGuildWar2_Node& node);
/// Ends all flights of the player, for example after the arrival.
void Land(const GuildWars<FirstWar>& wars, GuildWar<FirstWar>& war, const Player& player);
void Land(const GuildWars<SecondWar>& wars, GuildWar<SecondWar>& war, const Player& player);

}  // namespace corvane::realm
