#include "features/worldmap/regions/ArenaRegion.h"

#include "features/raids/QxTask.h"

namespace corvane {

bool ArenaRegion::isRaiding() const {
  return regionState == QxWorldMap_ServerRegionState::RiftRegionRaiding ||
         (raidTask() && raidTask()->raidState() != QxWorldMap_RaidState::Ended);
}

}  // namespace corvane
