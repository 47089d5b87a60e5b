#pragma once

#include <memory>

namespace corvane {

class MineRegion;

/// The player's actions at the mine. They do not need the board, which battles destroy.
struct GemMine {
  using Region = std::shared_ptr<MineRegion>;
  /// Lets the player choose a team and attacks the mine.
  static void Attack(const Region& region);
  /// Lets the player choose the defending team.
  static void ChooseDefenders(const Region& region);
  static void ClaimRewards(const Region& region);
};

}  // namespace corvane
