#pragma once

#include "features/worldmap/board/RiftRegionBillboard.h"

namespace engine {
class Image;
}

namespace corvane {

/// Always shows the way to a rare rift, even without an airship there.
class EpicRegionBillboard final : public RiftRegionBillboard {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(Setup setup) override;

 protected:
  void SyncAirshipOverlay() override;

 private:
  engine::Ref<engine::SceneObject> airshipIcon_;
  engine::Ref<engine::Image> indicatorImage_;  // picture of the region on the marker
};

}  // namespace corvane
