#pragma once

#include <string_view>
#include <vector>

#include "realm/game/Rewards.h"

namespace corvane::realm {

class Player;

/// The key of the arena's node in raids.
constexpr std::string_view arenaNode = "arena";

/// Adds the arena to the player's map, if it is missing. The client is not informed.
void OpenArena(Player& player);

/// Returns the rewards for a victory. They increase with the opponent's trophies.
std::vector<Reward> ArenaSpoils(const Player& player, std::int32_t opponentTrophies);

}  // namespace corvane::realm
