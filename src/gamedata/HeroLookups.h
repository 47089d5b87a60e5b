#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "foundation/Table.h"
#include "gamedata/HeroData.h"
#include "protocol/currency.h"

namespace corvane {

// --- ranks: the rules have changed once, and older data still says so ---
bool RANK_BONUS_IS_STAT_MOD();
bool RANK_XP_AVAILABLE();
std::int32_t RANK_HERO_MAX_RANK();
/// What a rank adds to the stats of a hero, if anything.
Row FindRankStats(std::int32_t naturalStars, std::int32_t rank);

/// Null when there is none. Missions put names together of a family and an element: "knight_Fire" is knight_fire.
const HeroData* FindHero(std::string_view name);
/// Whether players can have it by now.
bool IsReleased(const HeroData& hero);

// --- ascension ---
/// How much of a stat one ascension of it is worth; most stats have none.
float getStatAscensionMult(StatType stat);
/// The price of a level, of which the first is 0: the hero's own ascension. Throws when the table has no such level.
std::vector<QxCurrency_Pair> GetAscensionCost(std::string_view tableID, std::int32_t level);

// --- the hero collection; its heroes live as long as the game data ---
/// The collectible heroes of an element in the order in which they are shown.
std::vector<const HeroData*> GetHeroCollectionTemplates(ElementType element);
/// By the name of either form, collectible or not; null when there is none.
const HeroData* GetHeroCollectionTemplate(std::string_view xmlName);
std::vector<std::string> heroesForNatStars(std::int32_t stars);

}  // namespace corvane
