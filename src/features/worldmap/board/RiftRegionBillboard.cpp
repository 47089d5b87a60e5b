/*
 * Keeps the panel of a map region in step with the region and points a marker at its airship.
 * InternalUpdate places the marker in each step, but runs SyncBillboard only when frameCounter is
 * full. SyncBillboard applies a row of the views table when the state has changed, and SetView
 * then refreshes times, progress and buttons on top of it. A change of the region just fills
 * frameCounter, so the work happens in the next step. The icons give way to each other: the
 * progress panel hides the currency indicator, and either of them suppresses the festival icon.
 */
#include "features/worldmap/board/RiftRegionBillboard.h"

#include <cmath>
#include <numbers>
#include <utility>

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/coop/QxCoopTask.h"
#include "features/quests/QuestManager.h"
#include "features/raids/QxTask.h"
#include "features/raids/events.h"
#include "features/worldmap/board/FestivalWidget.h"
#include "features/worldmap/board/Indicators.h"
#include "features/worldmap/board/WorldPlane.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/ExploreRegion.h"
#include "foundation/Localized.h"
#include "foundation/Random.h"
#include "foundation/TimeTools.h"
#include "ui/CameraService.h"
#include "ui/controls/QxSliderExtensions.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyFullIndicator.h"
#include "ui/texts/PercentText.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using engine::Vec2;
using engine::Vec3;
using State = QxWorldMap_ServerRegionState;

/// The display for each state of a region. Battles do not change it.
constexpr struct {
  State state;
  // Both are localization keys, and an empty one clears the text. The flags switch
  // progressContainer, the slider with its percentage, collectButton and viewProgressButton.
  // SetView may override them afterwards, for example once a raid is complete.
  const char *status, *header;
  bool block, bar, complete, viewProgress;
} views[] = {
    {State::RiftRegionStateUnexplored, "", "", false, false, false, false},
    {State::RiftRegionStateExplored, "", "worldmap_region_explore_complete", true, false, true, false},
    {State::RiftRegionStateExploredRewardsClaimed, "", "", false, false, false, false},
    {State::RiftRegionRaiding, "", "", true, true, false, true},
    {State::RiftRegionStateInactive, "worldmap_region_inactive", "", false, false, false, false},
};

std::string TextOf(const char* key) { return *key ? Localized(key) : std::string(); }

// A part that is not bound counts as hidden. A SceneObject is asked directly, a component through
// the object it belongs to.
template <class T>
bool Shows(const engine::Ref<T>& part) {
  if (!part) return false;
  if constexpr (std::is_same_v<T, engine::SceneObject>)
    return part->ActiveSelf();
  else
    return part->Object().ActiveSelf();
}

}  // namespace

void RiftRegionBillboard::Bind(engine::Binding& bind) {
  using enum engine::Need;
  // Each of these parts may be missing from a layout, so code that uses one must test it or go
  // through the helpers that accept null.
  bind("festivalWidget", festivalWidget, Optional);
  bind("statusText", statusText, Optional);
  bind("headerText", headerText, Optional);
  bind("progressText", progressText, Optional);
  bind("progressSlider", progressSlider, Optional);
  bind("collectButton", collectButton, Optional);
  bind("viewProgressButton", viewProgressButton, Optional);
  bind("progressContainer", progressContainer, Optional);
  bind("airshipOverlay", airshipOverlay, Optional);
  bind("airshipPointerOverlay", airshipPointerOverlay, Optional);
  bind("airshipButton", airshipButton, Optional);
  bind.Value("sidePadding", padding_[0], {0.18f, 0.265f});  // room for the buttons of the screen
  bind.Value("endPadding", padding_[1], {0.27f, 0.19f});
}

