/*
 * Sets up a battle and shuts it down. The constructor copies its tuning values from the game data
 * current at that moment, so they stay fixed for the battle, while its memory belongs to the
 * MissionInfo it holds.
 */
#include "battle/flow/MissionInstance.h"

#include "battle/flow/BattleDetailTracker.h"
#include "battle/flow/MissionInfo.h"
#include "battle/units/BattleEntity.h"
#include "gamedata/GameData.h"

namespace corvane {

namespace {

bool EndsByEnrage(MissionType type) {
  return type == MissionType::Arena || type == MissionType::FriendlyBattle || type == MissionType::GuildWarPvP ||
         type == MissionType::GuildWar2PvP || type == MissionType::Tournament;
}

}  // namespace

// The empty shared_ptr makes stagehand a non-owning pointer to Nobody(), so it is usable before a
// real one is assigned. Since info has been moved from, later initialisers read missionInfo. The
// member data must stay declared before numbers, which dereferences it.
MissionInstance::MissionInstance(std::shared_ptr<MissionInfo> info, bool simulateCombat, MissionResultCallback onResult)
    : BaseMissionData(std::move(info)),
      stagehand(std::shared_ptr<void>(), &Stagehand::Nobody()),
      data(GameData::CurrentShare()),
      numbers(*data),
      simulateCombat_(simulateCombat),
      onResult_(std::move(onResult)),
      tracker_(std::make_unique<BattleDetailTracker>()),
      secondsPerTurn_(data->gameDefs.GetOr("mission_raid_time_per_turn", 1.5f)),
      timeOut_(data->gameDefs.GetOr("mission_time_out", 180.0f)),
      isBetweenPlayers_(EndsByEnrage(missionInfo->missionType)),
      enrageTurnsStart_(data->gameDefs.GetOr("pvpEnrageCharacterTurnsStart", 120)),
      enrageTurnsRepeat_(data->gameDefs.GetOr("pvpEnrageCharacterTurnsRepeat", 7)),
      tauntIsTold_(data->gameDefs.GetOr("floaty_text_taunted_enabled", true)) {}

MissionInstance::~MissionInstance() = default;

BattleMemory& MissionInstance::memory() { return missionInfo->memory; }

BattleEntity* MissionInstance::getCharacterByID(const QxGukey& uniqueID) const {
  for (BattleEntity* unit : allCharacters)
    if (unit->uniqueID == uniqueID) return unit;
  return nullptr;
}

void MissionInstance::Shutdown() {
  // The flag is set first, so a repeated or nested call returns here.
  if (std::exchange(isShutDown_, true)) return;
  state_ = State::Completed;
  stagehand->Shutdown();
}

}  // namespace corvane
