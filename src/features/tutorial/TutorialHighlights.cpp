#include "features/tutorial/TutorialHighlights.h"

#include "battleview/hud/CharacterBillboard.h"
#include "engine/ui/Control.h"
#include "engine/ui/ScrollView.h"
#include "features/tutorial/TutorialBattle.h"
#include "features/tutorial/TutorialElements.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialOverlay.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

using Outcome = TutorialCommandBase::Outcome;
using engine::SceneObject;
using engine::Vec2;

namespace {

/// Continues the script after the player tapped the object that it belongs to.
struct TapWatch final : engine::Component, engine::PressListener {
  engine::Ref<TutorialHeld> held;
  void OnPointerUp(const engine::PointerEvent& event) override {
    const bool isTap = !event.cancelled && event.over && event.over->IsInside(Object());
    if (isTap && held) held->Release();
  }
};

struct ElementHighlight final : TutorialHighlight {
  engine::Ref<SceneObject> element, highlightOnly;
  engine::Ref<TapWatch> taps;
  ~ElementHighlight() override { Forget(); }
  void Forget() {
    if (taps) taps->Object().Remove(*taps);
    taps = nullptr;
    element = highlightOnly = nullptr;
  }
};

/// Blocks taps until there is something to highlight, except while a dialog waits for the player's answer.
void Await() {
  TutorialOverlay& overlay = *TutorialOverlay::Get();
  if (ScreenDirector::Director().CurrentDialog())
    overlay.StandAside();
  else
    overlay.ShowInputBlocker(true);
}

/// Texts that would otherwise never end get a button.
const std::string& ButtonText(const std::string& textID, float duration) {
  static const std::string okay = "Okay";
  return textID.empty() && duration <= 0 ? okay : textID;
}

/// Returns the object that receives the taps: the element itself or one inside it.
SceneObject& TappableOf(SceneObject& element) {
  auto* listener = dynamic_cast<engine::Component*>(element.GetInChildren<engine::ClickListener>(false));
  return listener ? listener->Object() : element;
}

/// Scrolls the element's list until it is visible, so that it can be tapped.
void BringIntoView(const SceneObject& element) {
  auto* view = element.GetInParents<engine::ScrollView>();
  if (!view || view->Dragging()) return;
  const engine::Rect window = view->Object().CanvasRect(), box = element.CanvasRect();
  const Vec2 away = box.Center() - window.Center();
  const bool across = box.x < window.x || box.Right() > window.Right();
  const bool upright = box.y < window.y || box.Top() > window.Top();
  if (across || upright) view->ScrollTo(view->Scrolled() + Vec2{across ? away.x : 0, upright ? -away.y : 0});
}

}  // namespace

Vec2 parseCoordString(const std::string& text) {
  const auto parts = SplitAll(text, ',');
  return parts.size() == 2 ? Vec2{ParseFloat(parts[0]).value_or(0), ParseFloat(parts[1]).value_or(0)} : Vec2{};
}

void TutorialCommand_Highlight::Describe(Fields& f) {
  f("buttontextid", buttonTextID);
  f("tooltiptextid", tooltipTextID);
  f("hidetooltiparrow", hideTooltipArrow);
  f("tooltipplacement", tooltipPlacement);
  f("tooltipoffset", tooltipOffset);
  f("showarrow", showArrow);
  f("arrowplacement", arrowPlacement);
  f("duration", duration);
  f("showspotlight", showSpotlight);
  f("spotlighttype", spotlightType);
  f("spotlightradius", spotlightRadius);
  f("spotlightoffset", spotlightOffset);
}

void TutorialCommand_HighlightUIElement::Describe(Fields& f) {
  TutorialCommand_Highlight::Describe(f);
  f("elementid", elementID);
  f("highlightonly_elementid", highlightOnlyElementID);
  f("forherokey", forHeroKey);
  f("fromrootelement", fromRootElement);
  f("exactmatch", exactMatch);
  f("trackposition", trackPosition);
  f("skipifnoelement", skipIfNoElement);
  f("allowcharactertaps", allowCharacterTaps);
  f("hidecondition", hideCondition);
  f("hidetarget", hideTarget);
  f("billboardforhero", billboardForHero);
  f("forcescroll", forceScroll);
}

void TutorialCommand_Highlight::Explain(TutorialInstance& run, const std::vector<engine::Rect>& things,
                                        bool waitsForButton) const {
  TutorialOverlay& overlay = *TutorialOverlay::Get();
  if (showArrow) overlay.ShowArrowsAt(arrowPlacement, things);
  overlay.ShowTooltipAt(tooltipPlacement, things.front(), parseCoordString(tooltipOffset), tooltipTextID,
                        waitsForButton ? ButtonText(buttonTextID, duration) : "");
  overlay.releasedByButton = run.held.get();
}

