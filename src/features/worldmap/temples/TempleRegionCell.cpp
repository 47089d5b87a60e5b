/*
 * Shows one temple or dungeon region and keeps its countdown, floor buttons and raid progress
 * current. SetView looks up the region for regionKey_ and stores the outcome in unlocked_,
 * templeRegion_, closes_ and opens_, which the later steps read. A null templeRegion_ means that
 * the region is locked or closed. OnStep repeats the status part at a fixed number of frames,
 * where ShowRaid switches between raid progress and floors.
 */
#include "features/worldmap/temples/TempleRegionCell.h"

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/festivals/FestivalManager.h"
#include "features/raids/QxTask.h"
#include "features/raids/events.h"
#include "features/worldmap/board/FestivalWidget.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "features/worldmap/temples/TempleUnlock.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/PercentText.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

// Counted in OnStep calls, not in time: 30 calls take one second at 30 frames per second, but half
// a second at 60.
constexpr int TICK_FRAME_DELAY = 30;
constexpr double closingIsFar = 60;  // days

/// Returns the end of the first running timespan.
DateTime EndOfCurrent(const std::string& timespans) {
  const DateTime now = ClientTime::CurrentTime();
  // The order of the list decides, not the end time: if two timespans run now, the one listed
  // first wins.
  for (const std::string_view id : Split(timespans, ','))
    if (IsTimeWithinTimespan(now, id)) return GetCurrentTimespanEnd(now, id);
  return Never;
}

/// Returns the next of several times such as "Monday-9,Friday-20".
DateTime NextOfWeek(const std::string& times) {
  const DateTime now = ClientTime::CurrentTime();
  const auto items = Split(times, ',');
  if (items.empty()) Logger::Error("Region Schedule: No active times for string " + times, Logger::LocalAndRemote);
  DateTime next = Never;
  for (const std::string_view item : items) {
    // An item needs exactly two parts around the hyphen; others get a default DateTime instead of
    // a parsed one. A time that is not after now is logged and skipped, so the remaining items
    // still count.
    const DateTime time = Split(item, '-').size() == 2 ? ParseTimespanString(now, std::string(item)) : DateTime();
    if (time > now)
      next = std::min(next, time);
    else
      Logger::Error("Region Schedule: Invalid active time string " + std::string(item), Logger::LocalAndRemote);
  }
  return next;
}

/// Returns when a closed region opens again.
DateTime NextOpening(const Row& schedule) {
  const std::string timespans = schedule.GetOr("activeTimespan", "");
  if (timespans.empty()) return NextOfWeek(schedule.GetOr("active_times", ""));
  DateTime next = Never;
  for (const std::string_view id : Split(timespans, ','))
    next = std::min(next, GetNextTimespanStart(ClientTime::CurrentTime(), id));
  return next;
}

}  // namespace

void TempleRegionCell::Bind(engine::Binding& bind) {
  BasicRegionCell::Bind(bind);
  BindNodes(bind);
  bind("progressContainer", progressContainer);
  bind("viewProgressButton", viewProgressButton);
  bind("completeButton", completeButton);
  bind("progressText", progressText, engine::Need::Optional);
  bind("dropsText", dropsText, engine::Need::Optional);
  bind("progressSlider", progressSlider);
  bind("festivalIndicator", festivalIndicator, engine::Need::Optional);
  bind.Value("lockedFloorsShown", lockedFloorsShown_, std::numeric_limits<std::int32_t>::max());
}

void TempleRegionCell::OnCreated() {
  BasicRegionCell::OnCreated();
  SetSelectable(false);
  SetProgressBarShowing(false);
  SetDifficultiesLabel("worldmap_temple_difficulty");
  const auto viewRaid = [this] {
    // The region is read at the click, not captured, because SetView can replace it or set it to
    // null while the cell lives.
    if (templeRegion_) EventManager::Fire(ViewRaidsEvent(templeRegion_->regionID));
  };
  completeButton->onClick.Add(viewRaid);
  viewProgressButton->onClick.Add(viewRaid);
  Listen<UpdateTempleProgressMessage>([this](const auto& message) {
    if (message.templeKey == regionKey_) SetUpNodes();
  });
}

