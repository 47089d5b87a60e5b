#pragma once

#include <string>

#include "engine/ui/Text.h"
#include "foundation/EventManager.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

/// Shows the name of an unlocked place while the camera moves there. Closes automatically and restores the player's
/// zoom.
class MapUnlockDialog : public ScreenDialogController {
 public:
  static constexpr float MAP_UNLOCK_MOVE_SPEED = 0.2f;  ///< duration of the camera movement in seconds
  static constexpr float MAP_UNLOCK_MOVE_ZOOM = 450;

  /// Opens the dialog for a place.
  static void ShowFor(engine::SceneObject& target, std::string title, std::string message = {});

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  bool ShowsDialogDivider() const override { return false; }

  void SetTarget(engine::SceneObject& target);
  engine::Ref<engine::Text> titleText, msgText;

 private:
  engine::Routine MoveTo(engine::Vec2 place);
  void ShowTexts(bool shown);

  float duration_ = 2;  // remaining seconds
};

/// Shows an unlocked place on the map.
struct ShowMapUnlockMessage : EventManagerEvent {
  ShowMapUnlockMessage(engine::SceneObject& target, std::string msg) : msg(std::move(msg)), target(&target) {}
  std::string msg;
  engine::Ref<engine::SceneObject> target;
};

}  // namespace corvane
