#include "features/tutorial/Pupil.h"

#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"
#include "battleview/stage/MissionInstanceVisualizer.h"
#include "battleview/stage/events.h"
#include "engine/Driver.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Touch.h"
#include "features/tutorial/TutorialBattle.h"
#include "features/tutorial/TutorialOverlay.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

namespace {

/// Tutorials leave those alone that come by themselves.
bool AnswerDialog() {
  const ScreenDialogController* dialog = ScreenDirector::Director().CurrentDialog();
  for (const char* name : {"ConfirmButton", "nextSequenceButton", "okButton"})
    if (engine::SceneObject* button = dialog ? dialog->Object().Find(name) : nullptr)
      if (button->ActiveInTree()) return engine::Touch::ClickOn(*button);
  return false;
}

/// Where the script leaves the battle to the player.
bool Strike() {
  const MissionInstanceVisualizer* screen = BattleOnScreen();
  if (!screen || !screen->getMissionInstance()->acceptingUserClicks()) return false;
  for (const BattleEntity* enemy : screen->getMissionInstance()->getEntitiesFromTeam(TeamType::Opponent, false, true)) {
    EventManager::Fire(ClickedCharacterMessage(enemy->uniqueID));
    return true;
  }
  return false;
}

/// The hole in the dark, through which taps reach who stands in the battle.
bool TapThrough(const engine::SceneObject& hole) {
  using Kind = engine::InputEvent::Kind;
  const engine::Vec2 middle = engine::Canvas::Of(hole)->ToPixels(hole.CanvasRect().Center());
  for (const Kind kind : {Kind::PointerDown, Kind::PointerUp}) {
    engine::Input::Current().Add({.kind = kind, .position = middle});
    engine::Driver::Current().Step();
  }
  return true;
}

}  // namespace

bool FollowTutorial() {
  const TutorialOverlay* overlay = TutorialOverlay::Find();
  if (!overlay) return AnswerDialog() || Strike();
  engine::SceneObject& parts = overlay->Object();
  if (engine::SceneObject* button = parts.Find("tooltipButton"); button->ActiveInTree())
    return engine::Touch::ClickOn(*button);
  for (engine::SceneObject* lifted : engine::Lift::Above(*parts.Find("spotlight_root"), true)) {
    auto* listener = dynamic_cast<engine::Component*>(lifted->GetInChildren<engine::ClickListener>(false));
    return engine::Touch::ClickOn(listener ? listener->Object() : *lifted);
  }
  const engine::SceneObject& hole = *parts.Find("spotlight_spot");
  return hole.ActiveInTree() ? TapThrough(hole) : AnswerDialog() || Strike();
}

}  // namespace corvane
