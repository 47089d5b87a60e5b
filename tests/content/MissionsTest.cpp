#include "battle/flow/MissionXML.h"
#include "content/GameContent.h"
#include "gamedata/StoredForms.h"

namespace corvane {
namespace {

TEST(MissionsTest, EveryEnemyIsOneOfTheHeroes) {
  const BundlePtr definitions = GameContent::Open("gamedata_xmldata");
  const auto expect = [](const std::string& mission, const std::string& character, ElementType element) {
    const std::string key = character + '_' + std::string(convertToString(element, elementNames));
    EXPECT_TRUE(GameContent::Data().heroData.Has(key)) << mission << ": there is no hero '" << key << "'";
  };
  int missions = 0;
  for (const std::string& name : definitions->Names()) {
    if (!name.starts_with("mission_")) continue;
    ++missions;
    const auto mission = FromXml<MissionXML>(definitions->Read(name).Text(), name);
    EXPECT_FALSE(mission.Stages.empty()) << name;
    for (const auto& enemy : mission.Pool.Enemies)
      for (const auto& factor : *mission.Pool.Factors) expect(name, enemy.BaseCharacter, factor.Factor);
    for (const StageXML& stage : mission.Stages)
      for (const auto& enemy : stage.Enemies)
        if (!enemy.Pool) expect(name, enemy.Character, enemy.Factor);
  }
  EXPECT_GT(missions, 48);
}

}  // namespace
}  // namespace corvane
