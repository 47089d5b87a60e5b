#include "features/worldmap/rifts/EpicRegionBillboard.h"

#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "features/worldmap/regions/ExploreRegion.h"
#include "ui/controls/SafeSetActive.h"

namespace corvane {

void EpicRegionBillboard::Bind(engine::Binding& bind) {
  RiftRegionBillboard::Bind(bind);
  bind("airshipIcon", airshipIcon_, engine::Need::Optional);
  bind("indicatorImage", indicatorImage_, engine::Need::Optional);
}

void EpicRegionBillboard::Init(Setup setup) {
  RiftRegionBillboard::Init(std::move(setup));
  if (const auto* region = dynamic_cast<const ExploreRegion*>(setup_.region.get()))
    SafeSetSpriteAsync(indicatorImage_, region->RegionAtlas(), region->RegionImage());
}

void EpicRegionBillboard::SyncAirshipOverlay() {
  PlaceAirshipOverlay(setup_.region != nullptr);
  const bool isBusy = setup_.region && setup_.region->HasOccupiedItems();
  const bool isBeyondEdge = airshipPointerOverlay && airshipPointerOverlay->ActiveSelf();
  SafeSetActive(airshipIcon_, isBusy);
  SafeSetActive(indicatorImage_, !isBusy && isBeyondEdge);
  SafeSetActive(airshipButton, isBusy || isBeyondEdge);  // otherwise it has no content
}

}  // namespace corvane