void RiftRegionBillboard::OnCreated() {
  // Must be read before PlaceAirshipOverlay moves the marker, because each later placement starts
  // from this resting position.
  if (airshipOverlay) airshipOverlayStart_ = airshipOverlay->GetPlace().position;
  NullSafeSetTextFromLoc(engine::Ref(GetTextLabel(collectButton)), "ui_complete");
  // Looks up the callback at the time of the tap. The buttons are therefore connected once here,
  // although Init supplies the callback separately and may replace it.
  const auto tapped = [this] {
    if (setup_.onClicked) setup_.onClicked();
  };
  if (viewProgressButton) viewProgressButton->onClick.Add(tapped);
  if (collectButton) collectButton->onClick.Add(tapped);
  if (airshipButton) airshipButton->onClick.Add([this] { MoveCameraHere(); });
  SafeSetActive(progressContainer, false);
  SafeSetActive(airshipOverlay, false);
  SafeSetActive(statusText, false);
  Listen<EventsUpdatedEvent>([this](const auto&) { UpdateFestivalIndicators(); });
  Listen<RaidBeganMessage>([this](const auto& message) {
    if (message.region == setup_.region) ComeIntoView();
  });
}

void RiftRegionBillboard::MoveCameraHere() const {
  if (setup_.target) EventManager::Fire(CameraMoveToMessage(WorldPlane::PositionOf(*setup_.target), 0.2f));
}

void RiftRegionBillboard::Init(Setup setup) {
  // The callback is held back until the end, so the hooks called below find none in setup_.
  const auto onClicked = std::exchange(setup.onClicked, nullptr);
  setup_ = std::move(setup);
  SetRegion(setup_.region);
  lastState_ = static_cast<std::int32_t>(State::RiftRegionStateInactive);
  UpdateCurrencyFullIndicator();
  UpdateFestivalIndicators();
  SyncBillboard();
  SyncAirshipOverlay();
  setup_.onClicked = onClicked;
}

void RiftRegionBillboard::SetRegion(std::shared_ptr<BaseRiftRegion> region) {
  // Assigning the new subscription drops the one to the previous region. Without a region, an
  // empty subscription takes its place.
  regionUpdated_ =
      region ? region->regionUpdatedDelegate.Add([this](const auto&) { RegionUpdated(); }) : Subscription();
  setup_.region = std::move(region);
  RegionUpdated();
}

void RiftRegionBillboard::InternalUpdate() {
  // Without a region, neither the panel nor the marker is updated here.
  if (!setup_.region) return;
  if (frameCounter >= TICK_FRAME_DELAY) {
    SyncBillboard();
    ShowStatusText();
    // The increment below follows in the same step, so the next refresh comes 60 steps later. That
    // is one second at 60 frames per second and two at 30.
    frameCounter = 0;
  }
  SyncAirshipOverlay();
  ++frameCounter;
}

// Changes the visibility alone. UpdateState and SetView write the words even while the label is
// hidden.
void RiftRegionBillboard::ShowStatusText() {
  SafeSetActive(statusText, LocalPlayer().Get<QuestManager>().IntroTutorialsCompleted());
}

void RiftRegionBillboard::SyncBillboard() {
  if (!setup_.region) return;
  if (static_cast<std::int32_t>(setup_.region->regionState) != lastState_) UpdateState();
  UpdateFestivalIndicators();
  SetView();
}

void RiftRegionBillboard::UpdateState() {
  if (!setup_.region) return;
  // Remembered as a number so that -1 can stand for no state applied yet. SyncBillboard compares
  // against it to skip the table while the state stays the same.
  lastState_ = static_cast<std::int32_t>(setup_.region->regionState);
  for (const auto& view : views) {
    // A state without a row leaves the parts as they are.
    if (view.state != setup_.region->regionState) continue;
    NullSafeSetText(statusText, TextOf(view.status));
    NullSafeSetText(headerText, TextOf(view.header));
    SafeSetActive(progressContainer, view.block);
    SafeSetActive(progressSlider, view.bar);
    SafeSetActive(progressText, view.bar);
    SafeSetActive(collectButton, view.complete);
    SafeSetActive(viewProgressButton, view.viewProgress);
  }
  // Has to come before the festival icon, which checks whether this indicator is visible.
  UpdateCurrencyFullIndicator();
  UpdateFestivalIndicators();
}

// --- state of the region ---

