#include "features/worldmap/temples/RegionGroupController.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "features/raids/MultiRaidBillboard.h"
#include "features/raids/events.h"
#include "features/worldmap/regions/DailyRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "gamedata/GameData.h"
#include "gamedata/events.h"
#include "ui/controls/SafeSetActive.h"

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
                      .checkIfActive = [this] { return unlocked_ || isRaided_; },
                      .indicatorLocation = indicatorLocation,
                      .festivalCurrencies = FestivalCurrencies(),
                      .currencyFullIndicator = currencyFullIndicator});
  Refresh();
  const auto refresh = [this](const auto&) { Refresh(); };
  Listen<LocaleChanged>(refresh);
  Listen<WorldMapUpdatedMessage>(refresh);
  Listen<AddTempleRegionMessage>(refresh);
  Listen<AddHeroEventRegionMessage>(refresh);
  Listen<RemoveRegionMessage>(refresh);
  Listen<UpdateStoryProgressMessage>(refresh);
  Listen<RaidBeganMessage>([this](const auto& message) {
    if (!Has(message.region.get())) return;
    Follow(message.region);
    if (billBoard_) billBoard_->ComeIntoView();
  });
  Listen<PlayMissionEvent>([this](const auto& message) {
    const auto region = LocalPlayer().Get<WorldMap>().GetActiveRegionForID(message.regionID);
    if (Has(region.get())) OpenNode(region->regionKey, message.nodeKey);
  });
}

std::vector<std::string> RegionGroupController::FestivalCurrencies() const {
  std::vector<std::string> currencies;
  for (const std::string& key : RegionKeys()) {
    std::string currency = GameData::Current().regionSchedulesData[key].GetOr("festivalCurrency", "");
    if (!currency.empty() && std::ranges::count(currencies, currency) == 0) currencies.push_back(std::move(currency));
  }
  return currencies;
}

bool RegionGroupController::Has(const BaseRiftRegion* region) const {
  return region && std::ranges::count(RegionKeys(), region->regionKey) > 0;
}

void RegionGroupController::Follow(std::shared_ptr<BaseRiftRegion> region) {
  if (!billBoard_) return;
  isRaided_ = true;
  SafeSetActive(billBoard_, true);
  billBoard_->AddRegion(std::move(region));
}

void RegionGroupController::Refresh() {
  for (const std::string& key : RegionKeys()) {
    const auto region = LocalPlayer().Get<WorldMap>().GetTempleRegionForKey(key);
    if (region && region->raidTask()) Follow(region);
  }
  CheckUnlockState(false);
  if (unlocked_) SafeSetActive(billBoard_, true);
  UpdateView();
}

void RegionGroupController::SetUnlocked() {
  unlocked_ = true;
  SafeSetActive(riftOn, true);
  SafeSetActive(riftOff, false);
}

}  // namespace corvane
