#pragma once

#include "features/worldmap/board/RiftUnlockController.h"

namespace corvane {

class RiftRegionBillboard;

/// The arena's place on the map, with how far a raid there is.
class ArenaController final : public RiftUnlockController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnClick() override;

 private:
  engine::Ref<RiftRegionBillboard> billBoard_;
};

}  // namespace corvane
