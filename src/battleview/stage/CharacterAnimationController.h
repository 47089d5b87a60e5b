#pragma once

#include <memory>
#include <string_view>

#include "engine/Routine.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Puppet;
class Spot;
}  // namespace engine

namespace corvane {

class BattleEntity;

/// Controls the animation and look of a figure in battles and in the hero viewer.
class CharacterAnimationController final : public engine::Component {
 public:
  /// The unit that appears in its `AnimationEventFired` events. Null fires none.
  void setup(std::shared_ptr<BattleEntity> character);
  void setCircles(engine::SceneObject* selection, engine::SceneObject* target);
  void highlight(bool shown);
  void setTargetted(bool shown);

  engine::Puppet* Puppet() const { return puppet_.Get(); }
  void playAnimation(std::string_view name, float speed);
  bool IsPlayingAnimation(std::string_view name) const;
  void setStunned(bool isStunned);
  void setKilled(bool isKilled);  ///< hides dead units

  /// Applies a tint such as "frozen" or "stone". Unknown names do nothing.
  void changeMaterial(std::string_view name);
  void SetFade(float alpha);
  void revertMaterial();

  /// Runs over this distance from its place, which is first moved by `initialOffset`.
  void doRun(float distance, float seconds, float initialOffset);

 private:
  engine::Routine runCycle(float distance, float seconds, float initialOffset);

  std::shared_ptr<BattleEntity> character_;
  engine::Ref<engine::Puppet> puppet_;
  engine::Ref<engine::Spot> spot_;
  engine::Ref<engine::SceneObject> selectionCircle_, targetCircle_;
};

}  // namespace corvane
