#pragma once

#include <functional>
#include <memory>
#include <unordered_map>

#include "battleview/hud/CharacterBillboard.h"
#include "foundation/QxGukey.h"

namespace corvane {

class Ability;
class MissionInstance;

/// The player's commands in a battle: an ability of the active hero and its target. During autoplay, a tap marks the
/// preferred target of the AI. While autoplay is paused, the player can choose the next action of every hero.
class PlayerCommands {
 public:
  explicit PlayerCommands(std::shared_ptr<MissionInstance> mission) : mission_(std::move(mission)) {}

  /// Selects an ability of the active hero, or of the selected one while autoplay is paused.
  void Choose(std::int32_t abilityIndexID);
  void Click(const QxGukey& uniqueID);

  /// The possible targets of the selected ability, with its effectiveness.
  using Arrows = std::unordered_map<QxGukey, CharacterBillboard::ArrowType>;
  std::function<void(const Arrows& arrows)> showArrows;
  /// Called when the player taps a unit that the selected ability cannot reach.
  std::function<void(const QxGukey& uniqueID)> showOutOfReach;
  /// Called with the AI's preferred target, or an empty key.
  std::function<void(const QxGukey& uniqueID)> showPreferred;
  void ShowPreferred() const;
  /// Called with the hero that the player selected during a pause.
  std::function<void(const QxGukey& uniqueID)> showSelected;

 private:
  BattleEntity* Actor() const;
  void ClickWhilePaused(BattleEntity& tapped);

  std::shared_ptr<MissionInstance> mission_;
  Ability* ability_ = nullptr;
  std::int32_t turn_ = 0;  // in which the ability was selected
  QxGukey selected_;       // while autoplay is paused
};

}  // namespace corvane
