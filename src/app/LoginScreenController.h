#pragma once

#include <functional>

#include "app/LoginManager.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
}

namespace corvane {

class LoginSlideshow;
class ScreenDialogController;
struct BasicDialogContent;

/// The first screen, also shown after each forced logout. Logs the player in, shows the progress, handles failures and
/// starts the game.
class LoginScreenController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void EndScreen() override;
  void ScreenDidAppear() override;
  void OnStep() override;

 private:
  using Result = LoginManager::Result;
  using DownloadAnswers = LoginManager::DownloadAnswers;

  /// Runs until the game has started.
  engine::Routine Enter();
  engine::RoutineOf<Result> LogIn(DownloadAnswers answers);
  engine::Routine AcceptTerms();
  engine::Routine GreetNewPlayer();
  /// Ends the current login. A new one starts when the player returns.
  void OnServerDebugClicked();
  void ShowProgress(const std::string& status, float progress);

  // Handling of failures, in LoginQuestions.cpp.
  engine::RoutineOf<DownloadAnswers> AskHowToGoOn(LoginFailure failure);
  engine::RoutineOf<bool> Confirms(BasicDialogContent question);

  using OpenDialog = std::function<void(std::function<void(ScreenDialogController&)> then)>;
  /// Waits until the dialog is closed. A screen that opens late may have closed it, so repeat this until the player has
  /// answered.
  engine::Routine Show(const OpenDialog& open);
  /// Closes screens that opened late and cover the buttons.
  void ComeToFront();

  engine::Ref<engine::Text> StatusText_;
  engine::Ref<engine::Text> BuildNumberText_;
  engine::Ref<engine::Slider> OverallLoadingBarSlider_;
  engine::Ref<LoginSlideshow> slideShow_;
  engine::Ref<engine::Button> PlayButton_;
  engine::Ref<engine::Button> RecoverAccountButton_;
  engine::Ref<engine::SceneObject> GPGSignInButton_, ServerDebugButton_;

  float progress_ = 0;  // of the login
  float shown_ = 0;     // displayed value, which follows smoothly
  double retryDelay_ = 0;
  engine::RoutineHandle entering_;
  engine::Answer<bool> play_;
};

}  // namespace corvane
