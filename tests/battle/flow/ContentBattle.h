#pragma once

#include "account/Team.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/Character.h"
#include "content/GameContent.h"
#include "foundation/Random.h"

namespace corvane {

/// A battle of the game's own heroes and missions, which always goes the same way for the same seed.
///
///   ContentBattle battle(7, {"knight_fire 3 20 false"}, "mission_story_1_1");
///   EXPECT_EQ(battle.Fight().result, QxMission_MissionResult::Victory);
class ContentBattle {
 public:
  using Heroes = std::vector<std::string>;  ///< key, stars, level, ascended and optionally the rank

  ContentBattle(std::uint64_t seed, const Heroes& heroes, const std::string& mission,
                MissionType type = MissionType::StoryBattle, std::int32_t nodeLevel = 1) {
    GameData::SetCurrent({std::shared_ptr<void>(), &GameContent::Data()});
    Random::Seed(seed);
    std::vector<std::shared_ptr<BattleEntity>> units;
    for (const std::string& hero : heroes) {
      units.push_back(Character::factoryFromHeroString(hero));
      units.back()->uniqueID = QxGukey::NewRandom();
    }
    info = std::make_shared<MissionInfo>(units, mission, type, QxGukey(), nodeLevel);
    instance = std::make_shared<MissionInstance>(info, true, [this](const auto& it) { result = it; });
  }

  const QxMission_MissionResultInfo& Fight() {
    instance->beginMission();
    while (instance->IsRunning()) instance->tick();
    return *result;
  }

  std::shared_ptr<MissionInfo> info;
  std::shared_ptr<MissionInstance> instance;
  std::optional<QxMission_MissionResultInfo> result;
};

}  // namespace corvane
