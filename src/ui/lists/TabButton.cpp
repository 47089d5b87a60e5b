/*
 * Switches a tab between its images, shows or hides its content and reports taps to its group. A
 * tap only starts the highlight and calls the group, which answers through OnSelected and
 * OnUnSelected; these change the look and the content before they run the callbacks. While
 * highlighted_ is set, the highlight overrides the other looks, so a selection made during that
 * time becomes visible when the highlight ends.
 */
#include "ui/lists/TabButton.h"

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "foundation/EnumTable.h"
#include "ui/lists/TabButtonGroup.h"

namespace corvane {

void TabButton::Bind(engine::Binding& bind) {
  using engine::Need;
  bind("tabText", tabText, Need::Optional);
  bind("selectedImage", selectedImage_, Need::Optional);
  bind("unselectedImage", unselectedImage_, Need::Optional);
  bind("highlightedImage", highlightedImage_, Need::Optional);
  bind("disabledImage", disabledImage_, Need::Optional);
  bind("tabContentObject", tabContentObject, Need::Optional);
  bind("additionalContentObjects", additionalContentObjects_, Need::Optional);
  bind.Value("tabData", tabData, Object().Name());
  bind.Value("enableReselection", enableReselection_);
  bind("onSelected", onSelected);
  bind("onUnselected", onUnselected);
}

void TabButton::OnCreated() {
  Button().onClick.Add([this] { OnTapped(); });
  ConfigureVisibleButtonImage(false);
}

void TabButton::OnDisabled() {
  // The flag is cleared before the redraw, which reads it. Otherwise a tab hidden during its
  // highlight could come back with that look.
  if (std::exchange(highlighted_, false)) ConfigureVisibleButtonImage(IsSelected());
}

engine::Button& TabButton::Button() const { return Object().GetOrAdd<engine::Button>(); }

bool TabButton::Interactable() const { return Button().Interactable(); }

void TabButton::SetInteractable(bool interactable) {
  Button().SetInteractable(interactable);
  ConfigureVisibleButtonImage(false);
}

void TabButton::ConfigureVisibleButtonImage(bool selected) {
  // At most one image is shown, in the order highlighted, disabled, selected, unselected. A
  // selected tab that is not usable therefore shows the disabled image, and during a highlight
  // even that one is hidden.
  const bool usable = Interactable();
  const auto show = [](const engine::Ref<engine::SceneObject>& image, bool shown) {
    if (image) image->SetActive(shown);
  };
  show(highlightedImage_, highlighted_);
  show(disabledImage_, !highlighted_ && !usable);
  show(selectedImage_, !highlighted_ && usable && selected);
  show(unselectedImage_, !highlighted_ && usable && !selected);
}

bool TabButton::IsSelected() const { return !parentGroup_ || parentGroup_->CurrentlySelectedTabButton() == this; }

void TabButton::OnTapped() {
  if (highlightedImage_) {
    // A second tap within 0.3 seconds stops the first routine, whose end would otherwise cut the
    // new highlight short.
    StopRoutines();
    Run(Highlight());
  }
  if (parentGroup_) parentGroup_->OnTabButtonClicked(*this, enableReselection_);
}

engine::Routine TabButton::Highlight() {
  highlighted_ = true;
  ConfigureVisibleButtonImage(false);
  co_await engine::Seconds(0.3);
  highlighted_ = false;
  // The selection is read after the wait, because the tap may have changed it.
  ConfigureVisibleButtonImage(IsSelected());
}

void TabButton::OnSelected() {
  ConfigureVisibleButtonImage(true);
  ShowContent(true);
  onSelected();
}

void TabButton::OnUnSelected() {
  ConfigureVisibleButtonImage(false);
  ShowContent(false);
  onUnselected();
}

void TabButton::ShowContent(bool shown) {
  // Without a main content object the additional objects are left alone too.
  if (!tabContentObject) return;
  tabContentObject->SetActive(shown);
  for (const auto& object : additionalContentObjects_)
    if (object) object->SetActive(shown);
}

// --- tabs with an enum value ---

TabButton_HeroCrafting::TabData TabButton_HeroCrafting::TabDataEnum() const {
  constexpr std::pair<TabData, std::string_view> names[] = {{TabData::Limited, "Limited"},
                                                            {TabData::Mortal, "Mortal"},
                                                            {TabData::Shadow, "Shadow"},
                                                            {TabData::Ethereal, "Ethereal"}};
  return FindEnumIgnoringCase(tabData, names).value_or(TabData{});
}

TabButton_MortalShadowEthereal::TabData TabButton_MortalShadowEthereal::TabDataEnum() const {
  constexpr std::pair<TabData, std::string_view> names[] = {{TabData::Mortal, "Mortal"},
                                                            {TabData::ShadowEthereal, "ShadowEthereal"}};
  // Case does not matter, so "mortal" gives Mortal. Unknown text also gives Mortal, the enumerator
  // with value 0.
  return FindEnumIgnoringCase(tabData, names).value_or(TabData{});
}

}  // namespace corvane
