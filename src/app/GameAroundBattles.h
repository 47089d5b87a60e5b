#pragma once

#include "battle/flow/BattleHost.h"

namespace corvane {

/// The features answer what battles ask.
class GameAroundBattles final : public BattleHost {
 public:
  float CommanderSkill(const Character& hero, StatType stat) override;
  void LoadCommanderSkills(const QxGukey& player, std::function<void()> onLoaded) override;
  bool IntroTutorialsCompleted() override;
};

}  // namespace corvane
