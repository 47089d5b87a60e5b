#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "foundation/Table.h"
#include "gamedata/HeroData.h"
#include "protocol/currency.h"

namespace corvane {

// --- ranks; older data uses different rules ---
bool RANK_BONUS_IS_STAT_MOD();
bool RANK_XP_AVAILABLE();
std::int32_t RANK_HERO_MAX_RANK();
/// Returns the stats that a rank adds to a hero, or an empty row.
Row FindRankStats(std::int32_t naturalStars, std::int32_t rank);

/// Returns null for unknown names. Missions combine an archetype and an element: "knight_Fire" is knight_fire.
const HeroData* FindHero(std::string_view name);
/// True if players can already get the hero.
bool IsReleased(const HeroData& hero);

// --- ascension ---
/// Returns the gain of one ascension of a stat. It is 0 for most stats.
float getStatAscensionMult(StatType stat);
/// Returns the price of an ascension level. Level 0 is the ascension of the hero. Throws an error if the level does not
/// exist.
std::vector<QxCurrency_Pair> GetAscensionCost(std::string_view tableID, std::int32_t level);

// --- hero collection; pointers are valid as long as the game data ---
/// Returns the collectible heroes of an element in display order.
std::vector<const HeroData*> GetHeroCollectionTemplates(ElementType element);
/// Accepts both forms of a hero, collectible or not. Returns null for unknown names.
const HeroData* GetHeroCollectionTemplate(std::string_view xmlName);
std::vector<std::string> heroesForNatStars(std::int32_t stars);

}  // namespace corvane
