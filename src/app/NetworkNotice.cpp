#include "app/NetworkNotice.h"

#include "app/LoginManager.h"
#include "engine/Binding.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void NetworkNotice::Bind(engine::Binding& bind) {
  bind("overlay", overlay_);
  bind("leaveButton", leaveButton_);
  bind.Action("OnDismissClicked", [this] { dismissed_ = true; });
  bind.Action("OnLeaveClicked", [] { Session::Current().ForceLogout("the player did not want to wait"); });
}

void NetworkNotice::OnStep() {
  const LoginManager* login = Services::Find<LoginManager>();
  // Battles continue without the server.
  const bool reconnects =
      login && login->State() != LoginState::LoggingIn && !login->LoggedIn() && login->AwaitsReconnect();
  dismissed_ &= reconnects;
  overlay_->SetActive(reconnects && !dismissed_);

  constexpr double longestWait = 15;
  const bool isBlocked = ScreenDirector::Director().IsWaitingShieldActive();
  blocked_ = isBlocked ? blocked_ + engine::Driver::Current().UnscaledDeltaTime() : 0;
  // The server may be silent again after the reconnect.
  waitsForServer_ = isBlocked && (reconnects || waitsForServer_);
  leaveButton_->SetActive(waitsForServer_ && blocked_ > longestWait);
  Measure(login && login->LoggedIn());
}

void NetworkNotice::Measure(bool loggedIn) {
  if (std::exchange(measures_, loggedIn) == loggedIn) return;
  if (!loggedIn) return pings_.Stop();
  const GameLaunchData& launch = Session::Current().LaunchData();
  PingMonitor::Settings settings;
  settings.delay = launch.PerformancePingDelay;
  settings.sampleCount = launch.PerformancePingSampleCount;
  settings.clientRegion = launch.CountryCode;
  pings_.Start(std::move(settings));
}

}  // namespace corvane
