#include "features/worldmap/heroevents/HeroEventRegionsView.h"

#include "account/ClientAccountData.h"
#include "engine/Driver.h"
#include "engine/Templates.h"
#include "engine/ui/Text.h"
#include "features/hud/HudRows.h"
#include "features/raids/QxTask.h"
#include "features/worldmap/heroevents/HeroEventButtonController.h"
#include "features/worldmap/heroevents/HeroEventRegionsController.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "foundation/Localized.h"
#include "gamedata/EventLookups.h"
#include "gamedata/GameData.h"
#include "ui/screens/BasicDialogController.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

constexpr double noEndInSight = 56 * TimeTools::SECONDS_PER_DAY;

/// Regions with a running raid stay open.
static bool HasClosed(const std::shared_ptr<HeroEventRegion>& region) {
  const Row schedule = GameData::Current().regionSchedulesData[region->regionKey];
  return !region->raidTask() && !IsTimeWithinTimespan(ClientTime::CurrentTime(), schedule.GetOr("activeTimespan", ""));
}

static void Open(bool isVault, std::function<void(HeroEventRegionsView& view)> then) {
  ScreenDirector::Director().PushScreenWithKey(isVault ? "HeroReuseTemple" : "HeroTemples",
                                               [then = std::move(then)](HeroEventRegionsView& view) { then(view); });
}

void OpenHeroEvents(bool isVault, const std::string& regionKey, const std::string& nodeKey) {
  Open(isVault, [=](HeroEventRegionsView& view) {
    if (!nodeKey.empty()) view.Play({regionKey, nodeKey});
  });
}

void OpenHeroEventRaids(bool isVault, const ViewRaidsEvent& event) {
  Open(isVault, [=](HeroEventRegionsView& view) { view.OnViewRaids(event); });
}

double HeroEventRegionsView::GetSecondsRemainingForHeroEventWithKey(const std::string& heroEventKey) {
  const std::string timespan = GameData::Current().regionSchedulesData[heroEventKey].GetOr("activeTimespan", "");
  if (timespan.empty()) return 0;
  const DateTime now = ClientTime::CurrentTime();
  return (GetNextTimespanEnd(now, timespan) - now).TotalSeconds();
}

void HeroEventRegionsView::Bind(engine::Binding& bind) {
  BaseTempleRegionsView::Bind(bind);
  bind("expireTimeText", expireTimeText, engine::Need::Optional);
  bind.List("scrollView", scrollView).Cells<ScrollableHeroEventRegionCell>(this);
  bind.Action("ShowHelp", [this] { Director().PushDialogWithKey(IsVault() ? "HeroVaultHelp" : "HeroEventHelp"); });
}

void HeroEventRegionsView::OnCreated() {
  BaseTempleRegionsView::OnCreated();
  Listen<AccountCurrencyData::Updated>([this](const auto&) { NeedsRefresh(); });
  Listen<UpdateHeroRegionProgressMessage>([this](const auto&) { NeedsRefresh(); });
}

void HeroEventRegionsView::BeginScreen() {
  const Row event = GetCurrentHeroEventData();
  NullSafeSetTextFromLoc(title, IsVault() ? "hero_vault"
                                : event   ? event.GetOr("eventTitleKey", "")
                                          : "hero_event_title");
  Refresh();
}

void HeroEventRegionsView::Refresh() {
  const WorldMap& map = LocalPlayer().Get<WorldMap>();
  heroEventRegions_ = IsVault() ? map.GetHeroVaultRegions() : map.GetHeroEventRegions();
  std::erase_if(heroEventRegions_, HasClosed);
  std::ranges::sort(heroEventRegions_, {}, [](const auto& region) { return region->regionKey; });
  regionKeys_.clear();
  for (const auto& region : heroEventRegions_) regionKeys_.push_back(region->regionKey);
  scrollView->RecreateAllCells();
}

void HeroEventRegionsView::OnStep() {
  BaseTempleRegionsView::OnStep();
  if (std::exchange(hadRegions_, !heroEventRegions_.empty()) && !hadRegions_) return Director().Close(*this);
  sinceTimeShown_ += engine::Driver::Current().UnscaledDeltaTime();
  if (sinceTimeShown_ > 1) ShowExpireTime();
}

void HeroEventRegionsView::ShowExpireTime() {
  sinceTimeShown_ = 0;
  if (heroEventRegions_.empty()) return;
  if (std::ranges::any_of(heroEventRegions_, HasClosed)) return NeedsRefresh();
  const double left = GetSecondsRemainingForHeroEventWithKey(heroEventRegions_.front()->regionKey);
  if (left > noEndInSight)
    NullSafeSetTextFromLoc(expireTimeText, "event_dialog_expired_title");
  else if (left > 0)
    NullSafeSetTextFromLoc(expireTimeText, "event_ends_in_time", {TimeTools::GetPrettyStringForSeconds(left)});
}

void HeroEventRegionsView::ConfigureCellForIndex(ScrollableHeroEventRegionCell& cell, int index) {
  cell.SetRegion(*heroEventRegions_.at(static_cast<std::size_t>(index)), index);
}

BasicRegionCell* HeroEventRegionsView::FindCell(std::string_view regionKey) const {
  for (ScrollableHeroEventRegionCell* cell : scrollView->GetCells<ScrollableHeroEventRegionCell>())
    if (cell->GetRegionKey() == regionKey) return cell;
  return nullptr;
}

}  // namespace corvane