/// Updates the remaining time once per second.
void RiftRegionBillboard::ShowTimeLeft(const char* textKey, float seconds) {
  // With 90 seconds shown, 89.5 changes nothing, while 88.7 differs by more than one and is
  // written as 88.
  if (std::abs(seconds - lastExpirationTime_) <= 1) return;
  lastExpirationTime_ = seconds;
  NullSafeSetText(statusText, Localized(textKey, {TimeTools::GetPrettyStringForSeconds(std::floor(seconds))}));
}

void RiftRegionBillboard::ShowExploration() {
  const auto* region = dynamic_cast<const ExploreRegion*>(setup_.region.get());
  if (!region) return;
  const auto& exploration = region->explorationTask();
  // The table hides the panel for an unexplored region, so a running exploration has to bring it
  // back here. When the task ends, the same line hides it again.
  SafeSetActive(progressContainer, exploration != nullptr);
  SafeSetActive(viewProgressButton, exploration != nullptr);
  if (exploration) {
    const double seconds = std::floor(exploration->SecondsRemainingOnTask());
    NullSafeSetText(headerText,
                    Localized("worldmap_region_explored_in", {TimeTools::GetPrettyStringForSeconds(seconds)}));
    return NullSafeSetText(statusText, "");
  }
  NullSafeSetText(headerText, "");
  // A region about to expire shows that countdown in preference to the time an exploration would
  // take.
  if (const auto& expiration = region->expirationTask())
    return ShowTimeLeft("worldmap_regionView_inactive_in", expiration->SecondsRemainingOnTask());
  if (const std::int64_t seconds = region->ExplorationSecondsTotalForHeroes(); seconds >= 1)
    NullSafeSetText(statusText, Localized("worldmap_region_explore_in",
                                          {TimeTools::GetPrettyStringForSeconds(static_cast<double>(seconds))}));
}

void RiftRegionBillboard::SetView() {
  const BaseRiftRegion* region = setup_.region.get();
  if (!region) return;
  const auto* coop = dynamic_cast<const CoopRegion*>(region);
  switch (region->regionState) {
    case State::RiftRegionStateUnexplored:
      ShowExploration();
      break;
    case State::RiftRegionStateExploredRewardsClaimed:
      // Three cases: no expiration clears the text, a finished one reports the region as inactive,
      // and a running one counts down.
      if (const auto* rift = dynamic_cast<const ExploreRegion*>(region)) {
        const auto& expiration = rift->expirationTask();
        if (!expiration)
          NullSafeSetText(statusText, "");
        else if (expiration->IsComplete())
          NullSafeSetText(statusText, Localized("worldmap_region_inactive"));
        else
          ShowTimeLeft("worldmap_region_inactive_in", expiration->SecondsRemainingOnTask());
      }
      break;
    case State::RiftRegionRaiding:
      // Cooperative regions are left out because ShowCoopTask decides about their panel below. For
      // the others, completion swaps the bar and the progress button for collectButton, although
      // the state of the region is still raiding.
      if (const auto& raid = region->raidTask(); raid && !coop) {
        const bool isComplete = raid->IsComplete();
        SafeSetActive(progressSlider, !isComplete);
        SafeSetActive(progressText, !isComplete);
        SafeSetActive(collectButton, isComplete);
        SafeSetActive(viewProgressButton, !isComplete);
        NullSafeSetText(headerText, Localized(isComplete ? "worldmap_raid_complete" : "worldmap_raid_raiding"));
        if (!isComplete) ShowProgress(raid->GetRaidProgress());
      }
      break;
    default:
      break;
  }
  // Runs after the switch so that the cooperative task has the last word on the panel.
  if (coop) ShowCoopTask(coop->coopTask().get());
  // The code above may have shown or hidden progressContainer, on which this indicator depends.
  UpdateCurrencyFullIndicator();
}

