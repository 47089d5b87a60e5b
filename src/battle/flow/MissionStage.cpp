/*
 * Builds the battle-ready form of a stage, either from its XML definition or from a recorded
 * battle. The XML path starts with two empty teams, copies the settings and then fills
 * opposingTeam in list order, while the JSON path restores the teams and arena that ToJson writes.
 */
#include "battle/flow/MissionStage.h"

#include "account/Team.h"
#include "battle/flow/EnemyMaking.h"
#include "battle/flow/MissionInfo.h"
#include "battle/units/Character.h"
#include "foundation/Json.h"

namespace corvane {

MissionStage::MissionStage()
    : opposingTeam(std::make_shared<Team>(QxGukey(), "")), opposingTowers(std::make_shared<Team>(QxGukey(), "")) {}

MissionStage::MissionStage(const StageXML& xml, const MissionInfo& mission) : MissionStage() {
  arenaName = xml.Arena;
  clearEffects = xml.clearEffects != 0;
  partyHealPerc = xml.healPercent;
  disableActionCams = xml.DisableActionCameras;

  for (const StageXML::EnemyEntry& entry : xml.Enemies) {
    const auto enemy =
        entry.Pool ? mission.GetCharacterFromPool(entry) : CreateEnemyFromXML(entry, mission.getNodeLevel());
    if (!enemy) continue;
    // The team is empty until one enemy has been added, so if the first entry yields no enemy, the
    // next one that does becomes leader.
    enemy->IsLeader = opposingTeam->getAllEntities().empty();
    opposingTeam->addBattleEntity(enemy, true);
  }
  for (const auto* entries : {&xml.Towers, &xml.Airships})
    for (const StageXML::TowerEntry& entry : *entries)
      if (const auto tower = CreateTower(entry)) opposingTeam->addBattleEntity(tower, true);
}

// The effect, healing and camera settings are not in the JSON, so they keep the defaults of their
// declarations.
MissionStage::MissionStage(const JsonObject& json)
    : arenaName(json.Get<std::string>("arenaName")),
      opposingTeam(Team::FactoryFromJson(json.GetObject("opposingTeam"))),
      opposingTowers(Team::FactoryFromJson(json.GetObject("opposingTowers"))) {}

JsonObject MissionStage::ToJson() const {
  return {
      {"opposingTeam", opposingTeam->ToJson()}, {"opposingTowers", opposingTowers->ToJson()}, {"arenaName", arenaName}};
}

}  // namespace corvane
