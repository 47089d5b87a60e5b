#pragma once

#include <string>

#include "engine/ui/Text.h"
#include "foundation/EventManager.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

/// Names a place of the board that has opened, while the camera flies there. It closes by itself, and the camera takes
/// the player's own distance again.
class MapUnlockDialog : public ScreenDialogController {
 public:
  static constexpr float MAP_UNLOCK_MOVE_SPEED = 0.2f;  ///< seconds that the camera takes
  static constexpr float MAP_UNLOCK_MOVE_ZOOM = 450;

  /// The usual way: the dialog with a target and its words.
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

  float duration_ = 2;  // seconds left
};

/// Lets the map's screen show that a place has opened.
struct ShowMapUnlockMessage : EventManagerEvent {
  ShowMapUnlockMessage(engine::SceneObject& target, std::string msg) : msg(std::move(msg)), target(&target) {}
  std::string msg;
  engine::Ref<engine::SceneObject> target;
};

}  // namespace corvane
