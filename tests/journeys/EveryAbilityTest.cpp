#include <gtest/gtest.h>

#include <set>

#include "app/Screens.h"
#include "assets/Assets.h"
#include "battle/abilities/Ability.h"
#include "battle/flow/MissionInstance.h"
#include "battle/flow/events.h"
#include "battle/units/BattleEntity.h"
#include "battleview/stage/MissionInstanceVisualizer.h"
#include "battleview/stage/events.h"
#include "content/GameContent.h"
#include "engine/Driver.h"
#include "session/BuildConfig.h"
#include "support/LogLines.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

/// Every hero and enemy of the content fights for the player and uses all of its abilities.
class EveryAbilityTest : public testing::Test {
 protected:
  EveryAbilityTest() {
    Assets::SetCatalogue(BundleCatalogue::OfFolder(engine::Files::BuiltInFolder().parent_path() / "bundles"));
  }
  static std::vector<std::string> Everybody() {
    std::vector<std::string> keys;
    constexpr std::string_view prefix = "json_";
    for (const std::string& name : GameContent::Open("gamedata_json")->Names())
      if (name.starts_with(prefix) && !name.ends_with("_a") && name.find("mat_") == std::string::npos)
        keys.push_back(name.substr(prefix.size()));
    return keys;
  }
  static MissionInstance* Battle() {
    auto* screen = dynamic_cast<MissionInstanceVisualizer*>(BaseMissionVisualizer::GetCurrentVisualizer());
    return screen ? screen->getMissionInstance().get() : nullptr;
  }
  /// Picks an ability, then taps all units until one is accepted as its target.
  void TakeTurn(MissionInstance& battle) {
    BattleEntity& unit = *battle.currentlyActiveEntity;
    for (const auto& ability : unit.Abilities) {
      if (ability->passive || !ability->active || !ability->isUnlocked() ||
          !played_.insert(unit.XmlName() + " " + std::to_string(ability->indexID)).second)
        continue;
      ability->cooldownRemaining = 0;
      last_ = unit.XmlName() + " " + std::to_string(ability->indexID);
      EventManager::Fire(CharacterRequestUseAbilityMessage(unit.uniqueID, ability->indexID));
      for (const BattleEntity* target : std::vector(battle.allCharacters))
        if (battle.acceptingUserClicks()) EventManager::Fire(ClickedCharacterMessage(target->uniqueID));
      if (!battle.acceptingUserClicks()) return;
    }
    battle.doAIAction();
  }
  void Fight(const std::string& team) {
    BuildConfig::Set("COMBAT_TEST", "mission_story_1_8" + team);
    ScreenDirector::Director().ReplaceRootScreenWithKey("CombatTest");
    driver_.RunFor(1);
    for (int seconds = 0; seconds < 90 && Battle() && !Battle()->HasShutDown(); ++seconds) {
      Battle()->autoPlayState = AutoplayState::Off;
      Battle()->autoPlaySpeed = AutoplaySpeedSettings::Fastest;
      for (int part = 0; part < 4; ++part) {
        driver_.RunFor(0.25);
        if (Battle() && Battle()->acceptingUserClicks()) TakeTurn(*Battle());
      }
      if (!log_.Contain("timed out")) continue;
      ADD_FAILURE() << "Something timed out after " << last_ << ":\n" << log_.Text();
      return;
    }
  }

  const LogLines log_;
  engine::Driver driver_{{.offScreen = true}};
  const Screens screens_{"StyleSheet"};
  std::set<std::string> played_;
  std::string last_;
};

TEST_F(EveryAbilityTest, NeverTimesOut) {
  std::string team;
  int members = 0;
  for (const std::string& key : Everybody()) {
    team += " " + key;
    if (++members % 5) continue;
    Fight(std::exchange(team, ""));
    if (HasFailure()) return;
  }
  if (!team.empty()) Fight(team);
  EXPECT_GT(played_.size(), 60u) << log_.Text().substr(0, 3000);
}

}  // namespace
}  // namespace corvane
