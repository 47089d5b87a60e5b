#include "battle/flow/MissionXML.h"
#include "content/GameContent.h"
#include "gamedata/StoredForms.h"

namespace corvane {
namespace {

std::map<std::string, MissionXML> Missions() {
  std::map<std::string, MissionXML> missions;
  const BundlePtr definitions = GameContent::Open("gamedata_xmldata");
  for (const std::string& name : definitions->Names())
    if (name.starts_with("mission_")) missions[name] = FromXml<MissionXML>(definitions->Read(name).Text(), name);
  EXPECT_GT(missions.size(), 48u);
  return missions;
}

TEST(MissionsTest, EveryEnemyIsOneOfTheHeroes) {
  const auto expect = [](const std::string& mission, const std::string& character, ElementType element) {
    const std::string key = character + '_' + std::string(convertToString(element, elementNames));
    EXPECT_TRUE(GameContent::Data().heroData.Has(key)) << mission << ": there is no hero '" << key << "'";
  };
  for (const auto& [name, mission] : Missions()) {
    EXPECT_FALSE(mission.Stages.empty()) << name;
    for (const auto& enemy : mission.Pool.Enemies)
      for (const auto& factor : *mission.Pool.Factors) expect(name, enemy.BaseCharacter, factor.Factor);
    for (const StageXML& stage : mission.Stages)
      for (const auto& enemy : stage.Enemies)
        if (!enemy.Pool) expect(name, enemy.Character, enemy.Factor);
  }
}

/// Screens show these enemies before the battle.
TEST(MissionsTest, TheLastStageAlwaysHasTheSameEnemies) {
  for (const auto& [name, mission] : Missions())
    EXPECT_TRUE(std::ranges::none_of(mission.Stages.back().Enemies, &StageXML::EnemyEntry::Pool))
        << name << " must name the enemies of its last stage";
  for (const Row row : GameContent::Data().nodeLevelsData)
    for (const std::string tag : {"normal", "elite", "boss"})
      EXPECT_EQ(row.Get<std::int32_t>(tag + "MinLvl"), row.Get<std::int32_t>(tag + "MaxLvl"))
          << "node level " << row.Key() << ", " << tag;
}

TEST(MissionsTest, HarderDifficultiesDropBetterEquipment) {
  const GameData& data = GameContent::Data();
  for (const Row region : data.storyRegionData) {
    std::string before = "0";
    for (const char* column : {"node1", "node9", "node17"}) {  // the first of each difficulty
      const Row node = data.nodeTypesData.At(region.Get<std::string>(column));
      const std::string& items = data.itemDropsData[node.Get<std::string>("itemDropsType")].drops.at(0).items;
      const std::string stars = items.substr(items.rfind(':') + 1);
      EXPECT_TRUE(stars > before || stars == "6") << node.Key() << " drops pieces of " << stars << " stars";
      before = stars;
    }
  }
}

}  // namespace
}  // namespace corvane
