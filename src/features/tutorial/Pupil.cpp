#include "features/tutorial/Pupil.h"

#include "engine/Driver.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Touch.h"
#include "features/tutorial/TutorialOverlay.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

namespace {

/// Tutorials leave those alone that come by themselves.
bool AnswerDialog() {
  const ScreenDialogController* dialog = ScreenDirector::Director().CurrentDialog();
  engine::SceneObject* button = dialog ? dialog->Object().Find("ConfirmButton") : nullptr;
  return button && button->ActiveInTree() && engine::Touch::ClickOn(*button);
}

}  // namespace

bool FollowTutorial() {
  using Kind = engine::InputEvent::Kind;
  const TutorialOverlay* overlay = TutorialOverlay::Find();
  if (!overlay) return false;
  engine::SceneObject& parts = overlay->Object();
  if (engine::SceneObject* button = parts.Find("tooltipButton"); button->ActiveInTree())
    return engine::Touch::ClickOn(*button);
  for (engine::SceneObject* lifted : engine::Lift::Above(*parts.Find("spotlight_root"), true)) {
    auto* listener = dynamic_cast<engine::Component*>(lifted->GetInChildren<engine::ClickListener>(false));
    return engine::Touch::ClickOn(listener ? listener->Object() : *lifted);
  }
  const engine::SceneObject* hole = parts.Find("spotlight_spot");
  if (!hole->ActiveInTree()) return AnswerDialog();
  const engine::Vec2 middle = engine::Canvas::Of(*hole)->ToPixels(hole->CanvasRect().Center());
  for (const Kind kind : {Kind::PointerDown, Kind::PointerUp}) {
    engine::Input::Current().Add({.kind = kind, .position = middle});
    engine::Driver::Current().Step();
  }
  return true;
}

}  // namespace corvane
