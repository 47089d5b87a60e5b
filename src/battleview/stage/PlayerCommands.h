#pragma once

#include <functional>
#include <memory>
#include <unordered_map>

#include "battleview/hud/CharacterBillboard.h"
#include "foundation/QxGukey.h"

namespace corvane {

class Ability;
class MissionInstance;

/// What the player tells the hero whose turn it is: an ability, and at whom. While the AI plays, a tap marks the enemy
/// that it shall prefer. While autoplay is paused, every hero can be told what to do in its next turn.
class PlayerCommands {
 public:
  explicit PlayerCommands(std::shared_ptr<MissionInstance> mission) : mission_(std::move(mission)) {}

  /// One of the active hero's, or of the one that was selected while autoplay is paused.
  void Choose(std::int32_t abilityIndexID);
  void Click(const QxGukey& uniqueID);

  /// Whom the chosen ability may be aimed at, and how well that suits.
  using Arrows = std::unordered_map<QxGukey, CharacterBillboard::ArrowType>;
  std::function<void(const Arrows& arrows)> showArrows;
  /// Called when the player taps a unit that the chosen ability cannot be aimed at.
  std::function<void(const QxGukey& uniqueID)> showOutOfReach;
  /// Of the AI; the empty key for none.
  std::function<void(const QxGukey& uniqueID)> showPreferred;
  void ShowPreferred() const;
  /// Whose abilities can be chosen now, although it is nobody's turn.
  std::function<void(const QxGukey& uniqueID)> showSelected;

 private:
  BattleEntity* Actor() const;
  void ClickWhilePaused(BattleEntity& tapped);

  std::shared_ptr<MissionInstance> mission_;
  Ability* ability_ = nullptr;
  QxGukey selected_;  // while autoplay is paused
};

}  // namespace corvane
