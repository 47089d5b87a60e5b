#include "features/worldmap/regions/ArenaRegion.h"

#include "features/raids/QxArenaRaidTask.h"
#include "features/raids/RaidScreenController.h"

namespace corvane {

bool ArenaRegion::isRaiding() const {
  return regionState == QxWorldMap_ServerRegionState::RiftRegionRaiding ||
         (raidTask() && raidTask()->raidState() != QxWorldMap_RaidState::Ended);
}

void ArenaRegion::ShowRaidDialog() const {
  if (raidTask()) RaidScreenController::ShowRaidsOf({raidTask()});
}

std::shared_ptr<QxRaidTask> ArenaRegion::MakeRaidTask(const QxWorldMap_RaidTask& record) const {
  return std::make_shared<QxArenaRaidTask>(record);
}

}  // namespace corvane
