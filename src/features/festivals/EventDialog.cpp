/*
 * Fills a dialog from one row of event data and keeps its countdown running. SpawnFromData opens
 * the template named in the row and calls InitFromData, which remembers the key and passes the row
 * to Fill for pictures, texts, dates and buttons. The handlers look the row up again by eventKey_,
 * so InitFromData has to come before any tap. A change of language repeats the filling with the
 * remembered key and state.
 */
#include "features/festivals/EventDialog.h"

#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/festivals/EventActions.h"
#include "foundation/LocalTime.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "gamedata/events.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

Row Find(const std::string& eventKey) { return GameData::Current().dynamicEventDialogData.Find(eventKey); }

void ShowText(const engine::Ref<engine::Text>& label, const std::string& key) {
  SafeSetActive(label, !key.empty());
  if (!key.empty()) NullSafeSetTextFromLoc(label, key);
}

// Looks at the button's own active flag, which ShowButtons sets. An unbound button counts as
// hidden.
bool Shows(const engine::Ref<engine::Button>& button) { return button && button->Object().ActiveSelf(); }

// Builds the column name: number 2 and "action" read "button2_action". A missing column gives an
// empty text.
std::string Cell(const Row& event, int number, const char* what) {
  return event.GetOr("button" + std::to_string(number) + '_' + what, "");
}

}  // namespace

bool EventDialog::SpawnFromData(const std::string& eventKey, bool isActiveNow) {
  const Row event = Find(eventKey);
  if (!event) return false;
  // The callback captures key and state by value, so it does not depend on the caller's arguments
  // staying alive.
  ScreenDirector::Director().PushDialogWithKey(event.GetOr("template_key", ""),
                                               [=](EventDialogScreenDialogController& screen) {
                                                 if (screen.dialog) screen.dialog->InitFromData(eventKey, isActiveNow);
                                               });
  return true;
}

void EventDialog::Bind(engine::Binding& bind) {
  using enum engine::Need;
  // Templates may leave out any of these parts, so the code below checks references or uses
  // null-safe helpers.
  bind("titleText", titleText, Optional);
  bind("eventNameText", eventNameText, Optional);
  bind("dateText", dateText, Optional);
  bind("countdownText", countdownText, Optional);
  bind("descText1", descText1, Optional);
  bind("descText2", descText2, Optional);
  bind("descText3", descText3, Optional);
  bind("descText4", descText4, Optional);
  bind("button1", button1, Optional);
  bind("button2", button2, Optional);
  bind("okButton", okButton, Optional);
  bind("helpButton", helpButton, Optional);
  bind("background", background, Optional);
}

void EventDialog::OnCreated() {
  if (button1) button1->onClick.Add([this] { OnTapped(1); });
  if (button2) button2->onClick.Add([this] { OnTapped(2); });
  if (okButton)
    okButton->onClick.Add([this] {
      // Follows the rule of ShowButtons: the third action belongs to this button only while one of
      // the other two is shown. Otherwise it carries the default label and must not perform the
      // action.
      const bool isThird = (Shows(button1) || Shows(button2)) && !Cell(Find(eventKey_), 3, "action").empty();
      if (isThird) OnTapped(3);
    });
  if (helpButton)
    helpButton->onClick.Add(
        [this] { ScreenDirector::Director().PushDialogWithKey(Find(eventKey_).GetOr("helpScreenKey", "")); });
  Listen<LocaleChanged>([this](const auto&) {
    // The key is empty until InitFromData has run, and there is nothing to translate before that.
    if (!eventKey_.empty()) InitFromData(eventKey_, isActive_);
  });
}

void EventDialog::OnEnabled() {
  // ShowDates does not start the countdown while the component is inactive, so it starts here. An
  // unset end means that there is nothing to count.
  if (endTimespan_ != DateTime()) countdown_ = Run(RefreshTimeDisplay());
}

void EventDialog::ShowImage(const engine::Ref<engine::Image>& image, const std::string& reference) {
  SafeSetActive(image, !reference.empty());
  if (reference.empty()) return;
  const std::size_t bar = reference.find('|');
  if (bar == reference.npos)
    SafeSetSpriteAsync(image, "shared", reference);
  else
    SafeSetSpriteAsync(image, reference.substr(0, bar), reference.substr(bar + 1));
}

void EventDialog::InitFromData(const std::string& eventKey, bool isActiveNow) {
  eventKey_ = eventKey;
  isActive_ = isActiveNow;
  Fill(Find(eventKey));
}

