#pragma once

#include <memory>

#include "engine/scene/SceneObject.h"
#include "features/worldmap/regions/ExploreRegion.h"

namespace corvane {

class RiftRegionBillboard;

/// Base of objects for regions without a fixed place. The board creates them from the template
/// "ExploreRegionController" or "EpicRegionController" and destroys them with the region.
class SpawnedRegion : public engine::Component {
 public:
  const std::shared_ptr<ExploreRegion>& Region() const { return region_; }
  /// Also called when the server has replaced the region.
  virtual void SetRegion(std::shared_ptr<ExploreRegion> region) { region_ = std::move(region); }
  /// Sets the picture of the region with its button. Can be null.
  virtual void SetRegionButtonObject(engine::SceneObject* view) = 0;
  virtual void SetBillboard(RiftRegionBillboard& billboard) = 0;
  /// Called after a tap on the picture or the billboard.
  virtual void onButtonClicked() = 0;

 private:
  std::shared_ptr<ExploreRegion> region_;
};

}  // namespace corvane
