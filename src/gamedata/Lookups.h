#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/Table.h"

namespace corvane {

/// Returns the sprite of an emblem. Players can also show a hero: "hero|knight_fire_a" is an ascended one.
std::string emblemIDToPath(std::string_view emblemID, bool isGuildEmblem);

/// Returns seconds. Reports unknown keys and returns 0.
std::int32_t GetExploreTimeForKey(std::string_view key);

/// Returns the arena tier for a number of trophies, at least the first one, and the next tier or an empty row.
Row ArenaTierForTrophyCount(std::int64_t trophies);
Row NextArenaTierForTrophyCount(std::int64_t trophies);
/// Returns the localised name of the tier.
std::string ArenaRankForTrophyCount(std::int32_t trophies);

}  // namespace corvane
