/*
 * Checks the breakdown that AdvancedStatsController gives for a stat: a line for each source that
 * contributes, then the total. Base values are set by hand and the lines are compared as one text,
 * so order, units and rounding are checked together.
 */
#include "battleview/hud/AdvancedStatsController.h"

#include "account/Player.h"
#include "battle/units/Character.h"

namespace corvane {
namespace {

using Line = AdvancedStatsController::Line;

class AdvancedStatsControllerTest : public PlayerTest {
 protected:
  /// Returns text such as "base 50, herorank 5, total 55".
  static std::string Explain(const Character& hero, StatType stat) {
    std::string text;
    for (const Line& line : AdvancedStatsController::Explain(hero, stat))
      text += (text.empty() ? "" : ", ") + line.source + ' ' + Culture::Invariant().Format("{0:0.##}", {line.amount});
    return text;
  }
};

TEST_F(AdvancedStatsControllerTest, SaysWhereEachStatComesFrom) {
  const auto hero = Character::factoryFromHeroString("knight_fire 5 30 false 1");
  // An Amp of 1.5 is shown as the 50 percent above 1. Speed keeps one decimal and Power none, with
  // halves rounded up.
  hero->SetStatBaseValue(StatType::Amp, 1.5f);
  EXPECT_EQ(Explain(*hero, StatType::Amp), "base 50, total 50");
  hero->SetStatBaseValue(StatType::Speed, 101.25f);
  EXPECT_EQ(Explain(*hero, StatType::Speed), "base 101.3, total 101.3");
  hero->SetStatBaseValue(StatType::Power, 1234.5f);
  EXPECT_EQ(Explain(*hero, StatType::Power), "base 1235, total 1235");
  // A base of zero gets no line, so just the total remains.
  EXPECT_EQ(Explain(*hero, StatType::RankAdvantageDamage), "total 0");

  // The general chance of critical hits is included.
  hero->SetStatBaseValue(StatType::Crit, 0.1f);
  // 0.1 and 0.05 add up to 15 percent.
  hero->SetStatBaseValue(StatType::HealingCritBonus, 0.05f);
  EXPECT_EQ(Explain(*hero, StatType::HealingCritBonus), "base 15, total 15");

  const auto ranked = Character::factoryFromHeroString("knight_fire 5 30 false 3");
  EXPECT_NE(Explain(*ranked, StatType::HP).find("herorank"), std::string::npos) << Explain(*ranked, StatType::HP);
}

}  // namespace
}  // namespace corvane
