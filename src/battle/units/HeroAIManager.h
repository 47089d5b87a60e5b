#pragma once

#include <optional>
#include <vector>

#include "battle/effects/EffectType.h"

namespace corvane {

class Ability;
class BattleEntity;
class MissionInstance;
class Show;
class ShowGroup;

/// A possible action of a unit.
struct CharacterActionInfo {
  static constexpr std::int32_t certain = 10000;  ///< score of actions that are forced or ordered by the player

  BattleEntity* baseTarget = nullptr;
  Ability* ability = nullptr;
  std::int32_t score = 0;
  EffectType creatorEffect = EffectType::None;  ///< effect that forces it
};

/// Chooses the actions of enemies, heroes on autoplay and units that are not under control. Forced actions come first,
/// then the player's orders, then the ability with the best score.
class HeroAIManager {
 public:
  static constexpr float forcedTextOffset = -20;  ///< height of the texts that explain a forced action

  /// Returns nothing if no action is possible. `preferred` is the enemy marked by the player, or null.
  static std::optional<CharacterActionInfo> ChooseAction(MissionInstance& mission, ShowGroup& group,
                                                         BattleEntity& attacker, BattleEntity* preferred);

  /// Returns useful targets of an ability: valid allies, and the enemies with the highest priority. `lowest` becomes
  /// the enemy with the lowest fraction of health, or null.
  static void getPossibleTargets(std::vector<BattleEntity*>& targets, MissionInstance& mission, const Ability& ability,
                                 const BattleEntity& attacker, BattleEntity* preferred, BattleEntity*& lowest);
};

}  // namespace corvane
