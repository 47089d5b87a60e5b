#pragma once

#include <cstdint>
#include <vector>

#include "protocol/hero.h"

namespace corvane {
class GameData;
}

namespace corvane::realm {

class Player;

/// Checks heroes to be consumed. Throws Refusal if one is missing, listed twice, locked, busy or the target itself.
void CheckMaterials(Player& player, const QxItem_HeroItem& target, const std::vector<QxGukey>& materials);

std::int32_t LevelOf(const GameData& data, const QxItem_HeroItem& hero);
/// Returns the experience that fills the hero's rank.
std::int64_t MostRankXP(const GameData& data, const QxItem_HeroItem& hero);

}  // namespace corvane::realm
