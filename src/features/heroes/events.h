#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "foundation/EventManager.h"

namespace corvane {

class Character;

/// The player did something with a hero that friends and guild should hear of in the chat. Whoever fires it has checked
/// that it is worth telling.
struct HeroNews : EventManagerEvent {
  enum class Kind : std::int32_t { Summoned, ReachedMaxLevel, Evolved, RankedUp, Ascended, Crafted };
  HeroNews(Kind kind, std::shared_ptr<const Character> hero, std::string textKey = {}, std::int32_t reached = 0)
      : kind(kind), hero(std::move(hero)), textKey(std::move(textKey)), reached(reached) {}
  Kind kind;
  std::shared_ptr<const Character> hero;
  std::string textKey;   ///< what to say, where the kind alone doesn't
  std::int32_t reached;  ///< the new stars or rank
};

/// One of the player's heroes has ascended, or one of its stats.
struct HeroAscendedMessage : EventManagerEvent {};

/// What the player has learnt as a commander may be something else now.
struct CommanderSkillsChanged : EventManagerEvent {};

/// The screen "Fusion" has just been opened for this hero.
struct ShowFusionMessage : EventManagerEvent {
  explicit ShowFusionMessage(std::shared_ptr<Character> initialTarget) : initialTarget(std::move(initialTarget)) {}
  std::shared_ptr<Character> initialTarget;
};

}  // namespace corvane
