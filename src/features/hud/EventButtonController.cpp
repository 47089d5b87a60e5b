#include "features/hud/EventButtonController.h"

#include <limits>

#include "account/items/ItemTexts.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "gamedata/events.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextMarqueeComponent.h"

namespace corvane {
namespace {

constexpr std::int32_t Last = std::numeric_limits<std::int32_t>::max();
/// Sorts active events before all upcoming ones: 700 days in seconds.
constexpr std::int32_t headStart = 60'480'000;

}  // namespace

void EventButtonController::Bind(engine::Binding& bind) {
  bind("eventImage", eventImage);
  bind("eventNameText", eventNameText_);
  bind("eventTimeText", eventTimeText_);
}

void EventButtonController::OnCreated() {
  if (auto* button = Object().Get<engine::Button>()) button->onClick.Add([this] { OnButtonClicked(); });
  Listen<LocaleChanged>([this](const auto&) {
    RefreshDisplay();
    RefreshTimeDisplay();
  });
}

void EventButtonController::OnEnabled() { Run(Count()); }

engine::Routine EventButtonController::Count() {
  for (;;) {
    co_await engine::RealSeconds(1);
    RefreshTimeDisplay();
  }
}

void EventButtonController::Init(const std::string& id) {
  eventID = id;
  isActive_ = false;
  sortValue_ = displayPriority_ = Last;
  if (!GetDataRow()) {
    // Logged here once, instead of on each refresh.
    Logger::Warning("Unknown event ID", Logger::LocalAndRemote, {{"eventID", id}});
    return;
  }
  RefreshDisplay();
  RefreshTimeDisplay();
}

HudIcon::Rank EventButtonController::GetRank() const {
  return {!isActive_, displayPriority_, sortValue_, eventID.find("hero_event") != std::string::npos, eventID};
}

Row EventButtonController::GetDataRow() const { return GameData::Current().eventsData.Find(eventID); }

std::string EventButtonController::GetTimeSpanID() const { return GetDataRow().GetOr("activeTimespan", ""); }

void EventButtonController::RefreshDisplay() {
  const Row row = GetDataRow();
  if (!row) return;
  displayPriority_ = row.GetOr("displayPriority", Last);
  SetEventName(Localized(TextsOf(row).name));
  SetButtonImagery();
}

EventButtonController::Texts EventButtonController::TextsOf(const Row& row) const {
  return {row.GetOr("eventDisplayID", ""), row.GetOr("eventTypeID", ""), name_, time_};
}

void EventButtonController::SetButtonImagery() {
  const Row row = GetDataRow();
  if (!row.Has("icon")) return;
  SafeSetSpriteAsync(eventImage, "events", row.GetOr("icon", ""),
                     {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
}

void EventButtonController::RefreshTimeDisplay() {
  if (!GetDataRow()) return;
  const DateTime now = ClientTime::CurrentTime();
  const std::string span = GetTimeSpanID();
  isActive_ = IsTimeWithinTimespan(now, span);
  const DateTime until = isActive_ ? GetCurrentTimespanEnd(now, span) : GetNextTimespanStart(now, span);
  const bool isOver = !isActive_ && (until == Never || until <= now);
  Object().SetActive(!isOver);
  if (isOver) return;
  const double seconds = (until - now).TotalSeconds();
  sortValue_ = TruncateToInt32(seconds) - (isActive_ ? headStart : 0);
  SetEventTime(Localized(isActive_ ? "events_time_remaining" : "events_starts_in",
                         {TimeTools::GetPrettyStringForSeconds(seconds)}));
}

void EventButtonController::SetEventName(std::string name) {
  if (std::exchange(name_, std::move(name)) != name_) RefreshDisplayNameAndTime();
}

void EventButtonController::SetEventTime(std::string time) {
  if (std::exchange(time_, std::move(time)) != time_) RefreshDisplayNameAndTime();
}

void EventButtonController::RefreshDisplayNameAndTime() {
  if (eventNameText_ && eventNameText_ == eventTimeText_)
    return eventNameText_->SetText(Localized("events_combined_desc_time", {name_, time_}));
  if (eventNameText_) eventNameText_->SetText(name_);
  if (eventTimeText_) eventTimeText_->SetText(time_);
}

void EventButtonController::OnButtonClicked() {
  const Row row = GetDataRow();
  if (!row) return;
  Texts texts = TextsOf(row);
  if (!openEventDialog || !openEventDialog(texts.dialog, isActive_))
    TellPlayer(std::move(texts.title), std::move(texts.description));
}

}  // namespace corvane
