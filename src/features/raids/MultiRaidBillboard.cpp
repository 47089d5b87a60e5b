/*
 * Combines the raids of several regions in one billboard. AddRegion follows a region and
 * subscribes to its updates, while InternalUpdate refreshes the panel at intervals and the airship
 * overlay on each call. SetView drops regions whose raid is gone before it counts, so the totals
 * cover current raids only.
 */
#include "features/raids/MultiRaidBillboard.h"

#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/raids/QxTask.h"
#include "features/worldmap/regions/BaseRiftRegion.h"
#include "foundation/Localized.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void MultiRaidBillboard::AddRegion(std::shared_ptr<BaseRiftRegion> region) {
  if (!region->raidTask() || std::ranges::count(regions_, region, &Followed::region) > 0) return;
  // Subscribing comes before the push below, which moves the region away and leaves this pointer
  // null.
  Subscription updated = region->regionUpdatedDelegate.Add([this](const auto&) { RegionUpdated(); });
  regions_.push_back({std::move(region), std::move(updated)});
  RegionUpdated();
}

void MultiRaidBillboard::InternalUpdate() {
  const bool isDue = frameCounter >= TICK_FRAME_DELAY;
  if (!regions_.empty()) {
    if (isDue) {
      SyncBillboard();
      ShowStatusText();
    }
    SyncAirshipOverlay();
  }
  if (isDue) UpdateFestivalIndicators();
  // Restarting at 1 counts the current call, so with a delay of 10 the slow part runs on every
  // tenth call.
  frameCounter = isDue ? 1 : frameCounter + 1;
}

void MultiRaidBillboard::SyncBillboard() {
  if (!regions_.empty()) SetView();
}

void MultiRaidBillboard::SetView() {
  std::erase_if(regions_, [](const Followed& followed) { return !followed.region->raidTask(); });
  SafeSetActive(progressContainer, !regions_.empty());
  if (!regions_.empty()) {
    std::int32_t complete = 0;
    float progress = 0;
    for (const Followed& followed : regions_) {
      const QxRaidTask& raid = *followed.region->raidTask();
      complete += raid.IsComplete();
      // Each raid has equal weight. One completed raid and one at 0.5 add up to 1.5, which divided
      // by 2 regions shows 0.75.
      progress += raid.IsComplete() ? 1 : raid.GetRaidProgress();
    }
    const auto all = static_cast<std::int32_t>(regions_.size());
    SafeSetActive(collectButton, complete == all);
    SafeSetActive(viewProgressButton, complete != all);
    NullSafeSetText(headerText, Localized("worldmap_multi_raid_completion", {complete, all}));
    ShowProgress(progress / static_cast<float>(all));
  }
  UpdateCurrencyFullIndicator();
}

void MultiRaidBillboard::SyncAirshipOverlay() { PlaceAirshipOverlay(!regions_.empty()); }

}  // namespace corvane
