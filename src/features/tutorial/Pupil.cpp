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

using engine::SceneObject;
using Step = std::function<void()>;

namespace {

Step TapOn(SceneObject& object) {
  return [object = engine::Ref(&object)] { engine::Touch::ClickOn(*object); };
}

/// Answers a dialog that appeared on its own, since tutorials don't handle these.
Step AnswerDialog() {
  ScreenDialogController* dialog = ScreenDirector::Director().CurrentDialog();
  if (!dialog) return nullptr;
  for (const char* name : {"ConfirmButton", "nextSequenceButton", "okButton", "continuePromptText", "confirm"})
    if (SceneObject* button = dialog->Object().Find(name); button && button->ActiveInTree()) return TapOn(*button);
  if (!dialog->CancelOnDialogDividerClick) return nullptr;
  return [dialog = engine::Ref(dialog)] { dialog->DialogDidCancel(); };
}

/// Attacks where the script leaves the choice to the player: taps the units in turn until the selected ability accepts
/// one as its target.
Step Strike() {
  const MissionInstanceVisualizer* screen = BattleOnScreen();
  if (!screen || !screen->getMissionInstance()->acceptingUserClicks()) return nullptr;
  return [battle = screen->getMissionInstance()] {
    for (const TeamType team : {TeamType::Opponent, TeamType::Player})
      for (const BattleEntity* unit : battle->getEntitiesFromTeam(team, false, true))
        if (battle->acceptingUserClicks()) EventManager::Fire(ClickedCharacterMessage(unit->uniqueID));
  };
}

/// Taps a unit in the battle through the hole in the dark overlay.
void TapThrough(const SceneObject& hole) {
  using Kind = engine::InputEvent::Kind;
  const engine::Vec2 middle = engine::Canvas::Of(hole)->ToPixels(hole.CanvasRect().Center());
  for (const Kind kind : {Kind::PointerDown, Kind::PointerUp}) {
    engine::Input::Current().Add({.kind = kind, .position = middle});
    engine::Driver::Current().Step();
  }
}

}  // namespace

Step NextStepOfTutorial() {
  if (const TutorialOverlay* overlay = TutorialOverlay::Find()) {
    SceneObject& parts = overlay->Object();
    if (SceneObject* button = parts.Find("tooltipButton"); button->ActiveInTree()) return TapOn(*button);
    for (SceneObject* lifted : engine::Lift::Above(*parts.Find("spotlight_root"), true)) {
      auto* listener = dynamic_cast<engine::Component*>(lifted->GetInChildren<engine::ClickListener>(false));
      return TapOn(listener ? listener->Object() : *lifted);
    }
    if (SceneObject* hole = parts.Find("spotlight_spot"); hole->ActiveInTree())
      return [hole = engine::Ref(hole)] { TapThrough(*hole); };
  }
  if (Step answer = AnswerDialog()) return answer;
  return Strike();
}

}  // namespace corvane
