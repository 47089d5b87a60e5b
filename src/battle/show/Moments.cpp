/*
 * Turns the calls that describe a battle step into data for playback. At, When and AtTheEnd return
 * a moment, which is a start condition with a list of steps, and calls on it append steps with
 * values taken from the units at that time. Moments are grouped into one sequence for each unit,
 * while those for the end are kept apart. A moment can open further moments in its group, as hits
 * do that wait for a projectile to arrive. Take finally moves everything into an
 * AnimationSequenceGroup and destroys the moments.
 */
#include "battle/show/Moments.h"

#include <algorithm>

#include "battle/abilities/Ability.h"
#include "battle/abilities/AbilityHitData.h"
#include "battle/effects/CombatEffect.h"
#include "battle/flow/BattleHost.h"
#include "battle/show/events.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Localized.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

// Overwrites both times, so leaving out `delay` sets it to 0. Steps built without this helper keep
// the duration and delay their type starts with.
template <class Step>
Step Timed(float duration, float delay = 0) {
  Step step;
  step.duration = duration;
  step.delay = delay;
  return step;
}

/// The default visuals of a hit.
const VFXDataBlock& DefaultHitVFX() {
  static const VFXDataBlock flash = [] {
    VFXDataBlock block;
    block.name = R"(vfx\vfx_shared\hitflash_01)";
    block.duration = 0.2f;
    block.spawnLocator = Locator::locator_hit;
    return block;
  }();
  return flash;
}

}  // namespace

class Moments::Moment final : public Show {
 public:
  explicit Moment(Moments& group) : group_(group) {}
  AnimationSequenceItem item;

  bool IsSeen() const override { return true; }

  // --- display of a unit ---
  void UpdateHP(const BattleEntity& unit) override {
    EffectSequence_UpdateHP step;
    step.uniqueID = unit.uniqueID;
    step.maxHp = unit.getStatValue(StatType::HP);
    step.dead = unit.Dead;
    step.resurrectable = unit.isResurrectable();
    // A health below zero, such as -30, is recorded as 0, while `dead` is taken from the unit and
    // not derived from this value.
    step.currentHP = std::max(unit.HP(), 0.0f);
    // The counter belongs to the caller and is raised before use, so a last number of 7 gives this
    // step 8 and leaves 8 behind. Groups that share the counter therefore continue one ascending
    // series.
    step.seqNum = ++group_.lastNumber_;
    step.blockedHP = -unit.getStatDamage(StatType::HP);
    Add(std::move(step));
  }
  void UpdateEffects(const BattleEntity& unit, int counter) override {
    constexpr std::int32_t longest = 1000;  // longer effects are permanent and not shown
    EffectSequence_UpdateEffects step;
    step.uniqueID = unit.uniqueID;
    step.counter = counter;
    // Both limits are inclusive: durations 1 and 1000 are kept, 0 and 1001 are left out.
    for (const CombatEffect* effect : unit.Effects())
      if (effect->duration >= 1 && effect->duration <= longest) step.effects.emplace_back(*effect);
    Add(std::move(step));
  }
  void UpdateAttackOrder(const BattleEntity& unit) override {
    EffectSequence_UpdateAttackOrder step;
    step.uniqueID = unit.uniqueID;
    step.attackOrder = TruncateToInt32(unit.getStatValue(StatType::AttackOrder));
    step.initiative = unit.getStatValue(StatType::Initiative);
    Add(std::move(step));
  }
  void SelectCharacter(const BattleEntity& unit) override {
    EffectSequence_SelectCharacter step;
    step.uniqueID = unit.uniqueID;
    // One entry for each ability in the unit's own order, so the position identifies the ability.
    for (const auto& ability : unit.Abilities) step.abilityCooldowns.push_back(ability->cooldownRemaining);
    Add(std::move(step));
  }
  void FloatyText(const BattleEntity& over, FloatyTextType type, std::string_view key, std::int64_t number,
                  float offset) override {
    Say(over, type, Localized(std::string(key), {number}), offset);
  }
  void StatText(const BattleEntity& over, std::string_view key, float amount, StatType stat) override {
    const std::string name = Localized("statname_" + std::string(convertToString(stat, statTypeMembers)));
    Say(over, FloatyTextType::Status, Localized(std::string(key), {amount, name}), 0);
  }

