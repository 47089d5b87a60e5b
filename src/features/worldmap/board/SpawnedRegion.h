#pragma once

#include <memory>

#include "engine/scene/SceneObject.h"
#include "features/worldmap/regions/ExploreRegion.h"

namespace corvane {

class RiftRegionBillboard;

/// Base of what stands on the board for a region that has no fixed place there. The board makes one a region, of the
/// template "ExploreRegionController" or "EpicRegionController", and destroys it when the region is gone.
class SpawnedRegion : public engine::Component {
 public:
  const std::shared_ptr<ExploreRegion>& Region() const { return region_; }
  /// Also when the server replaced it.
  virtual void SetRegion(std::shared_ptr<ExploreRegion> region) { region_ = std::move(region); }
  /// The region's picture, whose button is the controller's. Null when there is none.
  virtual void SetRegionButtonObject(engine::SceneObject* view) = 0;
  virtual void SetBillboard(RiftRegionBillboard& billboard) = 0;
  /// The player has tapped the picture or the billboard.
  virtual void onButtonClicked() = 0;

 private:
  std::shared_ptr<ExploreRegion> region_;
};

}  // namespace corvane
