#pragma once

#include <string_view>

#include "foundation/Services.h"

namespace corvane {

/// What the screens must know of the tutorials, which register themselves in `Services` under this class.
class RunningTutorials : public IService {
 public:
  virtual bool ScriptIsActive() const = 0;
  /// All but one thing on the screen is darkened.
  virtual bool SpotlightIsShowing() const = 0;
  virtual void EndAllTutorials() = 0;
  /// Launch screens begin with an empty team, which the player is being shown how to fill.
  virtual bool ClearsProposedHeroes() const { return false; }
  /// A tutorial leads on from a battle that has ended, and nobody else may.
  virtual bool ControlsMissionExit() const { return false; }
  /// In a tutorial's battle: whether that unit, by the name of its definition, can be tapped now.
  virtual bool CanClickCharacter(std::string_view /*xmlName*/) const { return true; }
};

}  // namespace corvane
