#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace corvane {

/// The sprite of a player's or a guild's emblem. Players may show any hero: "hero|knight_fire_a" is an ascended one.
std::string emblemIDToPath(std::string_view emblemID, bool isGuildEmblem);

/// In seconds. An unknown key is reported and takes no time.
std::int32_t GetExploreTimeForKey(std::string_view key);

/// The player's name of the arena tier.
std::string ArenaRankForTrophyCount(std::int32_t trophies);

}  // namespace corvane
