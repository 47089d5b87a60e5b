#pragma once

#include "features/worldmap/regions/ExploreRegion.h"
#include "features/worldmap/regions/events.h"

namespace corvane {

class Character;

/// The player has tapped a rift: heard by the map's screen, which shows the panel of explorations.
struct ShowRegionExploreViewMessage : RegionEvent<ExploreRegion> {
  using RegionEvent::RegionEvent;
};
/// One of the player's heroes has learned all there is to learn.
struct HeroReachedMaxLevelMessage : EventManagerEvent {
  explicit HeroReachedMaxLevelMessage(std::shared_ptr<Character> hero) : hero(std::move(hero)) {}
  std::shared_ptr<Character> hero;
};

}  // namespace corvane