SceneObject* TutorialCommand_HighlightUIElement::FindElement(const std::string& name) const {
  if (name.empty()) return nullptr;
  if (!billboardForHero.empty())
    if (const CharacterBillboard* marker = MarkerOf(billboardForHero))
      if (SceneObject* found = findUIElementInHierarchy(elementID, marker->Object())) return found;
  if (fromRootElement.empty())
    return findUIElementInSceneByName(name, {.allowWildcard = !exactMatch, .forHeroKey = forHeroKey});
  SceneObject* root = findUIElementInSceneByName(fromRootElement);
  return root ? findUIElementInHierarchy(name, *root, {.allowWildcard = true}) : nullptr;
}

/// Returns false if there is nothing to point at yet.
bool TutorialCommand_HighlightUIElement::Show(TutorialInstance& run) const {
  auto& shown = static_cast<ElementHighlight&>(*run.held->highlight);
  if (!shown.element || !shown.element->ActiveInTree()) {
    shown.Forget();
    shown.element = FindElement(elementID);
    shown.highlightOnly = FindElement(highlightOnlyElementID);
    if (!shown.element) return false;
  }
  // Elements behind a dialog and disabled buttons cannot be tapped.
  const ScreenDialogController* dialog = ScreenDirector::Director().CurrentDialog();
  if (dialog && !shown.element->IsInside(dialog->Object())) return false;
  SceneObject& tappable = TappableOf(*shown.element);
  const bool waitsForElement = hideCondition == HideConditionType::SelectElement;
  if (const auto* control = tappable.Get<engine::Control>(); waitsForElement && control && !control->CanBeUsed())
    return false;
  if (waitsForElement && !shown.taps) {
    shown.taps = &tappable.Add<TapWatch>();
    shown.taps->held = run.held.get();
  }
  BringIntoView(*shown.element);
  TutorialOverlay& overlay = *TutorialOverlay::Get();
  const engine::Rect box = overlay.BoxOf(*shown.element);
  if (!overlay.Object().CanvasRect().Contains(box.Center())) return false;  // the player moved the map away
  if (showSpotlight) {
    std::vector<SceneObject*> lifted{shown.element.Get()};
    if (shown.highlightOnly) lifted.push_back(shown.highlightOnly.Get());
    overlay.Lift(lifted, waitsForElement, spotlightType);
  } else {
    overlay.HideInputBlocker();
  }
  Explain(run, {box}, !waitsForElement);
  return true;
}

Outcome TutorialCommand_HighlightUIElement::Execute(TutorialInstance& run) const {
  if (!run.held->highlight) {
    TutorialManager::Instance().claimTutorialOverlayForTutorial(run);
    run.held->highlight = std::make_shared<ElementHighlight>();
  }
  if (!Show(run)) {
    if (skipIfNoElement) return Outcome::Done;
    Await();
    return Outcome::Again;
  }
  if (!allowCharacterTaps) IgnoreCharacterTaps(true);
  run.held->timer = duration;
  return Outcome::Blocks;
}

bool TutorialCommand_HighlightUIElement::IsOver(TutorialInstance& run) const {
  if (run.held->isReleased || Show(run)) return false;
  // The dialog with the element may have closed.
  const bool isGone = !static_cast<const ElementHighlight&>(*run.held->highlight).element;
  const ScreenDirector& director = ScreenDirector::Director();
  if (skipIfNoElement && isGone && !director.CurrentDialog() && run.screen == director.CurrentScreen()) return true;
  Await();
  return false;
}

void TutorialCommand_ShowTooltip::Describe(Fields& f) {
  f("duration", duration);
  f("position", position);
  f("tooltiptextid", tooltipTextID);
  f("buttontextid", buttonTextID);
}

Outcome TutorialCommand_ShowTooltip::Execute(TutorialInstance& run) const {
  TutorialManager::Instance().claimTutorialOverlayForTutorial(run);
  run.held->timer = duration;
  TutorialOverlay::Get()->ShowTooltip(tooltipTextID, ButtonText(buttonTextID, duration));
  TutorialOverlay::Get()->releasedByButton = run.held.get();
  return Outcome::Blocks;
}

// --- overlay ---

bool TutorialManager::SpotlightIsShowing() const {
  const TutorialOverlay* overlay = TutorialOverlay::Find();
  return overlay && overlay->SpotlightIsShowing();
}

std::shared_ptr<void> TutorialManager::TempHideInputBlocker() {
  TutorialOverlay* overlay = TutorialOverlay::Find();
  return overlay ? overlay->TempHideInputBlocker() : nullptr;
}

void TutorialManager::ShowInputBlocker(bool useClear) {
  if (TutorialOverlay* overlay = TutorialOverlay::Get()) overlay->ShowInputBlocker(useClear);
}

void TutorialManager::ResetOverlay() {
  if (TutorialOverlay* overlay = TutorialOverlay::Find()) overlay->Reset();
}

}  // namespace corvane
