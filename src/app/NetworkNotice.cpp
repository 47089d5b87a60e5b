#include "app/NetworkNotice.h"

#include "app/LoginManager.h"
#include "battle/flow/MissionManager.h"
#include "engine/Binding.h"

namespace corvane {

void NetworkNotice::Bind(engine::Binding& bind) {
  bind("overlay", overlay_);
  bind.Action("OnDismissClicked", [this] { dismissed_ = true; });
}

void NetworkNotice::OnStep() {
  const LoginManager* login = Services::Find<LoginManager>();
  const bool reconnects = login && login->State() == LoginState::LoggingInReconnecting;
  const MissionManager* battles = Services::Find<MissionManager>();
  const bool inBattle = battles && battles->currentVisibleInstance();  // battles continue without the server
  dismissed_ &= reconnects;
  overlay_->SetActive(reconnects && !dismissed_ && !inBattle);

  const bool loggedIn = login && login->LoggedIn();
  if (std::exchange(measures_, loggedIn) == loggedIn) return;
  if (!loggedIn) return pings_.Stop();
  PingMonitor::Settings settings;
  settings.delay = login->LaunchData().PerformancePingDelay;
  settings.sampleCount = login->LaunchData().PerformancePingSampleCount;
  settings.clientRegion = login->LaunchData().CountryCode;
  pings_.Start(std::move(settings));
}

}  // namespace corvane
