/*
 * Builds the option list anew at each opening and destroys it on closing. Open copies the list
 * template into the surrounding screen, adds an entry for each option, then lets the list place
 * itself next to the button. A tap on an entry goes through Choose, which closes the list before
 * it reports a change.
 */
#include "ui/controls/Dropdown.h"

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"
#include "ui/screens/ScreenController.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

/// Returns the screen or dialog that contains the part, otherwise the canvas.
engine::SceneObject& WholeScreen(const engine::SceneObject& part) {
  for (engine::SceneObject* at = part.Parent(); at; at = at->Parent())
    if (at->Get<ScreenController>()) return *at;
  return engine::Canvas::Of(part)->Object();
}

}  // namespace

void DropdownOption::Bind(engine::Binding& bind) {
  bind("caption", caption);
  bind("chosenMark", chosenMark, engine::Need::Optional);
}

void DropdownList::Bind(engine::Binding& bind) {
  bind("window", window_);
  bind("options", options);
  bind("option", option);
}

void DropdownList::PlaceAt(const engine::SceneObject& opener, int chosen) {
  const engine::Rect at = opener.CanvasRect(), whole = Object().CanvasRect();
  const float below = at.y - whole.y, above = whole.Top() - at.Top();
  const float height = engine::Layout::PreferredSize(*options).y;
  // Opens downwards if the whole list fits or if there is at least as much room as above. With a
  // height of 300, 200 below and 500 above, it opens upwards; with a height of 600, 200 below and
  // 150 above, it opens downwards and is cut to 200.
  const bool down = below >= std::min(height, above);
  engine::Place place = window_->Object().GetPlace();
  place.anchorMin = place.anchorMax = {0, 0};
  // The pivot is the edge that touches the button, so the list grows away from it.
  place.pivot = {0, down ? 1.0f : 0.0f};
  place.position = {at.x - whole.x, (down ? at.y : at.Top()) - whole.y};
  place.size = {at.width, std::min(height, down ? below : above)};
  window_->Object().SetPlace(place);
  // Treats all entries as equally high; the maximum avoids a division by zero. For entry 10 at 40
  // each in a window of 200, the scroll position is 400 - 100 = 300, which aims at the middle of
  // the window.
  const float each = height / static_cast<float>(std::max<std::size_t>(options->Children().size(), 1));
  window_->ScrollTo({0, each * static_cast<float>(chosen) - place.size.y / 2});
}

void Dropdown::Bind(engine::Binding& bind) {
  bind("caption", caption_);
  bind("listTemplate", listTemplate_);
}

void Dropdown::OnCreated() {
  Object().GetOrAdd<engine::Button>().onClick.Add([this] { Open(); });
}

void Dropdown::SetOptions(std::vector<std::string> options, int chosen) {
  // An open list would still show the old options and report their indices.
  Close();
  options_ = std::move(options);
  SetChosen(chosen);
}

void Dropdown::SetChosen(int index) {
  chosen_ = index;
  // A negative index turns into a huge unsigned number, so one comparison catches both kinds of
  // invalid index.
  const auto option = static_cast<std::size_t>(index);
  NullSafeSetText(caption_, option < options_.size() ? options_[option] : "");
}

void Dropdown::Open() {
  if (list_ || options_.empty()) return;
  list_ = &listTemplate_.Copy(&WholeScreen(Object()));
  for (int i = 0; i < static_cast<int>(options_.size()); ++i) {
    auto& option = list_->option.Copy(list_->options.Get());
    option.caption->SetText(options_[static_cast<std::size_t>(i)]);
    if (option.chosenMark) option.chosenMark->SetActive(i == chosen_);
    option.Object().GetOrAdd<engine::Button>().onClick.Add([this, i] { Choose(i); });
    option.Object().SetActive(true);
  }
  list_->Object().GetOrAdd<engine::Button>().onClick.Add([this] { Close(); });
  list_->Object().SetActive(true);
  // Must follow the loop, because the placement measures the entries and counts them.
  list_->PlaceAt(Object(), chosen_);
  backKey_ = engine::Touch::OnBackKey([this] {
    Close();
    return true;
  });
}

void Dropdown::Close() {
  backKey_.reset();
  if (list_) list_->Object().Destroy();
}

void Dropdown::Choose(int index) {
  Close();
  if (index == chosen_) return;
  // Stored before the callback, so that handlers that read Chosen() get the new index.
  SetChosen(index);
  onChosen(index);
}

}  // namespace corvane
