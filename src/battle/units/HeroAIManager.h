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

/// Something that a unit could do.
struct CharacterActionInfo {
  static constexpr std::int32_t certain = 10000;  ///< the score of what is forced, or was ordered by the player

  BattleEntity* baseTarget = nullptr;
  Ability* ability = nullptr;
  std::int32_t score = 0;
  EffectType creatorEffect = EffectType::None;  ///< which forces it
};

/// Decides what a unit does that the computer plays: enemies, heroes on autoplay and whoever is not master of itself.
/// What effects force comes first, then what the player ordered, then the best of what its abilities can do.
class HeroAIManager {
 public:
  static constexpr float forcedTextOffset = -20;  ///< of floating texts that say why a unit acts

  /// None when there is nothing to do. `preferred` is the enemy that the player marked, or null.
  static std::optional<CharacterActionInfo> ChooseAction(MissionInstance& mission, ShowGroup& group,
                                                         BattleEntity& attacker, BattleEntity* preferred);

  /// The units worth considering for an ability: own ones that it may be aimed at, and the enemies who matter most.
  /// `lowest` becomes the enemy with the smallest part of its health, or null.
  static void getPossibleTargets(std::vector<BattleEntity*>& targets, MissionInstance& mission, const Ability& ability,
                                 const BattleEntity& attacker, BattleEntity* preferred, BattleEntity*& lowest);
};

}  // namespace corvane
