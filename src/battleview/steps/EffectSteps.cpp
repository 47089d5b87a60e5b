// Steps with effects, sounds and cameras.
#include "battle/units/BattleEntity.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "battleview/stage/CharacterAnimationController.h"
#include "battleview/stage/FXAdapter.h"
#include "battleview/stage/events.h"
#include "battleview/steps/ActionCameraManager.h"
#include "battleview/steps/RunningStep.h"
#include "battleview/steps/VFXPool.h"
#include "engine/Driver.h"
#include "engine/space/Camera.h"
#include "engine/space/Puppet.h"
#include "engine/space/SpaceGraphic.h"
#include "foundation/EnumTable.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "ui/SoundManager.h"

namespace corvane {
namespace {

using engine::Vec3;

Vec3 PointOf(BaseMissionVisualizer& screen, WorldPointTargetType point, const CharacterSpawnController& attacker) {
  return screen.getWorldPoint(worldPointTypeFromWorldPointTargetType(point, *attacker.character));
}

/// Owns the objects that it shows.
class EffectStepBase : public RunningStep {
 public:
  template <class Step>
  EffectStepBase(const Step& step, BaseMissionVisualizer& screen)
      : RunningStep(step, screen),
        attacker_(Find(screen, step.attackerUniqueID)),
        target_(Find(screen, step.targetUniqueID)) {}
  ~EffectStepBase() override { Remove(); }

 protected:
  bool Spawn(const char* who, const std::string& path) {
    object_ = screen.Effects().getVFXInstance(path);
    if (object_)
      spot_ = &object_->GetOrAdd<engine::Spot>();
    else
      Logger::Log(std::string(who) + " got null from getVFXInstance, wanted path< " + path + '>');
    return object_ != nullptr;
  }
  void Remove() {
    if (object_) object_->Destroy();
  }

  const Spawner attacker_, target_;
  engine::Ref<engine::SceneObject> object_;
  engine::Ref<engine::Spot> spot_;
};

class StandardEffect final : public EffectStepBase {
 public:
  StandardEffect(const EffectSequence_VFX_Standard& step, BaseMissionVisualizer& screen)
      : EffectStepBase(step, screen), block_(step.vfxData) {}

 private:
  using Orientation = VFXDataBlock::Orientation;

  void Begin() override {}
  void Fire() override {
    if (!attacker_ || !target_) return End();
    if (AnimationSequenceController::verboseVisualScriptDebug)
      AnimationSequenceController::Trace({"EffectSequence_VFX spawning VFX name ", block_->name, " ",
                                          convertToString(block_->spawnWorldPoint, worldPointNames), " ", ToText(delay),
                                          " ", ToText(duration), " ", ToText(engine::Driver::Current().Time())});
    if (!Spawn("EffectSequence_VFX", block_->name)) return End();
    const Spawner& carrier = block_->spawnTarget == "attacker" ? attacker_ : target_;
    if (carrier->Object().Layer() != engine::Layers::ActionCameraHidden)
      object_->SetLayer(engine::Layers::RiftEffects, true);  // excluded from close-ups of other units
    if (block_->spawnWorldPoint != WorldPointTargetType::None) {
      spot_->SetWorldPosition(PointOf(screen, block_->spawnWorldPoint, *attacker_) + block_->spawnOffset);
    } else {
      if (block_->orientation == Orientation::Full || block_->orientation == Orientation::FullOrient) {
        engine::SceneObject& place = carrier->LocatorObject(block_->spawnLocator);
        object_->SetParent(&place);
        object_->SetLayer(place.Layer(), true);
        spot_->position = block_->spawnOffset;
      } else {
        spot_->SetWorldPosition(carrier->LocatorPoint(block_->spawnLocator) + block_->spawnOffset);
        if (block_->orientation == Orientation::OrientationOnly) spot_->SetWorldYaw(carrier->Spot().WorldYaw());
      }
      spot_->scale *= carrier->vfxScale();
    }
    if (block_->orientation != Orientation::PointAtTarget) return;
    const Spawner& faced = block_->faceTarget == "attacker" ? attacker_ : target_;
    const Vec3 aim = block_->faceWorldPoint == WorldPointTargetType::None
                         ? faced->LocatorPoint(Locator::locator_hit)
                         : PointOf(screen, block_->faceWorldPoint, *attacker_);
    spot_->PointAt(aim + block_->targetOffset);
  }

  const std::shared_ptr<const VFXDataBlock> block_;
};

/// Always reports its arrival, because the hit waits for it.
class Projectile final : public EffectStepBase {
 public:
  Projectile(const EffectSequence_LaunchProjectile& step, BaseMissionVisualizer& screen)
      : EffectStepBase(step, screen), step_(step) {}

