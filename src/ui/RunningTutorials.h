#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "foundation/Services.h"

namespace corvane {

/// Questions and requests of screens to the running tutorials, which register themselves in `Services` under this
/// class.
class RunningTutorials : public IService {
 public:
  virtual bool ScriptIsActive() const = 0;
  /// True if everything except one object is darkened.
  virtual bool SpotlightIsShowing() const = 0;
  virtual void EndAllTutorials() = 0;
  /// For dialogs that must be answered first: lets taps through until the last copy of the result is destroyed.
  [[nodiscard]] virtual std::shared_ptr<void> TempHideInputBlocker() { return nullptr; }

  // --- start of battles ---
  /// True if launch screens must start with an empty team, because the tutorial explains how to fill it.
  virtual bool ClearsProposedHeroes() const { return false; }
  /// Skips the check for free storage before a battle.
  virtual bool IgnoresInventoryCheck() const { return false; }

  // --- in battle ---
  virtual bool HidesCombatArrows() const { return false; }
  /// In battles of tutorials: true if the unit with this definition can be tapped.
  virtual bool CanClickCharacter(std::string_view /*xmlName*/) const { return true; }
  /// True if the tutorial decides what follows the battle.
  virtual bool ControlsMissionExit() const { return false; }

  // --- first battles of a new player ---
  /// Returns the quest of the next one, or an empty text.
  virtual std::string GetTutorialMissionKey() const { return {}; }
  /// Replaces the battle on the screen. If there is none, calls `leaveScreens` as soon as a loading screen covers the
  /// current screens.
  virtual void LaunchTutorialMission(const std::string& /*questKey*/, std::function<void()> /*leaveScreens*/ = {}) {}
};

/// A screen that tutorials can control.
class IGuidedScreen {
 public:
  virtual ~IGuidedScreen() = default;
  /// Scrolls to the first hero of this kind. Returns false if there is none.
  virtual bool FocusOnCharacter(std::string_view /*baseXMLName*/) { return false; }
  /// The next summon shows this hero. An empty key restores random results.
  virtual void SummonNext(const std::string& /*heroKey*/) {}
};

}  // namespace corvane
