#pragma once

#include <functional>
#include <memory>
#include <string>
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
  /// For a dialog that must be answered first: nothing takes the taps until the last copy goes.
  [[nodiscard]] virtual std::shared_ptr<void> TempHideInputBlocker() { return nullptr; }

  // --- the way into battles ---
  /// Launch screens begin with an empty team, which the player is being shown how to fill.
  virtual bool ClearsProposedHeroes() const { return false; }
  /// Nobody asks whether there is room for what the battle brings.
  virtual bool IgnoresInventoryCheck() const { return false; }

  // --- in battle ---
  virtual bool HidesCombatArrows() const { return false; }
  /// In a tutorial's battle: whether that unit, by the name of its definition, can be tapped now.
  virtual bool CanClickCharacter(std::string_view /*xmlName*/) const { return true; }
  /// A tutorial leads on from a battle that has ended, and nobody else may.
  virtual bool ControlsMissionExit() const { return false; }

  // --- the battles with which a new player begins ---
  /// The quest of the next one; empty when there is none.
  virtual std::string GetTutorialMissionKey() const { return {}; }
  /// It takes the place of the battle on the screen. Where there is none, `leaveScreens` makes room for it, as soon as
  /// a loading screen hides that.
  virtual void LaunchTutorialMission(const std::string& /*questKey*/, std::function<void()> /*leaveScreens*/ = {}) {}
};

/// A screen that tutorials steer.
class IGuidedScreen {
 public:
  virtual ~IGuidedScreen() = default;
  /// Leads to the first hero of that kind; false when it shows none.
  virtual bool FocusOnCharacter(std::string_view /*baseXMLName*/) { return false; }
  /// The next summon shows this hero; an empty key lets chance have its way again.
  virtual void SummonNext(const std::string& /*heroKey*/) {}
};

}  // namespace corvane