void RiftRegionBillboard::ShowCoopTask(const QxCoopTask* task) {
  // Tested before the raid, so a finished raid offers its result instead of a full bar. With no
  // task, or one that is neither finished nor a raid, the panel is hidden.
  if (task && (task->HasResult() || task->IsComplete())) return ShowCompleteButton();
  if (task && task->IsRaid()) return ShowViewProgressButton(task->GetRaidProgress());
  SafeSetActive(progressContainer, false);
  SafeSetActive(statusText, false);
}

void RiftRegionBillboard::ShowProgress(float progress) {
  // Skips changes below one percent, but lets a full value through: going from 0.995 to 1 is a
  // step of just 0.005 and must still fill the bar. The initial -1 makes sure that a first value
  // of 0 is written.
  if (progress < 1 && std::abs(lastProgress_ - progress) < 0.01f) return;
  lastProgress_ = progress;
  NullSafeSetText(progressText, PercentText(progress));
  SafeSetValue(progressSlider, progress);
}

void RiftRegionBillboard::ShowCompleteButton() {
  SafeSetActive(progressContainer, true);
  SafeSetActive(collectButton, true);
  SafeSetActive(viewProgressButton, false);
  SafeSetActive(progressSlider, false);
  SafeSetActive(headerText, false);
  SafeSetActive(statusText, false);
}

void RiftRegionBillboard::ShowViewProgressButton(float progress) {
  SafeSetActive(progressContainer, true);
  SafeSetActive(collectButton, false);
  SafeSetActive(viewProgressButton, true);
  SafeSetActive(progressSlider, true);
  SafeSetActive(headerText, false);
  SafeSetActive(statusText, false);
  ShowProgress(progress);
}

// --- icons ---

void RiftRegionBillboard::UpdateCurrencyFullIndicator() {
  const auto& indicator = setup_.currencyFullIndicator;
  SafeSetActive(indicator, indicator && indicator->IsUnlocked() && !Shows(progressContainer));
}

void RiftRegionBillboard::UpdateFestivalIndicators() {
  const auto& indicator = setup_.currencyFullIndicator;
  // The currency indicator counts as competition when its object is switched on and it also
  // reports itself active.
  UpdateFestivalIndicators(Shows(progressContainer) || (Shows(indicator) && indicator->IsActive()));
}

void RiftRegionBillboard::UpdateFestivalIndicators(bool anyOthersActive) {
  try {
    // Without a check the billboard is active. The result governs the whole object at the end, not
    // just the icon.
    const bool isActive = !setup_.checkIfActive || setup_.checkIfActive();
    std::vector<MapIcon> icons;
    if (isActive && !anyOthersActive && festivalWidget)
      icons = FindIcons(setup_.indicatorLocation, setup_.festivalCurrencies);
    SafeSetActive(festivalWidget, !icons.empty());
    if (!icons.empty()) {
      // The choice is made anew at each refresh, so several running festivals take turns at
      // random. The list can be filled only if festivalWidget exists, which is why it is used
      // without a test.
      const auto& [bundle, icon] = icons[Random::Index(icons.size())];
      festivalWidget->SafeInitIcon(bundle, icon, [this] {
        if (setup_.onClicked) setup_.onClicked();
      });
    }
    Object().SetActive(isActive);
  } catch (const std::exception& error) {
    // A failure in the check or the icon lookup hides this billboard and is logged, instead of
    // reaching the caller's update.
    Object().SetActive(false);
    Logger::Exception(error, "Exception in RiftRegionBillboard.UpdateFestivalIndicators", Logger::LocalAndRemote,
                      {{"RegionKey", setup_.region ? setup_.region->regionKey : ""}});
  }
}

// --- airship ---

void RiftRegionBillboard::SyncAirshipOverlay() {
  PlaceAirshipOverlay(setup_.region && setup_.region->HasOccupiedItems());
}

