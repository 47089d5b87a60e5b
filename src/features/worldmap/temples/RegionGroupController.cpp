#include "features/worldmap/temples/RegionGroupController.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "features/raids/MultiRaidBillboard.h"
#include "features/raids/events.h"
#include "features/worldmap/regions/DailyRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "ui/SafeSetActive.h"

namespace corvane {

void RegionGroupController::Bind(engine::Binding& bind) {
  RiftUnlockController::Bind(bind);
  bind("billBoard", billBoard_, engine::Need::Optional);
}

void RegionGroupController::OnCreated() {
  RiftUnlockController::OnCreated();
  if (billBoard_)
    billBoard_->Init({.target = &Object(),
                      .onClicked = [this] { OpenRaids(); },
                      .indicatorLocation = indicatorLocation,
                      .currencyFullIndicator = currencyFullIndicator});
  Refresh();
  const auto refresh = [this](const auto&) { Refresh(); };
  Listen<WorldMapUpdatedMessage>(refresh);
  Listen<AddTempleRegionMessage>(refresh);
  Listen<AddHeroEventRegionMessage>(refresh);
  Listen<RemoveRegionMessage>(refresh);
  Listen<RaidBeganMessage>([this](const auto& message) {
    if (Has(message.region.get())) Follow(message.region);
  });
  Listen<PlayMissionEvent>([this](const auto& message) {
    const auto region = LocalPlayer().Get<WorldMap>().GetActiveRegionForID(message.regionID);
    if (Has(region.get())) OpenNode(region->regionKey, message.nodeKey);
  });
}

bool RegionGroupController::Has(const BaseRiftRegion* region) const {
  return region && std::ranges::count(RegionKeys(), region->regionKey) > 0;
}

void RegionGroupController::Follow(std::shared_ptr<BaseRiftRegion> region) {
  if (!billBoard_) return;
  SafeSetActive(billBoard_, true);
  billBoard_->AddRegion(std::move(region));
}

void RegionGroupController::Refresh() {
  for (const std::string& key : RegionKeys()) {
    const auto region = LocalPlayer().Get<WorldMap>().GetTempleRegionForKey(key);
    if (region && region->raidTask()) Follow(region);
  }
  CheckUnlockState(false);
  UpdateView();
}

void RegionGroupController::SetUnlocked() {
  unlocked_ = true;
  SafeSetActive(riftOn, true);
  SafeSetActive(riftOff, false);
}

}  // namespace corvane