  // --- figures ---
  void PlayAnimation(const BattleEntity& unit, std::string_view name, float delay) override {
    auto step = Timed<EffectSequence_PlayAnimation>(0, delay);
    step.charUniqueID = unit.uniqueID;
    step.animName = name;
    Add(std::move(step));
  }
  void PlayHitSequence(const BattleEntity& unit) override {
    EffectSequence_PlayHitSequence step;
    step.uniqueID = unit.uniqueID;
    Add(std::move(step));
  }
  void SetStunned(const BattleEntity& unit, bool isStunned) override {
    EffectSequence_SetStunned step;
    step.charUniqueID = unit.uniqueID;
    step.isStunned = isStunned;
    Add(std::move(step));
  }
  void Face(const BattleEntity& who, const BattleEntity& whom) override {
    EffectSequence_FaceCharacter step;
    step.characterToRotate = who.uniqueID;
    step.characterToFace = whom.uniqueID;
    Add(std::move(step));
  }
  void Face(const BattleEntity& who, WorldPointTargetType point) override {
    EffectSequence_FaceWorldPoint step;
    step.characterToRotate = who.uniqueID;
    step.targetWorldPoint = worldPointTypeFromWorldPointTargetType(point, who);
    Add(std::move(step));
  }
  void ResetFacing(const BattleEntity& unit) override {
    EffectSequence_ResetFacing step;
    step.characterToRotate = unit.uniqueID;
    Add(std::move(step));
  }
  void Approach(const BattleEntity& who, const BattleEntity& whom, std::string_view animation, float part) override {
    EffectSequence_ApproachTarget step;
    step.charToMove = who.uniqueID;
    step.destinationCharacter = whom.uniqueID;
    step.whatAnim = animation;
    step.approachPerc = part;
    Add(std::move(step));
  }
  void MoveToRoot(const BattleEntity& unit, float seconds) override {
    auto step = Timed<EffectSequence_MoveCharacterToRoot>(seconds);
    step.charToMove = unit.uniqueID;
    Add(std::move(step));
  }
  void Kill(const BattleEntity& unit, float delay) override {
    auto step = Timed<EffectSequence_KillCharacter>(EffectSequence_KillCharacter::FADE_TIME, delay);
    step.uniqueID = unit.uniqueID;
    Add(std::move(step));
  }
  void ResurrectCharacter(const BattleEntity& unit, float delay) override {
    auto step = Timed<EffectSequence_ResurrectCharacter>(EffectSequence_ResurrectCharacter::FADE_TIME, delay);
    step.uniqueID = unit.uniqueID;
    Add(std::move(step));
  }

  // --- effects, sounds and cameras ---
  void Play(const BattleEntity& attacker, const BattleEntity& target, const FXBaseDataBlock& block) override {
    if (const auto* projectile = dynamic_cast<const ProjectileVFXDataBlock*>(&block))
      return Launch(attacker, target, *projectile, projectile->hitEventToFire);
    if (const auto* beam = dynamic_cast<const BeamVFXDataBlock*>(&block)) {
      auto step = Timed<EffectSequence_SingleTargetBeam>(beam->duration, beam->delay);
      step.attackerUniqueID = attacker.uniqueID;
      step.targetUniqueID = target.uniqueID;
      step.beamFXData = *beam;
      return Add(std::move(step));
    }
    // The factory may return nothing for a block; then no step is added.
    if (auto step = factoryFromData(attacker.uniqueID, target.uniqueID, block)) Add(std::move(*step));
  }
  // Each hit runs in three stages: launch effects on the attacker, flying effects towards the
  // target, and impact effects. With at least one projectile, the impact goes into a new moment
  // that waits for the arrival event; otherwise it joins this moment. For example, a hit with two
  // projectiles and `ownEvents` gives both the same new id, and its impact moment waits for that
  // id.
  void PlayHits(std::span<const std::shared_ptr<const AbilityHitData>> hits, const BattleEntity& attacker,
                const BattleEntity& target, bool ownEvents) override {
    for (const auto& hit : hits) {
      for (const auto& block : hit->LaunchVFXData) Play(attacker, attacker, *block);
      std::string arrival;
      for (const auto& block : hit->Flying())
        if (const auto* projectile = dynamic_cast<const ProjectileVFXDataBlock*>(block.get())) {
          // Chosen at the first projectile of the hit and shared by the others. New ids keep hits
          // apart that would otherwise wait for the same event name.
          if (arrival.empty()) arrival = ownEvents ? QxGukey::NewRandom().ToString() : projectile->hitEventToFire;
          Launch(attacker, target, *projectile, arrival);
        } else {
          Play(attacker, target, *block);
        }
      // When may grow the vector that holds this moment, but moments are allocated separately, so
      // `*this` stays where it is.
      Show& impact = arrival.empty() ? *this : group_.When(arrival, attacker, 0);
      for (const auto& block : hit->HitFXData) impact.Play(attacker, target, *block);
      // A hit within the same team that has no impact effects gets no substitute.
      if (hit->HitFXData.empty() && !BattleEntity::IsSameTeam(attacker.teamType, target.teamType))
        impact.PlayDefaultHit(attacker, target);
    }
  }
  void PlayDefaultHit(const BattleEntity& attacker, const BattleEntity& target) override {
    // Low-quality devices skip just this fallback; effects given by the hit data do not pass this
    // check.
    if (!BattleHost::Current().IsLowQualityDevice()) Play(attacker, target, DefaultHitVFX());
  }
  void ActionCamera(const BattleEntity& attacker, const BattleEntity& target, std::span<const QxGukey> others,
                    std::string_view sequence) override {
    auto step = Timed<EffectSequence_ActionCameraSequence>(EffectSequence_ActionCameraSequence::longest);
    step.attackerUniqueID = attacker.uniqueID;
    step.targetUniqueID = target.uniqueID;
    step.otherTargetsUniqueID.assign(others.begin(), others.end());
    step.sequenceIdent = sequence;
    Add(std::move(step));
  }