 private:
  void Fire() override {
    const ProjectileVFXDataBlock& block = step_.vfxData;
    if (!attacker_ || !target_)
      return Logger::Log("ERROR: EffectSequence_LaunchProjectile has null attacker or target controller " +
                         step_.targetUniqueID.ToString());
    if (!Spawn("EffectSequence_LaunchProjectile", block.name)) return End();
    from_ = attacker_->LocatorPoint(block.spawnLocator) + block.spawnOffset;
    to_ = block.spawnWorldPoint == WorldPointTargetType::None ? target_->LocatorPoint(block.targetLocator)
                                                              : PointOf(screen, block.spawnWorldPoint, *attacker_);
    spot_->SetWorldPosition(from_);
    spot_->PointAt(to_);
  }
  void Move(float part) override {
    if (spot_) spot_->SetWorldPosition(from_ + (to_ - from_) * (part * step_.approachPerc));
  }
  void Complete() override {
    if (!step_.vfxData.hitEventToFire.empty())
      EventManager::Fire(AnimationEventFired(step_.attackerUniqueID, step_.vfxData.hitEventToFire));
    Remove();
  }

  const EffectSequence_LaunchProjectile step_;
  Vec3 from_, to_;
};

class Beam final : public EffectStepBase {
 public:
  Beam(const EffectSequence_SingleTargetBeam& step, BaseMissionVisualizer& screen)
      : EffectStepBase(step, screen), step_(step) {}

 private:
  void Begin() override {
    const BeamVFXDataBlock& block = step_.beamFXData;
    duration += std::exchange(delay, 0);  // visible from the start, so its duration includes the delay
    if (!attacker_ || !target_) return;
    if (!Spawn("EffectSequence_SingleTargetBeam", block.name)) return End();
    std::vector<engine::SpaceLine*> lines;
    object_->ForEachInChildren<engine::SpaceLine>([&](engine::SpaceLine& line) { lines.push_back(&line); });
    if (lines.empty()) return;
    // The last line is the beam itself, the others are its glow.
    const float start = block.startWidth / std::max(lines.back()->startWidth, 0.01f);
    const float end = block.endWidth / std::max(lines.back()->endWidth, 0.01f);
    for (engine::SpaceLine* line : lines) {
      line->SetPoints({attacker_->LocatorPoint(block.spawnLocator), target_->LocatorPoint(Locator::locator_hit)});
      line->startWidth *= start;
      line->endWidth *= end;
      Dye(line->startColor, block.startColor);
      Dye(line->endColor, block.endColor);
    }
  }
  /// Reads four numbers from 0 to 1: red, blue, green, alpha. Without them the template's colour remains.
  static void Dye(engine::Color& color, std::string_view text) {
    const auto parts = Split(text, ',');
    if (parts.size() != 4) return;
    const auto part = [&](std::size_t i) {
      return static_cast<std::uint8_t>(std::clamp(ParseFloat(parts[i]).value_or(0), 0.0f, 1.0f) * 255);
    };
    color = engine::Color{part(0), part(2), part(1), part(3)}.WithAlpha(static_cast<float>(color.a) / 255);
  }
  /// Fires its event once, at its time or at the end.
  void Move(float part) override {
    const float offset = step_.beamFXData.hitEventOffset;
    if (offset >= 0 && part * duration >= offset) Hit();
  }
  void Complete() override {
    if (const float offset = step_.beamFXData.hitEventOffset; offset >= 0 || offset == atTheEnd) Hit();
    Remove();
  }
  void Hit() {
    if (!std::exchange(hasHit_, true) && !step_.beamFXData.hitEventToFire.empty())
      EventManager::Fire(AnimationEventFired(step_.attackerUniqueID, step_.beamFXData.hitEventToFire));
  }

  static constexpr float atTheEnd = -1000;  // other negative offsets never hit

  const EffectSequence_SingleTargetBeam step_;
  bool hasHit_ = false;
};

class MaterialSwap final : public RunningStep {
 public:
  MaterialSwap(const EffectSequence_VFX_MaterialSwap& step, BaseMissionVisualizer& screen)
      : RunningStep(step, screen), step_(step), unit_(Find(screen, step.targetUniqueID)) {}

 private:
  void Begin() override {}
  void Fire() override {
    if (!unit_ || !unit_->controller()) return End();
    if (step_.materialName.empty())
      unit_->controller()->revertMaterial();
    else
      unit_->controller()->changeMaterial(step_.materialName);
  }
  void Complete() override {
    if (step_.revertOnComplete && unit_ && unit_->controller()) unit_->controller()->revertMaterial();
  }