void EventDialog::Fill(const Row& event) {
  ShowImage(background, event.GetOr("background_image", ""));
  ShowText(titleText, event.GetOr("title", ""));
  ShowText(eventNameText, event.GetOr("name", ""));
  const engine::Ref<engine::Text> texts[] = {descText1, descText2, descText3, descText4};
  // The labels are numbered from 1, so descText1 takes "desc1" and descText4 takes "desc4".
  for (int number = 1; const auto& label : texts) ShowText(label, event.GetOr("desc" + std::to_string(number++), ""));
  ShowDates(event);
  SafeSetActive(helpButton, event.Has("helpScreenKey"));
  ShowButtons(event);
}

/// Shows the dates of the first timespan that is running or upcoming.
void EventDialog::ShowDates(const Row& event) {
  const std::string text = event.GetOr("date_string", "");
  ShowText(dateText, text);
  SafeSetActive(countdownText, false);
  // Countdown and times are reset before the early returns. Otherwise a refill without dates would
  // keep the old countdown, and OnEnabled would start it again.
  countdown_.Stop();
  startTimespan_ = endTimespan_ = {};
  if (text.empty()) return;
  const DateTime now = ClientTime::CurrentTime();
  const std::string timespans = event.GetOr("timespan", "");
  for (const std::string_view id : Split(timespans, ',')) {
    const auto span = GetTimeSpanData(id);
    // Skips unknown timespans and those that are neither running nor still to start. If the first
    // id has its start yesterday and is over, and the second starts tomorrow, the second is used.
    // The order in the list decides, not the earliest start.
    if (!span || (!IsTimeWithinTimespan(now, id) && span->nextStart <= now)) continue;
    startTimespan_ = span->nextStart;
    // The last open day, not the day after it.
    endTimespan_ = GetNextTimespanEnd(now, id) - TimeSpan::FromMilliseconds(1);
    // A running event shows when the current span began, since nextStart may already mean a later
    // one. An end at 00:00 on the 8th has by now become 23:59:59.999 on the 7th.
    const DateTime from = isActive_ ? GetCurrentTimespanStart(now, id) : startTimespan_;
    NullSafeSetTextFromLoc(dateText, text, {LocalTime(from), LocalTime(endTimespan_)});
    if (ActiveAndEnabled()) countdown_ = Run(RefreshTimeDisplay());
    return;
  }
}

engine::Routine EventDialog::RefreshTimeDisplay() {
  // Ends at once if the template has no countdown label. At zero the label is hidden but the loop
  // goes on; isActive_ changes only through InitFromData, so an upcoming event does not turn into
  // a running one here.
  while (countdownText) {
    const DateTime until = isActive_ ? endTimespan_ : startTimespan_;
    const double left = (until - ClientTime::CurrentTime()).TotalSeconds();
    SafeSetActive(countdownText, left > 0);
    NullSafeSetTextFromLoc(countdownText, isActive_ ? "events_time_remaining" : "events_starts_in",
                           {TimeTools::GetPrettyStringForSeconds(left)});
    co_await engine::RealSeconds(1);
  }
}

/// The last button only closes the dialog if the other two are hidden or if it has no action.
void EventDialog::ShowButtons(const Row& event) const {
  const auto show = [&](const engine::Ref<engine::Button>& button, int number) {
    const std::string text = Cell(event, number, "text"), action = Cell(event, number, "action");
    const bool onlyCloses = button == okButton && action.empty();
    // A button needs a text and an action that leads somewhere; only the last one may do without
    // an action. A text with an unknown action therefore stays hidden.
    const bool isShown = button && !text.empty() && (onlyCloses || LeadsOn(action));
    SafeSetActive(button, isShown);
    if (!isShown) return false;
    NullSafeSetTextFromLoc(engine::Ref(GetTextLabel(button)), text);
    const std::string picture = Cell(event, number, "image");
    if (!picture.empty()) ShowImage(engine::Ref(button->Object().Get<engine::Image>()), picture);
    return true;
  };
  SafeSetActive(button1, false);
  SafeSetActive(button2, false);
  // Two separate calls, because joining them with || would skip the second button whenever the
  // first is shown. Before the start neither is tried.
  const bool first = isActive_ && show(button1, 1), second = isActive_ && show(button2, 2);
  if (first || second) return void(show(okButton, 3));
  SafeSetActive(okButton, true);
  if (okButton) NullSafeSetTextFromLoc(engine::Ref(GetTextLabel(okButton)), "default_dialog_confirm_button_title");
}

void EventDialog::OnTapped(int number) const {
  const Row event = Find(eventKey_);
  const std::string timespans = event.GetOr("timespan", "");
  // Checked again at the tap, as the dialog can stay open past the end of the event. An event
  // without timespans does not expire.
  if (timespans.empty() || AreAnyTimesWithinTimespan(timespans, false))
    return PerformAction(Cell(event, number, "action"));
  TellPlayer("event_dialog_expired_title", "event_dialog_expired_msg");
  if (button1) button1->SetInteractable(false);
}

void EventDialogScreenDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("dialog", dialog);
}

}  // namespace corvane
