/*
 * Opens a short-lived dialog that moves the camera to a place and then names it. ShowFor hands the
 * director a function that fills in the texts and starts MoveTo, which reveals them after the
 * camera movement. Meanwhile OnStep counts the remaining time down and cancels the dialog, and the
 * cancel handler sends the camera a last movement without a zoom value.
 */
#include "features/worldmap/board/MapUnlockDialog.h"

#include "engine/Driver.h"
#include "features/worldmap/board/WorldPlane.h"
#include "ui/CameraService.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Vec2;

void MapUnlockDialog::ShowFor(engine::SceneObject& target, std::string title, std::string message) {
  const auto show = [target = engine::Ref(&target), title = std::move(title),
                     message = std::move(message)](MapUnlockDialog& dialog) {
    if (target) dialog.SetTarget(*target);
    NullSafeSetText(dialog.titleText, title);
    NullSafeSetText(dialog.msgText, message);
    // A closer view brings places at the edge of the map nearer to the centre.
    dialog.onDialogCancelled.Add([target] {
      // If the place is gone by now, the camera's own position serves as the goal, so the view
      // does not shift sideways.
      const engine::Vec3 at = Services::Get<CameraService>().GetPosition();
      const Vec2 place = target ? WorldPlane::PositionOf(*target) : Vec2{at.x, at.y};
      EventManager::Fire(CameraMoveToMessage(place, MAP_UNLOCK_MOVE_SPEED));
    });
  };
  ScreenDirector::Director().PushDialogWithKey("MapUnlockDialog", show);
}

void MapUnlockDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("titleText", titleText);
  bind("msgText", msgText, engine::Need::Optional);
  bind.Value("duration", duration_, duration_);
}

void MapUnlockDialog::OnCreated() {
  NullSafeSetText(titleText, "");
  NullSafeSetText(msgText, "");
  ShowTexts(false);
}

void MapUnlockDialog::ShowTexts(bool shown) {
  SafeSetActive(titleText, shown);
  SafeSetActive(msgText, shown && !msgText->GetText().empty());
}

void MapUnlockDialog::SetTarget(engine::SceneObject& target) { Run(MoveTo(WorldPlane::PositionOf(target))); }

engine::Routine MapUnlockDialog::MoveTo(Vec2 place) {
  const engine::Vec3 at = Services::Get<CameraService>().GetPosition();
  if (at.x != place.x || at.y != place.y) {
    EventManager::Fire(CameraMoveToMessage(place, MAP_UNLOCK_MOVE_SPEED, MAP_UNLOCK_MOVE_ZOOM));
    co_await engine::Seconds(MAP_UNLOCK_MOVE_SPEED);
  }
  ShowTexts(true);
}

void MapUnlockDialog::OnStep() {
  // The time includes the camera movement: with the default of 2 seconds and a movement of 0.2,
  // the texts stay for about 1.8.
  duration_ -= static_cast<float>(engine::Driver::Current().DeltaTime());
  if (duration_ <= 0) DialogDidCancel();
}

}  // namespace corvane
