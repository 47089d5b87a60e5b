#pragma once

#include "features/worldmap/board/RiftUnlockController.h"

namespace corvane {

class RiftRegionBillboard;

/// The arena's place on the map, with the progress of a running raid.
class ArenaController final : public RiftUnlockController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnClick() override;

 private:
  engine::Ref<RiftRegionBillboard> billBoard_;
};

}  // namespace corvane