void RiftRegionBillboard::PlaceAirshipOverlay(bool isOut) {
  if (!isOut || !airshipOverlay || !setup_.target) return SafeSetActive(airshipOverlay, false);
  // The panel has no size before its first layout.
  const bool hasPanel = Shows(progressContainer) && progressContainer->CanvasRect().height > 0;
  const bool isInView = ButtonAreas().Reached(hasPanel ? *progressContainer : Object()) <= 0;
  // The order of the conditions matters. The request stays pending until the panel has a size, and
  // is then used up even if no movement is needed, so the camera is not pulled back in later
  // steps.
  if (hasPanel && std::exchange(comesIntoView_, false) && !isInView) MoveCameraHere();
  const auto& camera = Services::Get<CameraService>();
  if (!camera.HasCamera()) return Logger::Error("Camera main is null", Logger::LocalAndRemote);

  const Vec2 origin = WorldPlane::PositionOf(Object()), start = origin + airshipOverlayStart_;
  // Viewport coordinates run from 0 to 1 across the display, so values outside of that range lie
  // off screen.
  const Vec3 view = camera.WorldToViewportPoint({start.x, start.y, 0});
  const Vec3 middle = camera.WorldToViewportPoint(camera.GetPosition());
  const Vec2 way{view.x - middle.x, view.y - middle.y};
  Vec2 at{view.x, view.y};
  bool isClamped = false;
  // Moves the marker to the edge, on the line from the centre of the display.
  if (const float edge = std::clamp(at.x, padding_[0].x, 1 - padding_[0].y); edge != at.x) {
    // Example with the default margins, which allow x from 0.18 to 0.735, and a middle of 0.5: a
    // marker at (1.5, 2.5) has the way (1, 2). It moves to x = 0.735 and y = 0.5 + 2 * 0.235 =
    // 0.97.
    at = {edge, middle.y + way.y * (edge - middle.x) / way.x};
    isClamped = true;
  }
  // Works on the result of the first correction. In the example, 0.97 exceeds the limit of 0.81,
  // so y becomes 0.81 and x = 0.5 + 1 * 0.31 / 2 = 0.655. This step moves the point towards the
  // middle, so x stays within its margins.
  if (const float edge = std::clamp(at.y, padding_[1].x, 1 - padding_[1].y); edge != at.y) {
    at = {middle.x + way.x * (edge - middle.y) / way.y, edge};
    isClamped = true;
  }
  const Vec3 world = camera.ViewportToWorldPoint({at.x, at.y, view.z});
  // The marker is placed relative to the billboard, hence the subtraction. If nothing was clamped,
  // the result is its resting position again.
  airshipOverlay->SetPosition(Vec2{world.x, world.y} - origin);
  // At the edge, the marker would cover an island or panel that is still in view and needs no pointer.
  airshipOverlay->SetActive(!isClamped || !isInView);

  SafeSetActive(airshipPointerOverlay, isClamped);
  if (airshipPointerOverlay && isClamped) {
    engine::Place place = airshipPointerOverlay->GetPlace();
    // In degrees, counted from the right: a way straight up gives 90, one to the left 180.
    place.rotation = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
    airshipPointerOverlay->SetPlace(place);
  }
  // A tap moves the camera to the region, which is useful only while the marker stands in for a
  // place further out.
  if (airshipButton) airshipButton->SetInteractable(isClamped);
}

// --- small billboard ---

void SimpleRegionBillboard::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("viewProgressButton", viewProgressButton_, Optional);
  bind("progressContainer", progressContainer_, Optional);
  bind("collectButtonText", collectButtonText_, Optional);
  bind("headerText", headerText_, Optional);
  bind.Value("minScale", minScale_, minScale_);
}

void SimpleRegionBillboard::Init(std::function<void()> onClicked) {
  // Multiplies the current scale, so each call enlarges the mark again: with the default factor, 1
  // becomes 1.5 and a second call makes it 2.25.
  Object().SetScale(Object().GetPlace().scale * minScale_);
  NullSafeSetTextFromLoc(collectButtonText_, collectButtonTextLoc());
  NullSafeSetTextFromLoc(headerText_, headerTextLoc());
  // The handler is added to those already there and does not replace them.
  if (viewProgressButton_ && onClicked) viewProgressButton_->onClick.Add(std::move(onClicked));
  SafeSetActive(progressContainer_, true);
}

}  // namespace corvane
