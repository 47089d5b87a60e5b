#include "app/FirstScreen.h"

#include "engine/device/Device.h"
#include "foundation/Culture.h"
#include "foundation/QxGukey.h"
#include "net/CommsManager.h"
#include "net/QxPlatformRequest.h"
#include "protocol/account.h"
#include "protocol/login.h"
#include "session/BuildConfig.h"
#include "ui/BasicDialogPresenter.h"

namespace corvane {

void FirstScreen::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("status", status_);
  bind("account", account_);
  bind("list", list_);
  bind("page", pages_);
  bind("tab", tabs_);
  bind("row", row_);
  bind.Action("OpenDialog", [this] { OpenDialog(); });
  for (std::size_t i = 0; i < 3; ++i) bind.Action("ShowPage" + std::to_string(i), [this, i] { ShowPage(i); });
}

void FirstScreen::BeginScreen() {
  for (int i = 1; i <= 300; ++i) {
    engine::Text& row = row_.Copy(list_.Get());
    row.SetText(Culture::Current().Format("<b>{0}</b>   A hero's place in the long list", {std::int64_t{i}}));
    row.Object().SetActive(true);
  }
  ShowPage(0);
  Run(ConnectAndLogIn());
}

void FirstScreen::ShowPage(std::size_t page) {
  for (std::size_t i = 0; i < pages_.size(); ++i) {
    pages_[i]->SetActive(i == page);
    tabs_[i]->SetOn(i == page, false);
  }
}

void FirstScreen::OpenDialog() {
  BasicDialogPresenter::PresentDefaultBasicCloseDialog(
      {.title = "A dialog over a screen",
       .message = "What lies behind it is dimmed and cannot be tapped.",
       .showsCancelButton = true});
}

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
  comms.BeginAllowingAllMessages();

  const auto data = co_await comms.Request(QxAccount_AccountLoginDataRequest(), {.shield = TapShieldType::None});
  if (!data) co_return Say("The account does not arrive", false);
  account_->SetText(data->loginData.accountName);
  Say("Connected", true);
}

}  // namespace corvane
