#pragma once

#include <cstdint>
#include <vector>

#include "protocol/hero.h"

namespace corvane {
class GameData;
}

namespace corvane::realm {

class Player;

/// Heroes that are used up must be the player's own, neither locked nor away, each there once, and none of them the
/// target. Throws Refusal.
void CheckMaterials(Player& player, const QxItem_HeroItem& target, const std::vector<QxGukey>& materials);

std::int32_t LevelOf(const GameData& data, const QxItem_HeroItem& hero);
/// What fills its rank.
std::int64_t MostRankXP(const GameData& data, const QxItem_HeroItem& hero);

}  // namespace corvane::realm
