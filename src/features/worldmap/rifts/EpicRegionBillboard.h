#pragma once

#include "features/worldmap/board/RiftRegionBillboard.h"

namespace engine {
class Image;
}

namespace corvane {

/// A rare rift is always shown the way to, not only while an airship is there.
class EpicRegionBillboard final : public RiftRegionBillboard {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(Setup setup) override;

 protected:
  void SyncAirshipOverlay() override;

 private:
  engine::Ref<engine::SceneObject> airshipIcon_;
  engine::Ref<engine::Image> indicatorImage_;  // the region's picture on the marker
};

}  // namespace corvane
