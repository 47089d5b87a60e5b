#pragma once

#include <memory>
#include <vector>

#include "features/worldmap/board/RiftRegionBillboard.h"

namespace corvane {

/// The panel of a place that represents several regions. Shows the number of completed raids and the total progress.
class MultiRaidBillboard : public RiftRegionBillboard {
 public:
  /// Shows the region's raid until it ends. Does nothing if the region has no raid or was already added.
  void AddRegion(std::shared_ptr<BaseRiftRegion> region);

 protected:
  void InternalUpdate() override;
  void SyncBillboard() override;
  void SetView() override;
  void SyncAirshipOverlay() override;

 private:
  struct Followed {
    std::shared_ptr<BaseRiftRegion> region;
    Subscription updated;
  };
  std::vector<Followed> regions_;
};

}  // namespace corvane
