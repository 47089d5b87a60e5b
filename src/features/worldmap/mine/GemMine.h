#pragma once

#include <memory>

namespace corvane {

class MineRegion;

/// What the player does with the mine. None of it needs the board, which goes when a battle begins.
struct GemMine {
  using Region = std::shared_ptr<MineRegion>;
  /// The player chooses a team, which fights for the mine.
  static void Attack(const Region& region);
  /// The player chooses who stays there.
  static void ChooseDefenders(const Region& region);
  static void ClaimRewards(const Region& region);
};

}  // namespace corvane
