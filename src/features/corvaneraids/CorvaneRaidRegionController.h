#pragma once

#include "engine/Driver.h"
#include "features/worldmap/board/RiftUnlockController.h"

namespace corvane {

/// The place of the guild's boss raids on the map. Marked if a bounty is available or heroes have finished resting.
class CorvaneRaidRegionController final : public RiftUnlockController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnClick() override;

 private:
  void Check();

  engine::Ref<engine::SceneObject> redDot_, readyIndicator_, completeToolTip_;
  engine::StepHold focus_;
};

}  // namespace corvane