void TempleRegionCell::SetTemple(const std::string& regionKey) {
  BasicRegionCell::SetTemple(regionKey);
  // Without this, a reused cell would wait out the rest of the previous interval before its next
  // RefreshStatus.
  framesUntilRefresh_ = 0;
}

// SetView takes an empty result as unlocked, so an override must return some text to keep a region
// shut.
std::string TempleRegionCell::LockedText() const {
  const TempleUnlock unlock(regionKey_);
  return unlock.IsMet() ? std::string() : unlock.LockedText();
}

void TempleRegionCell::SetView() {
  const GameData& data = GameData::Current();
  const Row type = data.regionTypesData[regionKey_];
  NullSafeSetTextFromLoc(titleText, type.GetOr("title", ""));
  const std::string image = type.GetOr("regionImage", ""), atlas = type.GetOr("regionImageAtlas", "");
  if (!image.empty() && !atlas.empty())
    SafeSetSpriteAsync(templeImage, atlas, image, {.hidePreviousSpriteWhenLoading = true});
  const Row schedule = data.regionSchedulesData[regionKey_];
  NullSafeSetTextFromLoc(dropsText, schedule.GetOr("dropsString", ""));
  ShowFestival(schedule);

  const std::string locked = LockedText();
  unlocked_ = locked.empty();
  templeRegion_ = unlocked_ ? LocalPlayer().Get<WorldMap>().GetTempleRegionForKey(regionKey_) : nullptr;
  // Both are cleared first because at most one is set below: closes_ for an open region, opens_
  // for one that is unlocked but closed. A locked region keeps Never in both.
  closes_ = opens_ = Never;
  if (templeRegion_)
    closes_ =
        templeRegion_->IsAlwaysActive() ? EndOfCurrent(schedule.GetOr("activeTimespan", "")) : templeRegion_->EndDate();
  else if (unlocked_)
    opens_ = NextOpening(schedule);
  if (unlocked_)
    ShowTime();
  else
    NullSafeSetText(statusText, locked);
  SetView_IsAvailable(templeRegion_ != nullptr);
  SetNodeContainerActive(templeRegion_ && !templeRegion_->raidTask());
  SetProgressBarShowing(templeRegion_ && templeRegion_->raidTask());
  if (templeRegion_) SetUpNodes();
}

void TempleRegionCell::ShowFestival(const Row& schedule) const {
  const std::string currency[] = {schedule.GetOr("festivalCurrency", "")};
  const bool runs = !currency->empty() && !FestivalCurrenciesAmong(currency).empty();
  SafeSetActive(festivalIndicator, runs);
  if (runs && festivalIndicator)
    festivalIndicator->SafeInitIcon("atlas-items", GameData::Current().currencyData[*currency].Icon, nullptr);
}

void TempleRegionCell::ShowTime() {
  const DateTime until = templeRegion_ ? closes_ : opens_;
  const TimeSpan left = until - ClientTime::CurrentTime();
  // Limits closing times only: with 59 days left the countdown shows, with 60 the text is blank.
  // An opening time is counted down however far away it is.
  const bool isFar = templeRegion_ && left.TotalSeconds() >= closingIsFar * TimeTools::SECONDS_PER_DAY;
  if (!templeRegion_ && until == Never)
    NullSafeSetTextFromLoc(statusText, "worldmap_temple_closed");
  else if (left.TotalSeconds() <= 0 || isFar)
    NullSafeSetText(statusText, "");
  else
    NullSafeSetTextFromLoc(statusText, templeRegion_ ? "worldmap_temple_closes_in" : "worldmap_temple_opens_in",
                           {TimeTools::GetPrettyStringForTime(left)});
}