 protected:
  void FireLater(std::shared_ptr<const EventManagerEvent> event) override {
    EffectSequence_FireEvent step;
    step.msg = std::move(event);
    Add(std::move(step));
  }

 private:
  void Add(EffectStep step) { item.effects.push_back(std::move(step)); }
  // Floating text is sent as a message through FireLater and so becomes a step like the others,
  // with its text already localized.
  void Say(const BattleEntity& over, FloatyTextType type, std::string text, float offset) {
    const auto message = std::make_shared<FloatyTextMessage>();
    message->uniqueID = over.uniqueID;
    message->text = std::move(text);
    message->floatyTextType = type;
    message->offset = offset;
    FireLater(message);
  }
  void Launch(const BattleEntity& attacker, const BattleEntity& target, const ProjectileVFXDataBlock& block,
              const std::string& arrival) {
    auto step = Timed<EffectSequence_LaunchProjectile>(block.duration);
    step.attackerUniqueID = attacker.uniqueID;
    step.targetUniqueID = target.uniqueID;
    step.approachPerc = block.approachperc;
    step.vfxData = block;
    // Changes the copy in the step, so the caller's block keeps its own event.
    step.vfxData.hitEventToFire = arrival;
    Add(std::move(step));
  }

  Moments& group_;
};

Moments::Moments(std::int32_t& lastNumber, float playbackSpeed)
    : lastNumber_(lastNumber), playbackSpeed_(playbackSpeed) {}
// Defined here because destroying the unique_ptr needs the complete Moment, which the header only
// declares.
Moments::~Moments() = default;

// Adds a sequence at the first use of an id. The reference holds only until the next addition,
// which can move the sequences; the moments inside stay in place.
Moments::Sequence& Moments::Of(const QxGukey& uniqueID) {
  const auto found = std::ranges::find(sequences_, uniqueID, &Sequence::uniqueID);
  return found != sequences_.end() ? *found : sequences_.emplace_back(Sequence{uniqueID, {}});
}

// Calls with the same unit and time share a moment: two calls with 0.5 return the same object, and
// their steps form one list. Times are compared exactly, and event moments are skipped. Without a
// unit, the sequence of the default id is used. New moments are appended in the order of the
// calls, not sorted by time.
Show& Moments::At(const BattleEntity* unit, float seconds) {
  auto& moments = Of(unit ? unit->uniqueID : QxGukey()).moments;
  for (const auto& moment : moments)
    if (const auto* time = std::get_if<AnimationSequenceItem_WaitForTime>(&moment->item.when);
        time && time->elapsedTimeMarker == seconds)
      return *moment;
  Moment& moment = *moments.emplace_back(std::make_unique<Moment>(*this));
  moment.item.when = AnimationSequenceItem_WaitForTime{seconds};
  return moment;
}

// Unlike At, this creates a new moment each time, even for the same event and unit.
Show& Moments::When(std::string_view event, const BattleEntity& unit, int count) {
  Moment& moment = *Of(unit.uniqueID).moments.emplace_back(std::make_unique<Moment>(*this));
  moment.item.when = AnimationSequenceItem_WaitForEvent{std::string(event), unit.uniqueID, count};
  return moment;
}

// Each call opens a sequence of its own with a default id, so even equal times are not merged.
Show& Moments::AtTheEnd(float seconds) {
  Moment& moment = *end_.emplace_back().moments.emplace_back(std::make_unique<Moment>(*this));
  moment.item.when = AnimationSequenceItem_WaitForTime{seconds};
  return moment;
}

void Moments::PlayAtNormalSpeed() {
  const auto& settings = GameData::Current().autoplaySettings;
  const auto normal = settings.find(AutoplaySpeedSettings::Normal);
  // Speed 1 applies if the settings have no entry for Normal.
  playbackSpeed_ = normal == settings.end() ? 1 : normal->second.mult;
}

std::vector<AnimationSequence> Moments::Take(std::vector<Sequence>& sequences) {
  std::vector<AnimationSequence> taken;
  for (Sequence& sequence : sequences) {
    AnimationSequence& made = taken.emplace_back(AnimationSequence{sequence.uniqueID, {}});
    // A moment that received no steps is still passed on with its condition.
    for (const auto& moment : sequence.moments) made.items.push_back(std::move(moment->item));
  }
  // Destroys the moments, so a Show from At, When or AtTheEnd must not be used after this.
  sequences.clear();
  return taken;
}

std::shared_ptr<AnimationSequenceGroup> Moments::Take() {
  auto group = std::make_shared<AnimationSequenceGroup>();
  group->sequences = Take(sequences_);
  group->completeSequences = Take(end_);
  group->scriptCompleteDelegate = std::move(onShown_);
  group->desiredPlaybackSpeed = playbackSpeed_;
  return group;
}

}  // namespace corvane
