#include "features/tutorial/Pupil.h"

#include "engine/Driver.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Touch.h"
#include "features/tutorial/TutorialOverlay.h"

namespace corvane {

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
  if (!hole->ActiveInTree()) return false;
  const engine::Vec2 middle = engine::Canvas::Of(*hole)->ToPixels(hole->CanvasRect().Center());
  for (const Kind kind : {Kind::PointerDown, Kind::PointerUp}) {
    engine::Input::Current().Add({.kind = kind, .position = middle});
    engine::Driver::Current().Step();
  }
  return true;
}

}  // namespace corvane
