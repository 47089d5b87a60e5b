// Steps that move and animate figures.
#include "battle/units/BattleEntity.h"
#include "battle/units/CharacterXML.h"
#include "battleview/hud/CharacterBillboard.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "battleview/stage/CharacterAnimationController.h"
#include "battleview/stage/events.h"
#include "battleview/steps/RunningStep.h"
#include "engine/space/Puppet.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

/// Returns null if the unit has no animated figure.
engine::Puppet* PuppetOf(const CharacterSpawnController& spawner) {
  return spawner.controller() ? spawner.controller()->Puppet() : nullptr;
}

/// Only plays animations that the figure has, because others would start the general one.
void PlayIfKnown(const CharacterSpawnController& spawner, const char* name) {
  const engine::Puppet* puppet = PuppetOf(spawner);
  if (puppet && puppet->Clips() && puppet->Clips()->clips.contains(name))
    spawner.controller()->playAnimation(name, AnimationSequenceController::playbackSpeed);
}

/// Dead units do not react to further hits.
bool HasFallen(const CharacterSpawnController& spawner) {
  return spawner.controller() && spawner.controller()->IsPlayingAnimation("death");
}

// Other steps wait for the events of an attack, the last one on the way back. Smaller animations must not replace it.
constexpr std::string_view wayBack = "resetToRoot";

bool IsStriking(const CharacterSpawnController& spawner) {
  const engine::Puppet* puppet = PuppetOf(spawner);
  return puppet && puppet->WillRaise(wayBack);
}
bool IsBlow(const CharacterSpawnController& spawner, std::string_view movement) {
  const engine::Puppet* puppet = PuppetOf(spawner);
  return puppet && puppet->Clips() && std::ranges::any_of(puppet->Clips()->Find(movement).events, [](const auto& its) {
           return its.second == wayBack;
         });
}

// --- immediate steps ---

void Do(const EffectSequence_PlayAnimation& step, BaseMissionVisualizer& screen) {
  const Spawner unit = Find(screen, step.charUniqueID);
  if (!unit)
    return Logger::Log("EffectSequence_PlayAnimation could not find spawner for ID " + step.charUniqueID.ToString());
  if (IsBlow(*unit, step.animName) || !(HasFallen(*unit) || IsStriking(*unit)))
    unit->playAnimation(step.animName, AnimationSequenceController::playbackSpeed);
}

void Do(const EffectSequence_PlayHitSequence& step, BaseMissionVisualizer& screen) {
  const Spawner unit = Find(screen, step.uniqueID);
  if (!unit || !unit->character || HasFallen(*unit) || IsStriking(*unit)) return;
  const auto& xml = unit->character->xml;
  unit->playAnimation(xml ? xml->RecoilAnimName : "recoil", AnimationSequenceController::playbackSpeed);
}

void Do(const EffectSequence_SetStunned& step, BaseMissionVisualizer& screen) {
  if (const Spawner unit = Find(screen, step.charUniqueID))
    unit->setStunned(step.isStunned);
  else
    Logger::Log("EffectSequence_SetStunned could not find spawner for ID " + step.charUniqueID.ToString());
}

void Do(const EffectSequence_FaceCharacter& step, BaseMissionVisualizer& screen) {
  const Spawner who = Find(screen, step.characterToRotate), whom = Find(screen, step.characterToFace);
  if (who && whom) who->Spot().SetWorldYaw(engine::Spot::YawBetween(who->rootPos(), whom->Spot().WorldPosition()));
}

void Do(const EffectSequence_FaceWorldPoint& step, BaseMissionVisualizer& screen) {
  if (const Spawner who = Find(screen, step.characterToRotate))
    who->Spot().SetWorldYaw(engine::Spot::YawBetween(who->rootPos(), screen.getWorldPoint(step.targetWorldPoint)));
}

void Do(const EffectSequence_ResetFacing& step, BaseMissionVisualizer& screen) {
  if (const Spawner who = Find(screen, step.characterToRotate)) who->Spot().SetWorldYaw(who->rootYaw());
}

// --- steps with a duration ---

/// Moves a unit in a straight line.
class MoveUnit : public RunningStep {
 public:
  MoveUnit(const EffectSequence& times, BaseMissionVisualizer& screen, const QxGukey& unit)
      : RunningStep(times, screen), unit_(Find(screen, unit)) {}

 protected:
  void Fire() override {
    if (unit_) from_ = unit_->Spot().WorldPosition();
  }
  void Move(float part) override {
    if (unit_) unit_->Spot().SetWorldPosition(from_ + (to_ - from_) * (part * approach_));
  }

  const Spawner unit_;
  engine::Vec3 from_, to_;
  float approach_ = 1;
};

/// Attackers away from their place must not disappear behind others.
void SetInFront(const CharacterSpawnController& unit, bool isInFront) {
  if (unit.controller()) unit.controller()->Object().GetOrAdd<engine::Spot>().order = isInFront;
}

/// Minimum distance between figures, so that they do not cover each other.
constexpr float armsLength = 1.7f;

class ApproachTarget final : public MoveUnit {
 public:
  ApproachTarget(const EffectSequence_ApproachTarget& step, BaseMissionVisualizer& screen)
      : MoveUnit(step, screen, step.charToMove), step_(step) {
    approach_ = step.approachPerc;
  }

