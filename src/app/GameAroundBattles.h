#pragma once

#include "battle/flow/BattleHost.h"

namespace corvane {

/// The features answer what battles ask.
class GameAroundBattles final : public BattleHost {
 public:
  std::int32_t NodeLevel(const MissionInfo& info) override;
  std::shared_ptr<Character> FriendHero(const QxGukey& heroID) override;
  float CommanderSkill(const Character& hero, StatType stat) override;
  void LoadCommanderSkills(const QxGukey& player, std::function<void()> onLoaded) override;
  bool IntroTutorialsCompleted() override;
  std::int32_t PathOfTheAncientsRank() override;
};

}  // namespace corvane
