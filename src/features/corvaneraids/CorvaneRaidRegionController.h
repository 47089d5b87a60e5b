#pragma once

#include "engine/Driver.h"
#include "features/worldmap/board/RiftUnlockController.h"

namespace corvane {

/// The ravens' place on the map. It says when there is something to do: a bounty could be posted, or heroes are rested.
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
