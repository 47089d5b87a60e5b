#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/Table.h"

namespace corvane {

/// The sprite of a player's or a guild's emblem. Players may show any hero: "hero|knight_fire_a" is an ascended one.
std::string emblemIDToPath(std::string_view emblemID, bool isGuildEmblem);

/// In seconds. An unknown key is reported and takes no time.
std::int32_t GetExploreTimeForKey(std::string_view key);

/// The tier of the arena that so many trophies reach, at least the first; and the one after it, or no row.
Row ArenaTierForTrophyCount(std::int64_t trophies);
Row NextArenaTierForTrophyCount(std::int64_t trophies);
/// The player's name of the arena tier.
std::string ArenaRankForTrophyCount(std::int32_t trophies);

}  // namespace corvane