  const EffectSequence_VFX_MaterialSwap step_;
  const Spawner unit_;
};

/// Starts at the end of its duration.
class ScreenShake final : public RunningStep {
 public:
  ScreenShake(const EffectSequence_VFX_ScreenShake& step, BaseMissionVisualizer& screen)
      : RunningStep(step, screen), message_(step.shakeDuration, step.intensity) {}

 private:
  void Begin() override {}
  void Complete() override { EventManager::Fire(message_); }
  const ScreenShakeMessage message_;
};

class Sound final : public RunningStep {
 public:
  Sound(const EffectSequence_SFX& step, BaseMissionVisualizer& screen) : RunningStep(step, screen), path_(step.path) {}

 private:
  void Begin() override {}
  void Fire() override {
    if (SoundManager::instance) SoundManager::instance->PlaySFX(path_);
  }
  const std::string path_;
};

void Toggle(const ComponentDataBlock& block, const Spawner& unit) {
  if (!unit) return;
  for (const auto& adapter : unit->fxAdapters) {
    if (!adapter || adapter->ident() != block.ident) continue;
    if (block.active)
      adapter->activate();
    else
      adapter->deactivate();
  }
}

class DimLights final : public RunningStep {
 public:
  using RunningStep::RunningStep;
  void Fire() override { EventManager::Fire(DimLightsEvent(true)); }
  void Complete() override { EventManager::Fire(DimLightsEvent(false)); }
};

class ActionCamera final : public RunningStep {
 public:
  ActionCamera(const EffectSequence_ActionCameraSequence& step, BaseMissionVisualizer& screen)
      : RunningStep(step, screen), step_(step) {}

 private:
  void Fire() override {
    ActionCameraManager* cameras = screen.Cameras();
    if (!cameras) return End();
    const auto& settings = GameData::Current().autoplaySettings;
    if (const auto normal = settings.find(AutoplaySpeedSettings::Normal); normal != settings.end())
      AnimationSequenceController::playbackSpeed = normal->second.mult;
    AnimationSequenceController::Trace(
        {"EffectSequence_ActionCameraSequence fire - has sequence name of ", step_.sequenceIdent});
    hidesHUD_ = true;
    EventManager::Fire(HideHUDEvent(true));
    shot_ = cameras->playSequence(step_.attackerUniqueID, step_.targetUniqueID, step_.otherTargetsUniqueID,
                                  step_.sequenceIdent);
    if (const Spawner attacker = Find(screen, step_.attackerUniqueID); attacker && attacker->controller())
      attacker->controller()->highlight(false);
  }
  void Move(float) override {
    if (shot_ && shot_->complete()) End();
  }
  void Complete() override {
    const ActionCameraManager* cameras = screen.Cameras();
    if (hidesHUD_ && !(cameras && cameras->HasFollowed(shot_.get()))) EventManager::Fire(HideHUDEvent(false));
  }

  const EffectSequence_ActionCameraSequence step_;
  std::shared_ptr<const CameraSequence> shot_;
  bool hidesHUD_ = false;
};

}  // namespace

RunningStepPtr MakeEffectStep(const EffectStep& step, BaseMissionVisualizer& screen) {
  return std::visit(
      Overloaded{
          [&](const EffectSequence_VFX_Standard& it) -> RunningStepPtr {
            return std::make_unique<StandardEffect>(it, screen);
          },
          [&](const EffectSequence_LaunchProjectile& it) -> RunningStepPtr {
            return std::make_unique<Projectile>(it, screen);
          },
          [&](const EffectSequence_SingleTargetBeam& it) -> RunningStepPtr {
            return std::make_unique<Beam>(it, screen);
          },
          [&](const EffectSequence_VFX_MaterialSwap& it) -> RunningStepPtr {
            return std::make_unique<MaterialSwap>(it, screen);
          },
          [&](const EffectSequence_VFX_ScreenShake& it) -> RunningStepPtr {
            return std::make_unique<ScreenShake>(it, screen);
          },
          [&](const EffectSequence_SFX& it) -> RunningStepPtr { return std::make_unique<Sound>(it, screen); },
          [&](const EffectSequence_ToggleComponent& it) {
            return Once(it, screen, [&screen = screen, it] { Toggle(it.data, Find(screen, it.uniqueID)); });
          },
          [&](const EffectSequence_DimLights& it) -> RunningStepPtr { return std::make_unique<DimLights>(it, screen); },
          [&](const EffectSequence_ActionCameraSequence& it) -> RunningStepPtr {
            return std::make_unique<ActionCamera>(it, screen);
          },
          [](const auto&) -> RunningStepPtr { return nullptr; }},
      step);
}

}  // namespace corvane
