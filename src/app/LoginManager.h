#pragma once

#include <memory>
#include <optional>
#include <string>

#include "app/LoginFailure.h"
#include "app/LoginSteps.h"
#include "engine/Driver.h"
#include "engine/Routine.h"
#include "foundation/EventManager.h"
#include "foundation/Json.h"
#include "foundation/QxGukey.h"
#include "foundation/Services.h"
#include "foundation/Tracked.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"

namespace corvane {

class ClientAccountData;

enum class LoginState : std::int32_t { LoggedOut, LoggingIn, LoggingInReconnecting, LoggedIn };

/// Logs the player in and restores lost connections while the account stays.
class LoginManager final : public Session, public IService, public Tracked {
 public:
  static constexpr int MAXIMUM_RETRIES = 4;
  static constexpr double RETRY_DELAY_COEFFICIENT = 5;  ///< seconds, multiplied by the number of attempts

  LoginManager();
  ~LoginManager() override;

  /// Empty after a successful login.
  using Result = std::optional<LoginFailure>;

  /// Decides whether the player's answers about downloads also apply to this attempt.
  enum class DownloadAnswers { Forget, Keep };
  /// Performs all steps from the launch to a loaded account. Only one login can run at a time.
  engine::Answer<Result> Login(OnLoginProgress progress, DownloadAnswers answers = DownloadAnswers::Forget);
  /// Waits for running attempts to reconnect, then makes another one if they have failed, so that the results of a
  /// battle can be sent. With the status STATUS_NEW_ASSETS_REQUIRED the player has already been informed.
  engine::RoutineOf<Result> ReconnectAfterBattle();
  /// Starts reconnecting again if all attempts have failed during a battle.
  void ReconnectInBattle();
  void CancelLogin();
  /// True if the device has slept since `Login` was called. Connections do not survive that.
  bool HasSlept() const { return hasSlept_; }

  /// True if the player has completed the first steps of the game.
  bool IsReturningPlayer() const;
  LoginState State() const { return state_; }
  /// Set when the login screen starts the game. Only then are lost connections restored automatically.
  void SetHasLoggedInBefore(bool hasLoggedInBefore) { hasLoggedInBefore_ = hasLoggedInBefore; }
  const std::string& ServerRegion() const { return serverRegion_; }
  /// The server's last answer about the connection.
  const JsonObject& LastConnectStatus() const { return lastConnectStatus_; }
  int LoginAttemptsSinceAppLaunch() const { return attempts_; }
  bool HasLoggedInSuccessfullySinceAppLaunch() const { return hasSucceeded_; }

  // --- Session ---
  bool LoggedIn() const override { return state_ == LoginState::LoggedIn; }
  bool HasLaunchData() const { return launch_.has_value(); }
  const GameLaunchData& LaunchData() const override;
  ClientAccountData& LocalPlayer() const override;
  bool HasLocalPlayer() const override { return account_ != nullptr; }
  void ShowNeedsAssetBundleUpdate() override;
  const std::string& NetworkID() override;
  void AccountRecovered() override;
  void GiveUpReconnecting() override;
  bool AwaitsReconnect() const override;
  void ForceLogout(std::string_view reason) override;

 private:
  void ChangeState(LoginState state);
  engine::Answer<Result> Begin(LoginState state, OnLoginProgress progress);
  engine::Routine Attempt(LoginSteps steps, engine::Answer<Result> result);

  // The steps of an attempt, in LoginRoad.cpp.
  engine::Routine GoThroughLogin(LoginSteps& steps);
  engine::Routine AskForLaunch(LoginSteps& steps);
  std::string ContentAddress() const;  ///< folder of this version's content
  engine::Routine PrepareContent(LoginSteps& steps);
  engine::Routine MakeAccount(LoginSteps& steps);
  void ReuseAccount();

  void OnConnectionLost();
  void BeginReconnecting();
  engine::Routine Reconnect();
  void GiveUp(const LoginFailure& failure);
  void ReconnectAfterLeavingBattle();
  void OnConnectStatus(const QxLogin_ConnectStatusMessage& message);
  void AbandonAccount();
  void ForgetAccount();

  LoginState state_ = LoginState::LoggedOut;
  bool hasLoggedInBefore_ = false;
  bool hasSucceeded_ = false;
  bool hasSlept_ = false;
  int attempts_ = 0;
  int failures_ = 0;        // failed attempts to restore the lost connection
  int shortLived_ = 0;      // consecutive connections that were soon lost again
  double reconnected_ = 0;  // process clock at the last reconnect

  engine::RoutineHandle attempt_;
  engine::Answer<Result> result_;  // of the current attempt
  engine::RoutineHandle reconnecting_;

  std::string networkID_;
  std::optional<GameLaunchData> launch_;
  std::string hostWithoutUdp_;
  QxGukey abandonedAccount_;  // left by a recovery; the next login reports it to the server
  std::string serverRegion_;
  JsonObject lastConnectStatus_;
  std::shared_ptr<ClientAccountData> account_;  // survives lost connections
  Subscription connectStatus_;
  engine::StepHold step_;
};

}  // namespace corvane
