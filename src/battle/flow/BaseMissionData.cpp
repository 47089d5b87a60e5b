/*
 * Holds the state of a battle's current stage and prepares it for play. preStageBegin picks both
 * teams from the mission, rebuilds the list of units, carries over earlier injuries of the enemies
 * and numbers the units; it then starts the stage itself unless a visualizer is attached. The unit
 * pointers it stores are borrowed from the teams. The remaining methods answer questions about
 * stage, teams, speed and camera from that state.
 */
#include "battle/flow/BaseMissionData.h"

#include "account/Team.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battle/flow/events.h"
#include "battle/units/Character.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "session/BuildConfig.h"

namespace corvane {

namespace {

// The result is a reference, so the fallback for a speed without settings is a static object that
// outlives the call.
const AutoplaySettings& SettingsOf(AutoplaySpeedSettings speed) {
  static const AutoplaySettings plain;
  const auto& settings = GameData::Current().autoplaySettings;
  const auto found = settings.find(speed);
  return found == settings.end() ? plain : found->second;
}

}  // namespace

BaseMissionData::BaseMissionData(std::shared_ptr<MissionInfo> info) : missionInfo(std::move(info)) {}
BaseMissionData::~BaseMissionData() = default;

bool BaseMissionData::isFinalStage() const {
  // One is added to the index instead of subtracted from the size, which would wrap around for an
  // empty list. With 3 stages, index 2 and anything above count as final.
  return static_cast<std::size_t>(currentStage_) + 1 >= missionInfo->stages.size();
}

float BaseMissionData::autoPlaySpeedMultiplier() const {
  return SettingsOf(autoPlaySpeed).mult * BuildConfig::GetFloatConfigValue("BATTLE_SPEED_MULTIPLIER");
}

bool BaseMissionData::actionCamAllowed() const {
  const auto stage = static_cast<std::size_t>(currentStage_);
  // Each of the three conditions can forbid the camera. A stage index outside the list forbids
  // nothing.
  return MissionManager::actionCamEnabled && SettingsOf(autoPlaySpeed).actionCamAllowed &&
         !(stage < missionInfo->stages.size() && missionInfo->stages[stage].disableActionCams);
}

// Autoplay is switched off by pausing and by resuming alike, so resuming does not bring it back.
// Both fields are set before the event so that listeners read the new state.
void BaseMissionData::SetCombatIsPaused(bool isPaused) {
  autoPlayState = AutoplayState::Off;
  combatIsPaused_ = isPaused;
  EventManager::Fire(AutoplaySettingChangedMessage());
}

void BaseMissionData::requestAutoplaySpeedShiftMessage() {
  switch (autoPlaySpeed) {
    case AutoplaySpeedSettings::Normal:
      autoPlaySpeed = AutoplaySpeedSettings::Fast;
      break;
    case AutoplaySpeedSettings::Fast:
      autoPlaySpeed = AutoplaySpeedSettings::Fastest;
      break;
    case AutoplaySpeedSettings::Fastest:
      autoPlaySpeed = AutoplaySpeedSettings::Normal;
      break;
  }
  // The choice also becomes the shared default in MissionManager.
  MissionManager::defaultAutoplaySpeed = autoPlaySpeed;
}

// Types other than Player and Ally yield the opponents. The pointer can be null when the stage has
// no opposing team.
const std::shared_ptr<Team>& BaseMissionData::getTeam(TeamType type) const {
  return type == TeamType::Player || type == TeamType::Ally ? playerTeam : opponentTeam;
}

std::vector<BattleEntity*> BaseMissionData::getEntitiesFromTeam(TeamType type, bool includeDead,
                                                                bool includeAlive) const {
  std::vector<BattleEntity*> units;
  getEntitiesFromTeam(type, includeDead, includeAlive, units);
  return units;
}

void BaseMissionData::getEntitiesFromTeam(TeamType type, bool includeDead, bool includeAlive,
                                          std::vector<BattleEntity*>& out) const {
  // Cleared before the team is checked, so a missing team gives an empty list and not old content.
  out.clear();
  const Team* team = getTeam(type).get();
  if (!team)
    return Logger::Error("Attempted to get entities from null team", Logger::LocalAndRemote,
                         {{"teamtype", std::to_string(static_cast<int>(type))}});
  for (const auto& unit : team->getAllEntities())
    if (unit->HP() > 0 ? includeAlive : includeDead) out.push_back(unit.get());
}

void BaseMissionData::preStageBegin() {
  allCharacters.clear();
  playerTeam = missionInfo->primaryTeam;
  const auto stage = static_cast<std::size_t>(currentStage_);
  opponentTeam = stage < missionInfo->stages.size() ? missionInfo->stages[stage].opposingTeam : nullptr;
  if (!opponentTeam)
    Logger::Error("stage opposing team is null", Logger::LocalAndRemote,
                  {{"currentStage", std::to_string(currentStage_)}});

  // The player's units come first, which also fixes the serials below: 3 of them and 4 enemies get
  // 0 to 2 and 3 to 6. The mission's primary team must be set by now.
  for (const auto& unit : playerTeam->getAllEntities()) allCharacters.push_back(unit.get());
  if (opponentTeam) {
    for (const auto& unit : opponentTeam->getAllEntities()) {
      allCharacters.push_back(unit.get());
      // The cast relies on opposing units being Characters. An owner that is already set is kept.
      if (auto& enemy = static_cast<Character&>(*unit); enemy.OwnerGukey().IsEmpty())
        enemy.SetOwnerGukey(missionInfo->opponentGukey);
    }
    BringHealthOfEnemies();
  }
  std::int32_t serial = 0;
  for (BattleEntity* unit : allCharacters) unit->serial = serial++;
  // With a visualizer attached, beginStage is left to be called from elsewhere.
  if (!visualizerAttached) beginStage();
}

// Fractions are matched by position in the team, and units past the end of the list keep their
// health. Fractions 1 and 0.5 for three enemies change just the second.
void BaseMissionData::BringHealthOfEnemies() {
  std::size_t place = 0;
  for (const auto& unit : opponentTeam->getAllEntities())
    if (place < enemyStartHealthFractions_.size()) BringHealth(*unit, enemyStartHealthFractions_[place++]);
}

// A fraction of 0.25 leaves a unit with 8000 health at 2000. At 0 it is marked Dead directly,
// without going through killCharacter.
void BaseMissionData::BringHealth(BattleEntity& unit, float fraction) {
  if (fraction >= 1) return;
  unit.maxHPOnMissionBegin = false;
  unit.SetCurrentHP(fraction * unit.getStatValue(StatType::HP));
  if (unit.HP() <= 0) unit.Dead = true;
}

}  // namespace corvane
