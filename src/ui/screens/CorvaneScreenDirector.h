#pragma once

#include "engine/ui/Tween.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

/// The director of the game, with system dialogs above everything else, a question before quitting, and fades. Fires
/// `ScreenEntered`.
class CorvaneScreenDirector : public ScreenDirector {
 public:
  static CorvaneScreenDirector& Director();
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Layer of tutorials, above all dialogs.
  engine::Ref<engine::SceneObject> tutorialOverlay;

  /// Loads these atlases first, so that the dialog appears complete.
  void PushDialogPreloadAtlases(const std::string& dialogKey, std::vector<std::string> atlases,
                                OnScreenDialogLoaded then = {}, TapShieldType shield = TapShieldType::Show) {
    preloading_ = Run(PushWithAtlases(dialogKey, std::move(atlases), std::move(then), shield));
  }
  /// Fades to black or back.
  void RequestFade(bool fadeToBlack);

  // --- system dialogs ---
  void PushSystemDialog(ScreenDialogController& dialog);
  void PopSystemDialog();
  ScreenDialogController* CurrentSystemDialog() const { return systemDialogStack_.Top(); }

  void PushScreen(ScreenController& screen) override;
  void PopScreen() override;
  void ClearCache() override;
  void ApplicationQuitRequested() override;

 protected:
  bool OnBackButtonClicked() override;

 private:
  static constexpr float fadeTime = 0.25f;
  engine::Routine PushWithAtlases(std::string dialogKey, std::vector<std::string> atlases, OnScreenDialogLoaded then,
                                  TapShieldType shield);

  engine::Ref<engine::SceneObject> systemOverlay_;
  engine::Ref<engine::SceneObject> screenFader_;
  ScreenStack<ScreenDialogController> systemDialogStack_;
  engine::Tween fade_;
  engine::RoutineHandle preloading_;
};

}  // namespace corvane