void TempleRegionCell::SetUpNodes() {
  if (!templeRegion_) return;
  const std::int32_t floors = templeRegion_->GetNodeCount();
  std::int32_t locked = 0;
  for (std::int32_t i = 0; i < static_cast<std::int32_t>(nodeVisList.size()); ++i) {
    const auto& vis = nodeVisList[static_cast<std::size_t>(i)];
    if (i < floors) {
      vis->SetUp(SetupOf(i));
      vis->SetLevelNumber(i + 1, true);
      if (!vis->IsUnlocked()) ++locked;
    }
    // The count includes the floor itself. With lockedFloorsShown_ at 1 and floors 0 to 2
    // unlocked, floor 3 raises the count to 1 and still shows, floor 4 raises it to 2 and is
    // hidden. Buttons beyond the last floor are hidden too.
    SafeSetActive(vis, i < floors && locked <= lockedFloorsShown_);
  }
}

// Needs a non-null templeRegion_, which SetUpNodes checks. With currentNodeIndex 3 in an unlocked
// region, floors 0 to 3 are unlocked but just 0 to 2 can be raided, as that comparison leaves out
// the current floor.
BasicNodeVis::Setup TempleRegionCell::SetupOf(std::int32_t floor) const {
  const std::string other = templeRegion_->GetCurrencyOverride();
  const QxWorldMap_TempleProgress progress = LocalPlayer().Get<WorldMap>().GetTempleProgress(regionKey_);
  return {.region = templeRegion_,
          .node = templeRegion_->GetNodeDataAtIndex(floor),
          .unlocked = unlocked_ && floor <= progress.currentNodeIndex,
          .attempted = unlocked_ && floor <= progress.highestAttemptedIndex,
          .isRaidable = floor < progress.currentNodeIndex,
          .missionType = other == "dungeon_event_key" ? MissionType::DungeonEventBattle : MissionType::TempleBattle,
          .currencyKey = other.empty() ? "temple_key" : other};
}

void TempleRegionCell::SetNodeContainerActive(bool active) { SafeSetActive(nodesContainer, active); }

void TempleRegionCell::SetProgressBarShowing(bool showing) {
  isProgressMode_ = showing;
  SafeSetActive(progressContainer, showing);
}

void TempleRegionCell::OnStep() {
  // A refresh sets the counter to 29, the next 29 calls count it down and return, and the one
  // after finds 0. Starting from 0, calls 1, 31 and 61 refresh.
  if (framesUntilRefresh_-- > 0) return;
  framesUntilRefresh_ = TICK_FRAME_DELAY - 1;
  if (unlocked_ && !regionKey_.empty()) RefreshStatus();
}

void TempleRegionCell::RefreshStatus() {
  ShowTime();
  // An always active region skips the time check. For others a passed closes_ hides the raid bar,
  // although templeRegion_ stays set until the next SetView.
  if (templeRegion_ && (templeRegion_->IsAlwaysActive() || closes_ > ClientTime::CurrentTime()))
    ShowRaid();
  else
    SetProgressBarShowing(false);
}

void TempleRegionCell::ShowRaid() {
  const auto& raid = templeRegion_->raidTask();
  SetProgressBarShowing(raid != nullptr);
  SetNodeContainerActive(!raid);
  SafeSetActive(difficultiesLabel, !raid);
  if (!raid) return;
  const bool isComplete = raid->IsComplete();
  // A complete raid counts as 1 without asking GetRaidProgress, so the bar is full whenever
  // completeButton shows.
  const float progress = isComplete ? 1 : raid->GetRaidProgress();
  SafeSetActive(viewProgressButton, !isComplete);
  SafeSetActive(completeButton, isComplete);
  NullSafeSetText(progressText, PercentText(progress));
  progressSlider->SetValue(progress);
}

}  // namespace corvane
