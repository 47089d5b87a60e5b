#pragma once

#include "features/worldmap/regions/ExploreRegion.h"
#include "features/worldmap/regions/events.h"

namespace corvane {

/// Fired when the player has tapped a rift. The map's screen opens the panel for explorations.
struct ShowRegionExploreViewMessage : RegionEvent<ExploreRegion> {
  using RegionEvent::RegionEvent;
};

}  // namespace corvane
