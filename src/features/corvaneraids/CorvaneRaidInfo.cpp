#include "features/corvaneraids/CorvaneRaidInfo.h"

#include "battle/flow/EnemyMaking.h"
#include "battle/units/Character.h"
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
  if (!mission || mission->Stages.empty() || mission->Stages.front().Enemies.empty()) return nullptr;
  const Row row = GameData::Current().corvaneRaidData.Find(boss.raidId);
  StageXML::EnemyEntry entry = mission->Stages.front().Enemies.front();
  entry.Tag.clear();  // the tag would override the stars and level
  entry.Stars = 6;
  entry.Level = row.GetOr("bossLevel", 0);
  entry.Rank = 1;
  entry.Ascended = true;
  const auto unit = CreateEnemyFromXML(entry, row.GetOr("nodeLevel", 0));
  if (unit) unit->applyNPCStatMods_FromCSVData(row);
  return unit;
}

}  // namespace corvane
