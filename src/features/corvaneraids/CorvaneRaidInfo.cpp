#include "features/corvaneraids/CorvaneRaidInfo.h"

#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "features/launch/StageEnemies.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameData.h"

namespace corvane {

std::string GetMissionXMLName(const QxCorvaneRaid_RaidBoss& boss) {
  const Row row = GameData::Current().corvaneRaidData.Find(boss.raidId);
  return row ? row.GetOr("missionXML", "") : "";
}

std::shared_ptr<Character> GetCharacterForBoss(const QxCorvaneRaid_RaidBoss& boss) {
  const std::string file = GetMissionXMLName(boss);
  const auto mission = file.empty() ? nullptr : Definitions::Load<MissionXML>(file);
  if (!mission || mission->Stages.empty()) return nullptr;
  const Row row = GameData::Current().corvaneRaidData.Find(boss.raidId);
  const StageEnemies::Enemies enemies = StageEnemies::Of(*mission, mission->Stages.front(), row.GetOr("nodeLevel", 0));
  if (enemies.empty()) return nullptr;
  enemies.front()->applyNPCStatMods_FromCSVData(row);
  return enemies.front();
}

}  // namespace corvane
