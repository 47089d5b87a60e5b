#pragma once

#include "features/worldmap/regions/ExploreRegion.h"
#include "features/worldmap/regions/events.h"

namespace corvane {

/// The player has tapped a rift: heard by the map's screen, which shows the panel of explorations.
struct ShowRegionExploreViewMessage : RegionEvent<ExploreRegion> {
  using RegionEvent::RegionEvent;
};

}  // namespace corvane
