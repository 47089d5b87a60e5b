#pragma once

#include "features/worldmap/board/RiftRegionBillboard.h"
#include "features/worldmap/board/RiftUnlockController.h"

namespace corvane {

class CoopRegion;

class CoopRegionBillboard final : public RiftRegionBillboard {};

/// The island of the co-op dungeon on the map. The story unlocks it once. After that, timespans open and close it.
class CoopRegionController final : public RiftUnlockController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnClick() override;

 private:
  void CheckUnlockState(bool isInit) override;
  void ShowState();
  bool IsOpen() const;
  void OffClick() const;
  engine::Routine FollowTheClock();

  engine::Ref<CoopRegionBillboard> billBoard_;
  bool wasActive_ = false;
};

}  // namespace corvane