 private:
  /// Events of the animation start and end the movement.
  void Begin() override {
    const Spawner target = Find(screen, step_.destinationCharacter);
    if (!unit_ || !target) return End();
    const bool toRoot = target->character && target->character->xml && target->character->xml->ApproachUsesRootPos;
    to_ = toRoot ? target->rootPos() : target->Spot().WorldPosition();
    unit_->Spot().SetWorldYaw(engine::Spot::YawBetween(unit_->rootPos(), to_));
    const engine::Puppet* puppet = PuppetOf(*unit_);
    if (!puppet || !puppet->Clips()) return;
    float begin = -1, complete = -1;
    for (const auto& [time, event] : puppet->Clips()->Find(step_.whatAnim).events) {
      if (event == "approachBegin") begin = time;
      if (event == "approachComplete") complete = time;
    }
    AnimationSequenceController::Trace({"anim timing info is ", std::to_string(begin), " ", std::to_string(complete)});
    if (begin < 0 || complete < begin)
      return AnimationSequenceController::Trace({"ERROR:  missing timing events for animation ", step_.whatAnim, " ",
                                                 unit_->character ? unit_->character->XmlName() : ""});
    delay = begin;
    duration = complete - begin;
  }
  void Fire() override {
    MoveUnit::Fire();
    if (unit_) SetInFront(*unit_, true);
    const engine::Vec3 way = to_ - from_;
    const float length = std::hypot(way.x, way.y, way.z);
    approach_ = std::min(step_.approachPerc, std::max(1 - armsLength / std::max(length, armsLength), 0.0f));
  }

  const EffectSequence_ApproachTarget step_;
};

class MoveToRoot final : public MoveUnit {
 public:
  MoveToRoot(const EffectSequence_MoveCharacterToRoot& step, BaseMissionVisualizer& screen)
      : MoveUnit(step, screen, step.charToMove) {
    if (unit_) to_ = unit_->rootPos();
  }

 private:
  void Complete() override {
    if (!unit_) return;
    unit_->Spot().SetWorldPosition(to_);
    unit_->Spot().SetWorldYaw(unit_->rootYaw());
    SetInFront(*unit_, false);
  }
};

/// Lets a figure fall and fade, or return.
class Fade final : public RunningStep {
 public:
  template <class Step>
  Fade(const Step& step, BaseMissionVisualizer& screen)
      : RunningStep(step, screen),
        dies_(std::is_same_v<Step, EffectSequence_KillCharacter>),
        unit_(Find(screen, step.uniqueID)) {
    duration = std::max(duration, Step::FADE_TIME);
  }

 private:
  CharacterAnimationController* Figure() const { return unit_ ? unit_->controller() : nullptr; }

  void Begin() override {
    if (dies_ && unit_) Fall();
    RunningStep::Begin();
  }
  void Fall() const {
    if (IsStriking(*unit_)) PuppetOf(*unit_)->RaiseRest();
    PlayIfKnown(*unit_, "death");
    for (const auto& rider : screen.SpawnersOf(unit_->team))
      if (rider && rider != unit_ && rider->Object().IsInside(unit_->Object())) rider->Dismount();
  }
  void Fire() override {
    if (!Figure()) return End();
    if (unit_->character) unit_->character->Dead = dies_;
    Figure()->highlight(false);
    Figure()->setTargetted(false);
    if (dies_) return;
    Figure()->setKilled(false);
    Figure()->revertMaterial();
    PlayIfKnown(*unit_, "revival");
  }
  void Move(float part) override {
    if (dies_ && unit_ && unit_->character && !unit_->character->Dead) return;  // resurrected in the meantime
    if (Figure()) Figure()->SetFade(dies_ ? 1 - part : part);
  }
  void Complete() override {
    if (!Figure()) return;
    Figure()->revertMaterial();
    Figure()->SetFade(1);
    if (!dies_ || !unit_->character) return;
    if (unit_->character->Dead) {
      // The player may already have chosen an ability that can resurrect it.
      const CharacterBillboard* board = screen.GetBillboardForCharacterSpawner(unit_->team, unit_->placementOrder);
      Figure()->setKilled(!board || !board->HasArrow());
      EventManager::Fire(TutorialCountEnemyDeathMessage(unit_->placementOrder));
    } else if (HasFallen(*unit_)) {
      unit_->playAnimation("idle", 1);
    }
  }

  const bool dies_;
  const Spawner unit_;
};

}  // namespace

RunningStepPtr MakeFigureStep(const EffectStep& step, BaseMissionVisualizer& screen) {
  return std::visit(
      [&screen]<class Step>(const Step& it) -> RunningStepPtr {
        if constexpr (requires { Do(it, screen); })
          return Once(it, screen, [&screen, it] { Do(it, screen); });
        else if constexpr (std::is_same_v<Step, EffectSequence_ApproachTarget>)
          return std::make_unique<ApproachTarget>(it, screen);
        else if constexpr (std::is_same_v<Step, EffectSequence_MoveCharacterToRoot>)
          return std::make_unique<MoveToRoot>(it, screen);
        else if constexpr (std::is_same_v<Step, EffectSequence_KillCharacter> ||
                           std::is_same_v<Step, EffectSequence_ResurrectCharacter>)
          return std::make_unique<Fade>(it, screen);
        else
          return nullptr;
      },
      step);
}

}  // namespace corvane
