#pragma once

#include <memory>
#include <vector>

#include "features/worldmap/board/RiftRegionBillboard.h"

namespace corvane {

/// The panel over a place that stands for several regions: how many of their raids are done, and how far all are.
class MultiRaidBillboard : public RiftRegionBillboard {
 public:
  /// Follows its raid until that has ended. Nothing happens for a region without one, or one that is there already.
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
