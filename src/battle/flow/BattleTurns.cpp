// The turns of a battle: which unit acts next, who controls it, and the cost of its action.
#include <chrono>

#include "account/Team.h"
#include "battle/abilities/Ability.h"
#include "battle/effects/CombatEffect.h"
#include "battle/effects/EffectQueries.h"
#include "battle/flow/BattleHost.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/flow/events.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "battle/units/HeroAIManager.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"

namespace corvane {

namespace {

using Clock = std::chrono::steady_clock;

// Stands for "no unit gains initiative". As the largest number it gives way to the first real
// count of steps in std::min.
constexpr std::int32_t never = std::numeric_limits<std::int32_t>::max();

/// Marks extra actions, which cost no initiative and do not end the unit's turn.
const EffectTypes& BonusMarkers() {
  static const EffectTypes types{EffectType::CounterAttacking, EffectType::FreeAttacking, EffectType::RevengeAttacking};
  return types;
}

/// Units with one of these effects cannot choose their action.
const EffectTypes& ForcedActions() {
  static const EffectTypes types{EffectType::Confuse, EffectType::ConfuseEmpowered, EffectType::Provoke,
                                 EffectType::ProvokeEmpowered, EffectType::Berserk};
  return types;
}

/// Decides whether `a` acts before `b` if both have the same initiative.
bool GoesFirst(const BattleEntity& a, const BattleEntity& b) {
  // Compares the current speed first, then the base speed, so a speed buff decides before the
  // unit's own value does.
  if (const float left = a.getStatValue(StatType::Speed), right = b.getStatValue(StatType::Speed); left != right)
    return left > right;
  if (const float left = a.getBaseValue(StatType::Speed, false, true),
      right = b.getBaseValue(StatType::Speed, false, true);
      left != right)
    return left > right;
  if (a.Stars != b.Stars) return a.Stars > b.Stars;
  if (a.Level() != b.Level()) return a.Level() > b.Level();
  // The lower serial decides between units that are equal in everything else, so the result does
  // not depend on their places in the list.
  return a.serial < b.serial;
}

}  // namespace

// With a visualizer, later turns are started by the callback from GoOnWhenShown(). Without one,
// each tick simulates as many turns as fit into a slice of time.
void MissionInstance::tick() {
  if (combatIsPaused_) return;
  if (state_ == State::Active && nextCharacterAllowed_) {
    if (visualizerAttached) {
      activateNextCharacter();
      if (countsTowardsDuration_) duration_ += secondsPerTurn_;
    } else {
      SimulateTurns();
    }
  }
  // Makes up for a turn that was requested during a pause. StartTurn() sets isHeldUp_ when it
  // meets the pause and clears it on this second attempt.
  if (isHeldUp_) activateNextCharacter();
}

// Runs turns until the time slice is used up, the battle ends or a unit waits for the player,
// which leaves nextCharacterAllowed_ false. The clock is read after a turn, so at least one step
// is made per call and a long turn can exceed the slice.
void MissionInstance::SimulateTurns() {
  const auto end = Clock::now() + std::chrono::milliseconds(BattleHost::Current().IsWaitingForSimulations()
                                                                ? LOADING_SCREEN_SIM_DURATION_IN_MS
                                                                : SIM_DURATION_IN_MS);
  try {
    do {
      // The limit applies to counted battle time, not to real time. With a limit of 10 and 4
      // seconds per turn, three turns run (4, 8, 12) and the next check finds 12 > 10.
      if (duration_ > timeOut_) return TimeOut();
      if (countsTowardsDuration_) duration_ += secondsPerTurn_;
      activateNextCharacter();
    } while (nextCharacterAllowed_ && state_ == State::Active && Clock::now() < end);
  } catch (const std::exception& error) {
    // An exception ends only this battle, with the result Error, and does not leave tick().
    Logger::Exception(error, "MissionInstance exception", Logger::LocalAndRemote,
                      {{"missionXml", missionInfo->missionXMLFilename}, {"team", playerTeam->ToDebugString()}});
    missionResult = QxMission_MissionResult::Error;
    quitMission();
  }
}

void MissionInstance::TimeOut() {
  const auto names = [this](TeamType team) {
    std::string text;
    for (const BattleEntity* unit : getEntitiesFromTeam(team, false, true)) text.append(unit->XmlName()) += ' ';
    return text;
  };
  Logger::Error("MissionInstance Timeout", Logger::LocalAndRemote,
                {{"mission", missionInfo->missionXMLFilename},
                 {"progress", std::to_string(GetProgress())},
                 {"stage", std::to_string(currentStage_)},
                 {"tickError", "mission timeout"},
                 {"heroes", names(TeamType::Player)},
                 {"enemies", names(TeamType::Opponent)},
                 {"duration", std::to_string(duration_)}});
  missionResult = QxMission_MissionResult::Timeout;
  stagehand->StopRecording();
  quitMission();
}

// Repeats StartTurn() until it reports that a turn began or that the battle has to wait. Without a
// visualizer it stops after one empty attempt and sets nextCharacterAllowed_ itself, because
// StartTurn() has cleared it and no deactivateCurrentCharacter() follows to set it again.
void MissionInstance::activateNextCharacter() {
  while (StartTurn()) {
    if (visualizerAttached) continue;
    nextCharacterAllowed_ = true;  // the next tick continues, so that time limits are checked in between
    return;
  }
}

/// Returns true if nothing happened, so that the next turn can start at once.
bool MissionInstance::StartTurn() {
  isHeldUp_ = combatIsPaused_;
  if (isHeldUp_) return false;
  ReleaseAllPacketsToPool();
  // The request is used up even if the battle is no longer active, as std::exchange runs before
  // the state is tested.
  if (std::exchange(instantCompleteRequested_, false) || state_ != State::Active) return false;
  countsTowardsDuration_ = true;
  // Closed until the turn is over. Without a visualizer deactivateCurrentCharacter() opens it
  // again; with one, the callback of the shown group starts the next turn.
  nextCharacterAllowed_ = false;
  specialAction = {};
  group_ = stagehand->NewGroup();

  const auto isResurrection = [](const SpecialAction& action) {
    return action.actionType == SpecialActionType::DelayedResurrection;
  };
  bool won = false;
  // A pending delayed resurrection postpones this check, since a team without living units may
  // still get one back.
  if (std::none_of(specialActions_.begin(), specialActions_.end(), isResurrection) && IsATeamDead(won)) {
    endStage(won, false);
    return false;
  }

  // Queued special actions go before the order by initiative.
  BattleEntity* actor = specialActions_.empty() ? NextByInitiative() : TakeSpecialAction();
  if (!actor) return true;
  BeginTurn(*actor);
  return false;
}

// Advances time by the fewest whole steps that bring a unit to the threshold, then sorts all units
// and returns the first living one. Example: A lacks 300 and gains 100 per step, B lacks 500 and
// gains 120. A needs 3 steps and B needs 5 (4.17 rounded up), so both advance by 3 and A reaches
// the threshold.
BattleEntity* MissionInstance::NextByInitiative() {
  specialActionsInARow_ = 0;
  Show& show = group().At(nullptr);
  std::int32_t steps = never;
  for (BattleEntity* unit : allCharacters) {
    if (unit->Dead) continue;
    const float missing = TURN_GO_THRESHOLD - unit->getStatValue(StatType::Initiative);
    // A unit that is already at the threshold acts without any time passing, so nobody gains
    // initiative.
    if (missing <= 0) {
      steps = 0;
      break;
    }
    if (const float rate = unit->CheckInit(*this, 1, show); rate > 0)
      steps = std::min(steps, TruncateToInt32(std::ceil(missing / rate)));
  }
  // If no living unit gains initiative, steps is still `never`. Nobody advances then, and the
  // living unit with the highest initiative acts below the threshold.
  if (steps > 0 && steps != never)
    for (BattleEntity* unit : allCharacters)
      if (!unit->Dead) unit->AddInitiative(unit->CheckInit(*this, static_cast<float>(steps), show));

  // The list is nearly sorted since the last turn.
  turnOrder_.clear();
  // Insertion sort from the back: a unit moves forward until the one before it has more initiative
  // or wins the tie in GoesFirst(). Dead units are sorted too, so that turnOrder_ has an entry for
  // each place in allCharacters.
  for (BattleEntity* unit : allCharacters) {
    const Place place{unit->getStatValue(StatType::Initiative), unit};
    auto at = turnOrder_.end();
    while (at != turnOrder_.begin()) {
      const Place& before = *(at - 1);
      if (before.value > place.value || (before.value == place.value && GoesFirst(*before.unit, *unit))) break;
      --at;
    }
    turnOrder_.insert(at, place);
  }
  BattleEntity* actor = nullptr;
  float order = 0;
  for (std::size_t i = 0; i < turnOrder_.size(); ++i) {
    // Writes the order back as the starting point of the next sort. Dead units keep a place but
    // get no number: for A, dead B and C, A gets 0 and C gets 1.
    BattleEntity* unit = allCharacters[i] = turnOrder_[i].unit;
    if (unit->Dead) continue;
    if (!actor) actor = unit;
    unit->SetStatBaseValue(StatType::AttackOrder, order++);
    show.UpdateAttackOrder(*unit);
  }
  return actor;
}

// Has three outcomes: the unit loses its turn, the AI acts at once, or the player is asked and the
// turn stays open until useActiveCharacter() or doAIAction() finishes it.
void MissionInstance::BeginTurn(BattleEntity& actor) {
  characterTurnTaken();
  currentlyActiveEntity = &actor;

  Show& show = group().At(&actor);
  if (!actor.selfTurnBegin(*this, *getTeam(actor.teamType), show)) {
    // The start of the turn can take the last hit points without marking the unit as dead, so the
    // kill is carried out here, with no attacker.
    if (!actor.Dead && actor.HP() <= 0) {
      AttackRecord record(&actor, nullptr, &actor);
      killCharacter(actor, nullptr, show, &record);
    }
    deactivateCurrentCharacter(false);
    if (!actor.IsStunnedOrAsleep()) show.PlayAnimation(actor, "idle");
    group().AtTheEnd(0.5f);
    GoOnWhenShown();
    return QueueAnimationGroup();
  }

  const bool isPlayers = actor.teamType == TeamType::Player;
  // FreeAttacking is not part of this test, so a unit with a free attack is still shown as
  // selected.
  if (!actor.hasEffectOfType(EffectType::CounterAttacking) && !actor.hasEffectOfType(EffectType::RevengeAttacking))
    show.SelectCharacter(actor);
  show.PlayAnimation(actor, "idle");
  const auto taunts = [](const auto& unit) {
    return unit->hasEffectOfType(EffectType::Taunt) && unit->HP() > 0 && !unit->IsStunnedOrAsleep();
  };
  const auto& others = getTeam(isPlayers ? TeamType::Opponent : TeamType::Player)->getAllEntities();
  if (tauntIsTold_ && std::any_of(others.begin(), others.end(), taunts))
    show.FloatyText(actor, FloatyTextType::Status, "taunted_floaty_text");

  // Extra and forced actions are left to the AI even for the player's units. So is a turn in which
  // no ability has a target, as the player would have nothing to click.
  if (actor.HasEffectOfAnyType(BonusMarkers()) || !isPlayers || autoPlayState == AutoplayState::Active ||
      actor.HasEffectOfAnyType(ForcedActions()) || !HasTargetForPlayer(actor))
    return doAIAction();

  acceptingUserClicks_ = true;
  // The list of abilities cannot be empty here, because HasTargetForPlayer() has found a usable
  // one.
  show.Fire<CharacterRequestUseAbilityMessage>(actor.uniqueID, actor.Abilities.front()->indexID);
  show.Fire<ToggleAbilityHUD>(true);
  QueueAnimationGroup();
}

/// Whether the player could use any of the unit's abilities. The first one is always on offer.
bool MissionInstance::HasTargetForPlayer(const BattleEntity& actor) {
  return std::ranges::any_of(actor.Abilities, [&](const auto& ability) {
    const bool canBeChosen = ability == actor.Abilities.front() || (ability->isSelectable() && !actor.IsSilenced);
    return canBeChosen && !ability->TargetsForPlayer(*this).empty();
  });
}

// Chooses and carries out the whole action of the active unit. It is also called in the middle of
// a turn when autoplay takes over; the first group has been queued by then, and group() creates
// another.
void MissionInstance::doAIAction() {
  if (!currentlyActiveEntity) return;
  acceptingUserClicks_ = false;
  BattleEntity& actor = *currentlyActiveEntity;
  BattleEntity* preferred = autoPlayTargettedCharacter;
  // The target marked by the player guides only the player's own units, and is ignored while it is
  // dead or in stealth.
  if (actor.teamType != TeamType::Player ||
      (preferred && (preferred->Dead || preferred->hasEffectOfType(EffectType::Stealth))))
    preferred = nullptr;

  GoOnWhenShown();
  const auto action = HeroAIManager::ChooseAction(*this, group(), actor, preferred);
  if (action) useAbilityOnTarget(*action->ability, actor, *action->baseTarget);
  // Without an action there is no ability animation to wait for, so the turn ends at once.
  deactivateCurrentCharacter(action.has_value());
  QueueAnimationGroup();
}

void MissionInstance::useActiveCharacter(Ability& ability, BattleEntity& target) {
  if (!acceptingUserClicks_ || !currentlyActiveEntity || state_ != State::Active) return;
  // Cleared before the ability is used, so that a second click in the same turn is ignored.
  acceptingUserClicks_ = false;
  group_ = stagehand->NewGroup();
  useAbilityOnTarget(ability, *currentlyActiveEntity, target);
  GoOnWhenShown();
  deactivateCurrentCharacter(true);
  QueueAnimationGroup();
}

// Plays a change from outside the order of turns in a group of its own. It neither ends the
// current turn nor arranges for the next one.
void MissionInstance::Interfere(const std::function<void(ShowGroup& group)>& change) {
  if (state_ != State::Active) return;
  group_ = stagehand->NewGroup();
  change(group());
  QueueAnimationGroup();
}

void MissionInstance::requestAutoplayToggleMessage() {
  autoPlayState = autoPlayState == AutoplayState::Off ? AutoplayState::Active : AutoplayState::Off;
  // Takes over a turn that is already waiting for the player, which would otherwise stay open
  // until a click.
  if (autoPlayState == AutoplayState::Active && acceptingUserClicks_) doAIAction();
}

void MissionInstance::useAbilityOnTarget(Ability& ability, BattleEntity& attacker, BattleEntity& target) {
  AttackRecord& record = memory().Make<AttackRecord>(&attacker, &ability, &target);
  currentAttackRecord = &record;
  // Set before apply(), so that anything the ability does to cooldowns acts on the new value.
  ability.cooldownRemaining = ability.cooldown();
  Show& show = group().At(nullptr);
  show.Fire<ToggleAbilityHUD>(false);

  // A defender takes the hit only from the other team's units and only while able to act. The
  // record and the message then name the defender, not the guarded unit.
  BattleEntity* struck = &target;
  if (target.teamType != attacker.teamType)
    if (BattleEntity* defender = DefenderOf(target); defender && !defender->Dead && !defender->IsStunnedOrAsleep()) {
      show.FloatyText(target, FloatyTextType::Status, "guarded_floaty_text");
      record.originalTarget = struck = defender;
    }
  show.Fire<AbilityUsedMessage>(ability, attacker, *struck);
  ability.apply(*this, attacker, *struck, record);
}

// Ends the turn of the active unit and pays for its action. The pointer is cleared first, so a
// second call changes no unit.
void MissionInstance::deactivateCurrentCharacter(bool waitForAnimComplete) {
  if (BattleEntity* unit = std::exchange(currentlyActiveEntity, nullptr)) {
    Show& show = waitForAnimComplete ? group().When("animComplete", *unit, 1) : group().At(unit);
    // Must be read before the marker expires below, as the cost of the action depends on it.
    const bool isBonus = unit->HasEffectOfAnyType(BonusMarkers());
    if (isBonus)
      for (CombatEffect* effect : unit->Effects())
        if (BonusMarkers().Has(effect->type)) {
          // Uses up a single marker, so a unit with two of them keeps the other for a further
          // extra action.
          effect->duration = 0;
          break;
        }
    unit->EffectsDirty(*this, show);
    if (!isBonus) {
      const float initiative = unit->getStatValue(StatType::Initiative);
      // A normal turn costs the threshold and keeps the surplus: 1.2 times the threshold leaves
      // 0.2. A forced turn resets to 0, as subtracting would leave a huge rest, or a negative one
      // after a FreeAction at low initiative. Half of FORCED_TURN_INITIATIVE is the limit, so the
      // value need not match exactly.
      const bool wasForced = specialAction.actionType == SpecialActionType::FreeAction ||
                             initiative >= CombatEffect::FORCED_TURN_INITIATIVE / 2;
      unit->SetStatBaseValue(StatType::Initiative, wasForced ? 0 : initiative - TURN_GO_THRESHOLD);
      unit->TurnEnds(*this, show);
    }
  }
  if (!visualizerAttached) nextCharacterAllowed_ = true;
}

// Counts the turn and informs the living units. The loops go by index, so they stay valid if a
// call adds units. The buff comes on multiples of enrageTurnsRepeat_ counted from the start of the
// battle: with a start of 100 and a repeat of 10, turn 100 is still spared and 110 is the first. A
// repeat of 0 turns it off and is tested before the division.
void MissionInstance::characterTurnTaken() {
  ++characterTurnsTaken;
  Show& show = group().At(nullptr);
  for (std::size_t i = 0; i < allCharacters.size(); ++i)
    if (!allCharacters[i]->Dead) allCharacters[i]->generalTurnTaken(*this, show);

  // Battles between players must end, so damage increases from a certain turn on.
  if (!isBetweenPlayers_ || characterTurnsTaken <= enrageTurnsStart_ || enrageTurnsRepeat_ == 0 ||
      characterTurnsTaken % enrageTurnsRepeat_ != 0)
    return;
  static const EffectText notExclusive("exclusive=false");
  for (std::size_t i = 0; i < allCharacters.size(); ++i) {
    BattleEntity& unit = *allCharacters[i];
    if (unit.Dead) continue;
    CombatEffect& effect = CombatEffect::factory(
        *this, &unit, unit, {.type = EffectType::AllDamageBuff, .duration = 999, .str1 = notExclusive});
    // The effect starts only if the unit has accepted it.
    if (unit.addEffect(*this, &unit, effect, show, nullptr)) effect.start(*this, show, nullptr);
  }
}

// Needs no callback without a visualizer, where SimulateTurns() goes on by means of
// nextCharacterAllowed_.
void MissionInstance::GoOnWhenShown() {
  if (visualizerAttached) group().OnShown(Bound(this, [this] { activateNextCharacter(); }));
}

ShowGroup& MissionInstance::group() {
  if (!group_) group_ = stagehand->NewGroup();
  return *group_;
}

// Hands the group over and leaves group_ empty. GoOnWhenShown() has to come before it, since its
// callback would otherwise land in a new group that belongs to no action.
void MissionInstance::QueueAnimationGroup() {
  if (group_) stagehand->Play(std::exchange(group_, nullptr));
}

}  // namespace corvane
