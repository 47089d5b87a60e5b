#pragma once

#include "features/worldmap/board/RiftUnlockController.h"

namespace corvane {

class MineRegion;
class StaticMineRegionBillboard;

/// The gem mine on the board. A tap collects its yield, attacks its owner, or opens the choice of defenders.
class MineRegionController final : public RiftUnlockController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnClick() override;

 protected:
  LockedTexts GetUnlockMessageAndTitle() const override;
  void CheckUnlockState(bool isInit) override;

 private:
  void UpdateState();
  void OnShowMineUnlocked();

  engine::Ref<StaticMineRegionBillboard> billBoard_;
  engine::Ref<engine::SceneObject> readyIndicator_;  // shown before the mine yields
  std::shared_ptr<MineRegion> mineRegion_;           // null if there is none
};

}  // namespace corvane
