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
/// that it shall prefer.
class PlayerCommands {
 public:
  explicit PlayerCommands(std::shared_ptr<MissionInstance> mission) : mission_(std::move(mission)) {}

  /// One of the active hero's.
  void Choose(std::int32_t abilityIndexID);
  void Click(const QxGukey& uniqueID);

  /// Whom the chosen ability may be aimed at, and how well that suits.
  using Arrows = std::unordered_map<QxGukey, CharacterBillboard::ArrowType>;
  std::function<void(const Arrows& arrows)> showArrows;
  /// Of the AI; the empty key for none.
  std::function<void(const QxGukey& uniqueID)> showPreferred;

 private:
  std::vector<BattleEntity*> Targets(const BattleEntity* tapped) const;

  std::shared_ptr<MissionInstance> mission_;
  Ability* ability_ = nullptr;
};

}  // namespace corvane
