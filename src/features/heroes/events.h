#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "foundation/EventManager.h"

namespace corvane {

class Character;

/// The player did something with a hero that friends and guild members should hear about in the chat. Fire it only if
/// it is worth telling.
struct HeroNews : EventManagerEvent {
  enum class Kind : std::int32_t { Summoned, ReachedMaxLevel, Evolved, RankedUp, Ascended, Crafted };
  HeroNews(Kind kind, std::shared_ptr<const Character> hero, std::string textKey = {}, std::int32_t reached = 0)
      : kind(kind), hero(std::move(hero)), textKey(std::move(textKey)), reached(reached) {}
  Kind kind;
  std::shared_ptr<const Character> hero;
  std::string textKey;   ///< text key, if the kind alone does not determine the text
  std::int32_t reached;  ///< the new stars or rank
};

/// Fired when one of the player's heroes, or one of its stats, has ascended.
struct HeroAscendedMessage : EventManagerEvent {};

/// Fired when the player's commander skills may have changed.
struct CommanderSkillsChanged : EventManagerEvent {};

/// Fired when the screen "Fusion" has been opened for this hero.
struct ShowFusionMessage : EventManagerEvent {
  explicit ShowFusionMessage(std::shared_ptr<Character> initialTarget) : initialTarget(std::move(initialTarget)) {}
  std::shared_ptr<Character> initialTarget;
};

}  // namespace corvane
