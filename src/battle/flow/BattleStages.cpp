// The start of a battle, its stages and its end.
#include "account/Team.h"
#include "account/events.h"
#include "battle/abilities/Ability.h"
#include "battle/abilities/AbilityActivationRestriction.h"
#include "battle/effects/CombatEffect.h"
#include "battle/flow/BattleDetailTracker.h"
#include "battle/flow/BattleHost.h"
#include "battle/flow/BattleTrace.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/flow/events.h"
#include "battle/units/Character.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "protocol/account.h"

namespace corvane {

namespace {

/// Loads the equipment of the player's own heroes in the team.
void LoadEquipmentOfPlayersHeroes(const Team& team, std::function<void()> onLoaded) {
  std::vector<std::shared_ptr<Character>> heroes;
  for (const auto& unit : team.getAllEntities())
    if (auto hero = std::static_pointer_cast<Character>(unit); !hero->HasLoadedEquipment())
      if (!hero->NotOwnedByLocalPlayer()) heroes.push_back(std::move(hero));
  if (heroes.empty()) return onLoaded();
  Character::LoadEquipmentIfNeeded(std::move(heroes), std::move(onLoaded));
}

bool IsGuildWar(MissionType type) {
  return type == MissionType::GuildWarPvE || type == MissionType::GuildWarPvP || type == MissionType::GuildWar2PvE ||
         type == MissionType::GuildWar2PvP;
}

}  // namespace

void MissionInstance::beginMission(const HealthFractions& ofHeroes, std::vector<float> ofEnemies) {
  BattleTrace::Load();
  playerTeam = missionInfo->primaryTeam;
  enemyStartHealthFractions_ = std::move(ofEnemies);
  BattleHost::Current().LoadCommanderSkills(
      missionInfo->opponentGukey, Bound(this, [this, ofHeroes] {
        LoadEquipmentOfPlayersHeroes(*playerTeam, Bound(this, [this, ofHeroes] { BeginWithTeam(ofHeroes); }));
      }));
}

void MissionInstance::BeginWithTeam(const HealthFractions& ofHeroes) {
  for (const auto& unit : playerTeam->getAllEntities()) BeginMissionFor(*unit);
  // Afterwards, because passives of other units may increase and restore their health.
  for (const auto& unit : playerTeam->getAllEntities())
    if (const auto brought = ofHeroes.find(unit->uniqueID); brought != ofHeroes.end())
      BringHealth(*unit, brought->second);
  applyPerksToTeam(*playerTeam, missionInfo->playerTeamPerkManager);
  isPrepared_ = true;
  QueueAnimationGroup();
  preStageBegin();
}

void MissionInstance::BeginMissionFor(BattleEntity& unit) {
  unit.MissionBegin(*this, AreaRestriction::MissionOnly, *getTeam(unit.teamType), group().At(&unit));
  for (const auto& ability : unit.Abilities) ability->cooldownRemaining = ability->initialCooldown;
}

void MissionInstance::applyPerksToTeam(const Team& team, const PerkManager& perks) {
  if (!IsGuildWar(missionInfo->missionType)) return;
  using enum QxAccount_PerkType;
  const std::pair<EffectType, float> boosts[] = {
      {EffectType::PassiveCritBuff, perks.getPerkData(GuildWar_CritBoost)},
      {EffectType::PassiveSpeedBuff, perks.getPerkData(GuildWar_SpeedBoost)},
      {EffectType::PassiveAllDamageBuff,
       perks.getPerkData(GuildWar_DamageBoost) + perks.getPerkData(GuildWar_HomeNodeDamageBoost)},
      {EffectType::PassiveAllDamageReduction,
       perks.getPerkData(GuildWar_DefenseBoost) + perks.getPerkData(GuildWar_HomeNodeDefenseBoost)}};
  for (const auto& unit : team.getAllEntities())
    for (const auto& [type, boost] : boosts)
      if (boost > 0)
        unit->AppendEffect(
            CombatEffect::factory(*this, nullptr, *unit, {.type = type, .duration = 999, .data1 = boost}));
}

void MissionInstance::preStageBegin() {
  autoPlayTargettedCharacter = nullptr;
  BaseMissionData::preStageBegin();
}

void MissionInstance::beginStage() {
  if (BattleTrace::attacks)
    BattleTrace::Say({"------------------- Begin Stage ", currentStage_ + 1, " -----------------"});
  tracker_->StageInit(std::array{playerTeam, opponentTeam});
  group_ = stagehand->NewGroup();
  group().At(nullptr).Fire<StageBeginMessage>(currentStage_ + 1);

  if (opponentTeam) {
    applyPerksToTeam(*opponentTeam, missionInfo->opponentTeamPerkManager);
    const std::int32_t rank =
        missionInfo->missionType == MissionType::PathOfTheAncients ? BattleHost::Current().PathOfTheAncientsRank() : 0;
    for (const auto& unit : opponentTeam->getAllEntities()) {
      if (rank > 0) unit->Rank = rank;
      if (!unit->Dead) BeginMissionFor(*unit);
    }
    BringHealthOfEnemies();  // again, for the same reason as for the heroes
  }
  for (BattleEntity* unit : allCharacters)
    unit->SetStatBaseValue(StatType::Initiative, unit->getStatValue(StatType::Speed));
  for (const StageBeginPhase phase : {StageBeginPhase::NeutralBuffs, StageBeginPhase::Buffs, StageBeginPhase::Debuffs})
    for (BattleEntity* unit : allCharacters)
      unit->StageBegin(*this, currentStage_ + 1, AreaRestriction::MissionOnly, group().At(unit), phase);
  for (BattleEntity* unit : allCharacters) {
    Show& show = group().At(unit, 0.5f);
    unit->EffectsDirty(*this, show);
    show.UpdateHP(*unit);
  }
  QueueAnimationGroup();
  nextCharacterAllowed_ = true;
  EventManager::Fire(TutorialSignal(TutorialSignal::Kind::StageStart));
}

/// If both teams are dead, the player has lost.
bool MissionInstance::IsATeamDead(bool& won) const {
  won = false;
  const auto lives = [](const auto& unit) { return unit->HP() > 0; };
  const auto& heroes = playerTeam->getAllEntities();
  if (std::none_of(heroes.begin(), heroes.end(), lives)) return true;

  bool hasBoss = false;
  bool bossLives = false;
  bool anyLives = false;
  if (opponentTeam)
    for (const auto& unit : opponentTeam->getAllEntities()) {
      hasBoss |= unit->IsBoss;
      bossLives |= unit->IsBoss && !unit->Dead;
      anyLives |= !unit->Dead;
    }
  return won = !anyLives || (hasBoss && !bossLives);
}

void MissionInstance::endStage(bool completed, bool quit) {
  if (BattleTrace::attacks) BattleTrace::Say({"endStage completed is ", completed ? "True" : "False"});
  tracker_->StageReport();
  if (visualizerAttached) EventManager::Fire(ClearAnimationGroupCallbacksMessage());
  acceptingUserClicks_ = false;
  nextCharacterAllowed_ = false;
  currentlyActiveEntity = nullptr;
  specialActions_.clear();

  if (completed) {
    const bool isLast = isFinalStage();
    ++currentStage_;
    EventManager::Fire(TutorialSignal(TutorialSignal::Kind::StageWin));
    if (!isLast) return MoveToNextStage();
  }
  state_ = State::PendingEnd;  // giving up now must not end the battle again
  const MissionType type = missionInfo->missionType;
  if (!simulateCombat_ && (type == MissionType::FriendlyBattle || type == MissionType::TestBattle))
    return EndFriendlyBattle(completed);
  if (completed || !visualizerAttached) return sendBattleComplete(completed);
  group().At(nullptr, 0.5f).Fire<ShowGameOverScreenMessage>(quit);
  QueueAnimationGroup();
}

void MissionInstance::MoveToNextStage() {
  const MissionStage& stage = missionInfo->stages[static_cast<std::size_t>(currentStage_)];
  const bool buffsStay = data->gameDefs.GetOr("allow_buffs_through_stages", false);
  for (const auto& unit : playerTeam->getAllEntities()) {
    if (stage.clearEffects) unit->ClearEffects(*this, group().At(nullptr, 0.5f), buffsStay);
    if (stage.partyHealPerc > 0 && !unit->Dead)
      unit->HealDamageWithBattleReport(*this, unit->getStatValue(StatType::HP) * stage.partyHealPerc, nullptr,
                                       "End of Stage Heal", group().At(unit.get()), true, false);
  }
  group().AtTheEnd(0.5f).Fire<StageCompleteMessage>();
  QueueAnimationGroup();
  if (!visualizerAttached) preStageBegin();  // otherwise the battle screen calls it after moving to the stage
}

void MissionInstance::quitMission() {
  if (state_ != State::Active) return;
  group_ = stagehand->NewGroup();
  autoPlayState = AutoplayState::Off;
  endStage(false, true);
}

void MissionInstance::continueMission() {
  state_ = State::Active;
  tracker_->StageInit(std::array{playerTeam, opponentTeam});
  ++continueCount_;
  group_ = stagehand->NewGroup();
  for (const auto& unit : playerTeam->getAllEntities()) {
    Show& show = group().At(nullptr);
    unit->Respawn(*this, show);
    show.ResurrectCharacter(*unit);
    show.UpdateHP(*unit);
    unit->EffectsDirty(*this, show);
    for (const auto& ability : unit->Abilities) ability->cooldownRemaining = 0;
  }
  QueueAnimationGroup();
  activateNextCharacter();
}

void MissionInstance::LogDebugWin() {
  Logger::Error("debugwin", Logger::LocalAndRemote, {{"missionName", missionInfo->missionName}});
  EventManager::Fire(DebugWinEvent());
}

void MissionInstance::instantWinStage() {
  LogDebugWin();
  debugWon_ = true;
  if (!BattleHost::Current().InstantCompletionIsOn() || !opponentTeam) return;
  for (const auto& unit : opponentTeam->getAllEntities()) {
    unit->SetCurrentHP(0);
    unit->Dead = true;
  }
  if (acceptingUserClicks_) activateNextCharacter();
}

void MissionInstance::instantWinBattle(bool allowOverride) {
  if (BattleHost::Current().IntroTutorialsCompleted()) LogDebugWin();
  if (!allowOverride) {
    if (!BattleHost::Current().InstantCompletionIsOn()) return;
    debugWon_ = true;
  }
  autoPlayState = AutoplayState::Off;
  instantCompleteRequested_ = visualizerAttached;
  while (currentStage_ + 1 < static_cast<std::int32_t>(missionInfo->stages.size())) {
    ++currentStage_;
    EventManager::Fire(TutorialSignal(TutorialSignal::Kind::StageWin));
  }
  endStage(true, false);
}

void MissionInstance::sendBattleComplete(bool won) {
  if (BattleTrace::attacks) BattleTrace::Say({"Mission complete!"});
  if (won) missionResult = QxMission_MissionResult::Victory;
  stagehand->SetPlayerWon(won);
  if (visualizerAttached) EventManager::Fire(PreBattleCompleteMessage(*this));
  LoadEquipmentOfPlayersHeroes(*playerTeam, Bound(this, [this] { finalizeBattleComplete(); }));
}

float MissionInstance::GetProgress() const {
  const auto stages = static_cast<float>(std::max<std::size_t>(missionInfo->stages.size(), 1));
  const auto done = static_cast<float>(currentStage_);
  if (done == stages) return 1;
  if (!opponentTeam) {
    Logger::Error("GetProgress: opponent team is null", Logger::LocalAndRemote);
    return 0;
  }
  const auto& enemies = opponentTeam->getAllEntities();
  const auto fallen = std::count_if(enemies.begin(), enemies.end(), [](const auto& unit) { return unit->HP() <= 0; });
  const float ofStage =
      enemies.empty() ? 0 : static_cast<float>(fallen) / (stages * static_cast<float>(enemies.size()));
  return ofStage + done / stages;
}

}  // namespace corvane
