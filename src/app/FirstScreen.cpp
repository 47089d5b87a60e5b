/*
 * Takes a player with a fresh random identity to a loaded account and reports each stage on the
 * screen. Opening the screen starts one routine that asks the launch service for a host, connects
 * to it, logs in and then requests the account's data. A failed step writes its message to the
 * status line and ends the routine without another try. The long list and the dialog button work
 * independently of the login.
 */
#include "app/FirstScreen.h"

#include "engine/device/Device.h"
#include "foundation/QxGukey.h"
#include "net/CommsManager.h"
#include "net/QxPlatformRequest.h"
#include "protocol/account.h"
#include "protocol/login.h"
#include "session/BuildConfig.h"
#include "ui/SoundManager.h"
#include "ui/BasicDialogPresenter.h"

namespace corvane {

void HeroRow::Bind(engine::Binding& bind) {
  bind("caption", caption);
  bind("detail", detail);
  bind("value", value);
}

void FirstScreen::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("status", status_);
  bind("account", account_);
  bind("tabs", tabs_);
  // This screen itself supplies the rows, through its cell count and ConfigureCellForIndex.
  bind.List("heroes", heroes_).Cells<HeroRow>(this);
  bind.Action("OpenDialog", [this] { OpenDialog(); });
}

void FirstScreen::BeginScreen() { Run(ConnectAndLogIn()); }

// Turns the zero-based index into a place that starts at one: index 0 shows 1, and index 299, the
// last of the 300 cells, shows 300.
void FirstScreen::ConfigureCellForIndex(HeroRow& row, int index) {
  row.caption->SetText("A hero's place in the long list");
  row.detail->SetText("Cells are made as fast as they are needed");
  row.value->SetText(std::to_string(index + 1));
}

void FirstScreen::OpenDialog() {
  BasicDialogPresenter::PresentDefaultBasicCloseDialog(
      {.title = "A dialog over a screen",
       .message = "What lies behind it is dimmed and cannot be tapped.",
       .showsCancelButton = true});
}

// Green marks success alone. Steps under way and failures share the amber, so the text has to tell
// them apart.
void FirstScreen::Say(std::string_view status, bool good) {
  status_->SetText(std::string(status));
  status_->SetColor(good ? engine::Color{120, 220, 140} : engine::Color{255, 179, 71});
}

engine::Routine FirstScreen::ConnectAndLogIn() {
  Say("Asking where to play ...", false);
  GameLaunch ask;
  ask.rootUrl = BuildConfig::GetStrConfigValue("PLATFORM_CANVAS_URL");
  ask.fileName = BuildConfig::GetStrConfigValue("PLATFORM_GAME_GUKEY");
  ask.channel = engine::Device::Current().channel;
  ask.uniqueIdentity = QxGukey::NewRandom().ToString();  // a new player every time
  const auto launch = co_await QxPlatformRequest::GameLaunchRequest(ask);
  if (!launch) co_return Say("The launch service does not answer", false);

  Say("Connecting ...", false);
  struct Outcome {
    bool success;
    std::string reason;
  };
  // The callback and this routine hold copies of the same answer, so what Set stores there ends
  // the wait below.
  engine::Answer<Outcome> connected;
  CommsManager& comms = CommsManager::Instance();
  comms.Connect({.Host = launch->Get<std::string>("gameServerHost"), .Port = launch->Get<int>("gameServerPort")},
                [connected](bool success, auto, const std::string& reason, auto*) mutable {
                  connected.Set({success, reason});
                });
  const Outcome outcome = co_await connected.Arrived();
  if (!outcome.success) co_return Say("Not connected: " + outcome.reason, false);

  QxLogin_LoginPlayerRequest login;
  login.userName = launch->Get<std::string>("playerGukey");
  login.accessToken = launch->Get<std::string>("playerAccessToken");
  login.clientInfo.emplace_back();
  const auto loggedIn = co_await comms.Request(login, {.shield = TapShieldType::None, .timeout = 40});
  if (!loggedIn || !loggedIn->success) co_return Say("The login was refused", false);
  // Comes only after the login is accepted; a refused login leaves the routine before it.
  comms.BeginAllowingAllMessages();

  const auto data = co_await comms.Request(QxAccount_AccountLoginDataRequest(), {.shield = TapShieldType::None});
  if (!data) co_return Say("The account does not arrive", false);
  account_->SetText(data->loginData.accountName);
  SoundManager::instance->changeMusicTrack("mainmusic");
  Say("Connected", true);
}

}  // namespace corvane
