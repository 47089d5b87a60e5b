#pragma once

#include <memory>
#include <string>
#include <vector>

#include "battleview/hud/CharacterBillboard.h"

namespace corvane {

class Ability;
class MissionInstance;

/// The number of the stage, and the banner between two. `StageTransitionBeginMessage` shows it; when it has gone it
/// answers with `StageTransitionCompleteMessage`.
class StageHUD : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void setStage(std::int32_t stage);

 private:
  struct Parts;
  std::shared_ptr<Parts> parts_;
};

/// Large bars for the bosses of a stage.
class BossHUD : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  std::vector<engine::Ref<CharacterBillboard>> bossBillboards;
  bool isActive() const;  ///< it shows a boss
  void reset();
};

/// "Roland uses Sweeping Blow."
class AbilityUsePanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void show(const BattleEntity& who, const Ability& ability);
  void hide();

 private:
  struct Parts;
  std::shared_ptr<Parts> parts_;
};

/// Autoplay on and off, its speed, and the way out of the battle.
class AutoplayHUD : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  /// As if the player had tapped it; false when it cannot be tapped now.
  bool PressQuit();

 private:
  struct Parts;
  std::shared_ptr<Parts> parts_;
};

/// The abilities of the hero whose turn it is.
class MissionAbilityHUD : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void showForCharacter(const std::shared_ptr<BattleEntity>& unit, std::vector<std::int32_t> cooldowns);
  void hide();
  void tick(float seconds);
  /// The one that the next tap on a figure uses; null when none is chosen.
  const Ability* selectedAbility() const;

 private:
  struct Parts;
  std::shared_ptr<Parts> parts_;
};

}  // namespace corvane
