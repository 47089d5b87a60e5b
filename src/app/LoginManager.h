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

/// Takes the client from "nobody is logged in" to "logged in", and keeps it there: a connection that is lost in play is
/// made anew while the account stays.
class LoginManager final : public Session, public IService, public Tracked {
 public:
  static constexpr int MAXIMUM_RETRIES = 4;
  static constexpr double RETRY_DELAY_COEFFICIENT = 5;  ///< seconds, times the retries so far

  LoginManager();
  ~LoginManager() override;

  /// How a login ended: without a failure the player is in.
  using Result = std::optional<LoginFailure>;

  /// What the player said to downloads holds for one attempt, unless the next one goes on from there.
  enum class DownloadAnswers { Forget, Keep };
  /// Everything from the launch to an account that can be played. One at a time.
  engine::Answer<Result> Login(OnLoginProgress progress, DownloadAnswers answers = DownloadAnswers::Forget);
  /// For a battle whose results did not reach the server: one attempt, with the account as it is. With the status
  /// STATUS_NEW_ASSETS_REQUIRED the player has been told already.
  engine::Answer<Result> ReconnectAfterBattle();
  void CancelLogin();

  /// Whether the player has done more than begin.
  bool IsReturningPlayer() const;
  LoginState State() const { return state_; }
  /// Whether the player has left the login screen. Only then a lost connection is made anew by itself.
  void SetHasLoggedInBefore(bool hasLoggedInBefore) { hasLoggedInBefore_ = hasLoggedInBefore; }
  const std::string& ServerRegion() const { return serverRegion_; }
  /// What the server last said of the connection.
  const JsonObject& LastConnectStatus() const { return lastConnectStatus_; }
  int LoginAttemptsSinceAppLaunch() const { return attempts_; }
  bool HasLoggedInSuccessfullySinceAppLaunch() const { return hasSucceeded_; }

  // --- as everyone sees it ---
  bool LoggedIn() const override { return state_ == LoginState::LoggedIn; }
  bool HasLaunchData() const { return launch_.has_value(); }
  const GameLaunchData& LaunchData() const override;
  ClientAccountData& LocalPlayer() const override;
  bool HasLocalPlayer() const override { return account_ != nullptr; }
  void ShowNeedsAssetBundleUpdate() override;
  const std::string& NetworkID() override;
  void AccountRecovered() override;
  void GiveUpReconnecting() override;
  void ForceLogout(std::string_view reason) override;

 private:
  void ChangeState(LoginState state);
  engine::Answer<Result> Begin(LoginState state, OnLoginProgress progress);
  engine::Routine Attempt(LoginSteps steps, engine::Answer<Result> result);

  // The road of one attempt: in LoginRoad.cpp.
  engine::Routine GoThroughLogin(LoginSteps& steps);
  engine::Routine AskForLaunch(LoginSteps& steps);
  std::string ContentAddress() const;  ///< of this version's content
  engine::Routine PrepareContent(LoginSteps& steps);
  engine::Routine MakeAccount(LoginSteps& steps);
  void ReuseAccount();

  void OnConnectionLost();
  engine::Routine Reconnect();
  void GiveUp(const LoginFailure& failure);
  void OnConnectStatus(const QxLogin_ConnectStatusMessage& message);
  void ForgetAccount();
  void EndVainWaits();

  LoginState state_ = LoginState::LoggedOut;
  bool hasLoggedInBefore_ = false;
  bool hasSucceeded_ = false;
  bool hasConnected_ = false;  // the attempt under way
  int attempts_ = 0;
  int failures_ = 0;        // to connect anew, in a row
  double reconnected_ = 0;  // the last time, by the clock

  engine::RoutineHandle attempt_;
  engine::Answer<Result> result_;  // of the attempt under way
  engine::RoutineHandle reconnecting_;

  std::string networkID_;
  std::optional<GameLaunchData> launch_;
  std::string hostWithoutUdp_;
  QxGukey abandonedAccount_;  // left behind by a recovery; the next login tells the server
  std::string serverRegion_;
  JsonObject lastConnectStatus_;
  std::shared_ptr<ClientAccountData> account_;  // outlives a lost connection
  Subscription connectStatus_;
  engine::StepHold step_;
};

}  // namespace corvane
