#include "features/worldmap/mine/StaticMineRegionBillboard.h"

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/raids/QxTask.h"
#include "features/worldmap/regions/MineRegion.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void StaticMineRegionBillboard::Bind(engine::Binding& bind) {
  RiftRegionBillboard::Bind(bind);
  using enum engine::Need;
  bind("mineStatusContainer", mineStatusContainer_, Optional);
  bind("mineStatusText", mineStatusText_, Optional);
  bind("collectToolTip", collectToolTip_, Optional);
}

void StaticMineRegionBillboard::Show(bool status, bool collect, bool toolTip) {
  SafeSetActive(mineStatusContainer_, status);
  SafeSetActive(collectButton, collect);
  SafeSetActive(collectToolTip_, toolTip);
}

void StaticMineRegionBillboard::SyncBillboard() {
  RiftRegionBillboard::SyncBillboard();
  const auto* region = dynamic_cast<const MineRegion*>(setup_.region.get());
  const auto node = region ? region->mineNode() : nullptr;
  NullSafeSetText(mineStatusText_, "");
  if (!node) {
    NullSafeSetText(statusText, "");
    return Show(false, false, false);
  }
  const auto& open = region->expirationTask();
  const bool isOpen = open && open->SecondsRemainingOnTask() > 0;
  if (node->NumberOfYields() > 0) return Show(!isOpen, !isOpen, isOpen);
  const bool willYield = isOpen && node->mineState == QxWorldMap_ServerMineNodeState::MineNodeStateOwnedByPlayer;
  if (willYield) NullSafeSetTextFromLoc(mineStatusText_, "mine_next_yield", {node->NextYieldTimeString()});
  Show(willYield, false, false);
}

}  // namespace corvane
