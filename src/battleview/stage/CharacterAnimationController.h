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

/// Of a figure, in battles and in the hero viewer: its movements and how it looks.
class CharacterAnimationController final : public engine::Component {
 public:
  /// For whom its movements raise events (`AnimationEventFired`); null: for nobody.
  void setup(std::shared_ptr<BattleEntity> character);
  void setCircles(engine::SceneObject* selection, engine::SceneObject* target);
  void highlight(bool shown);
  void setTargetted(bool shown);

  engine::Puppet* Puppet() const { return puppet_.Get(); }
  void playAnimation(std::string_view name, float speed);
  bool IsPlayingAnimation(std::string_view name) const;
  void setStunned(bool isStunned);
  void setKilled(bool isKilled);  ///< the dead are not seen

  /// A look by name: "frozen", "stone" and their like, which are tints; an unknown one leaves the figure as it is.
  void changeMaterial(std::string_view name);
  void SetFade(float alpha);
  void revertMaterial();

  /// From `initialOffset` behind its place so far ahead.
  void doRun(float distance, float seconds, float initialOffset);

 private:
  engine::Routine runCycle(float distance, float seconds, float initialOffset);

  std::shared_ptr<BattleEntity> character_;
  engine::Ref<engine::Puppet> puppet_;
  engine::Ref<engine::Spot> spot_;
  engine::Ref<engine::SceneObject> selectionCircle_, targetCircle_;
};

}  // namespace corvane
