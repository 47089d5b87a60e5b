#pragma once

#include <string_view>
#include <vector>

#include "realm/game/Rewards.h"

namespace corvane::realm {

class Player;

/// The node's key in raids there.
constexpr std::string_view arenaNode = "arena";

/// Puts it on the player's map, once. The client is not told.
void OpenArena(Player& player);

/// What a victory over somebody with so many trophies brings: the more of them, the stronger that one is.
std::vector<Reward> ArenaSpoils(const Player& player, std::int32_t opponentTrophies);

}  // namespace corvane::realm
