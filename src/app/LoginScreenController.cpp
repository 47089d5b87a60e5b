#include "app/LoginScreenController.h"

#include "account/ClientAccountData.h"
#include "app/LoginSlideshow.h"
#include "app/events.h"
#include "assets/SpriteLoaderManager.h"
#include "assets/events.h"
#include "engine/Binding.h"
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "features/profile/UserAccountsManager.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/GameDataManager.h"
#include "net/CommsManager.h"
#include "protocol/account.h"
#include "services/KestoGPGServices.h"
#include "session/BuildConfig.h"
#include "ui/RunningTutorials.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/KeptBoard.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using engine::Preferences;

constexpr const char* hasLaunchedBefore = "HAS_LAUNCHED_BEFORE";
constexpr const char* acceptedTerms = "acceptedTOS";

LoginManager& Manager() { return Services::Get<LoginManager>(); }

/// True if the player's country requires the terms of service and the player has not accepted them.
bool MustAcceptTerms() {
  if (Preferences::Has(acceptedTerms)) return false;
  const JsonArray* countries = GameData::Current().gameDefs.FindArray("tos_countries");
  const std::string country = LowerCase(Manager().LaunchData().CountryCode);
  return countries &&
         std::ranges::any_of(*countries, [&](const JsonValue& one) { return one.ToOr<std::string>("") == country; });
}

}  // namespace

void LoginScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("StatusText", StatusText_);
  bind("BuildNumberText", BuildNumberText_);
  bind("OverallLoadingBarSlider", OverallLoadingBarSlider_);
  bind("slideShow", slideShow_);
  bind("PlayButton", PlayButton_);
  bind("RecoverAccountButton", RecoverAccountButton_);
  bind("GPGSignInButton", GPGSignInButton_);
  bind("ServerDebugButton", ServerDebugButton_, engine::Need::Optional);
  bind.Action(
      "OnServerDebugClicked", [this] { OnServerDebugClicked(); }, engine::Need::Optional);
  bind.Action("OnPlayButtonClicked", [this] { play_.Set(true); });
  bind.Action("OnSwitchAccountButtonClicked", UserAccountsManager::ShowRecoverAccount);
}

void LoginScreenController::OnCreated() {
  Listen<RequestShowLoginLoadingScreens>([this](const RequestShowLoginLoadingScreens& request) {
    constexpr int worthASlideshow = 10;  // megabytes
    if (request.downloadSizeInMB < worthASlideshow) return;
    slideShow_->Show(!Preferences::Has(hasLaunchedBefore) && !Preferences::Has("lastUsedTeamManager"));
  });
  // The map may have changed since a login that failed at the end.
  Listen<AssetBundlesReset>([](const AssetBundlesReset&) { KeptBoard::DestroyAll(); });
}

void LoginScreenController::BeginScreen() {
  Manager().SetHasLoggedInBefore(false);
  GameDataManager::DataReloadRequired();
  PlayButton_->Object().SetActive(false);
  RecoverAccountButton_->Object().SetActive(false);
  GPGSignInButton_->SetActive(false);
  SafeSetActive(ServerDebugButton_, BuildConfig::GetBoolConfigValue("SERVER_DEBUG"));
  NullSafeSetTextFromLoc(BuildNumberText_, "login_buildnumber", {engine::Device::Current().buildNumber});
  // Not owned by the component, because its routines end when another screen covers it.
  entering_ = engine::Run(Enter(), this);
}

void LoginScreenController::OnServerDebugClicked() {
  entering_.Stop();
  Manager().CancelLogin();
  Director().PushScreenWithKey("ServerDebug");
}

void LoginScreenController::ScreenDidAppear() {
  if (!entering_.Running()) BeginScreen();
}

void LoginScreenController::EndScreen() { Preferences::SetInt(hasLaunchedBefore, 1); }

void LoginScreenController::ShowProgress(const std::string& status, float progress) {
  progress_ = progress;
  OverallLoadingBarSlider_->Object().SetActive(true);
  NullSafeSetText(StatusText_, status);
}

void LoginScreenController::OnStep() {
  constexpr float fastest = 0.005f;  // per step
  shown_ = std::min(progress_, shown_ + fastest);
  OverallLoadingBarSlider_->SetValue(shown_);
}

engine::Routine LoginScreenController::Enter() {
  DownloadAnswers answers = DownloadAnswers::Forget;
  for (;;) {
    Result failure = co_await LogIn(answers);
    // A connection that ends before the game starts counts as a failed login.
    if (!failure && !Manager().LoggedIn()) failure.emplace("error_cannotconnect");
    if (!failure) break;
    co_await engine::NextFrame();  // the manager notices a sleep that has just ended
    if (Manager().HasSlept())
      answers = DownloadAnswers::Keep;  // the sleep broke the connection, so try again without a question
    else
      answers = co_await AskHowToGoOn(*failure);
  }
  Manager().SetHasLoggedInBefore(true);  // this screen stays open until the next one has loaded
  const auto enterMap = [] { ScreenDirector::Director().ReplaceRootScreenWithKey("WorldMap"); };
  // New players start with the first battle and see the map afterwards.
  auto* tutorials = Services::Find<RunningTutorials>();
  const std::string lesson = tutorials ? tutorials->GetTutorialMissionKey() : "";
  if (lesson.empty())
    enterMap();
  else
    tutorials->LaunchTutorialMission(lesson, enterMap);
}

engine::RoutineOf<LoginManager::Result> LoginScreenController::LogIn(DownloadAnswers answers) {
  OverallLoadingBarSlider_->Object().SetActive(false);
  const auto signedIn = KestoGPGServices::Instance().GPGSignInAndLoadNetworkID(true);
  co_await signedIn.Arrived();
  const OnLoginProgress show = [this](const std::string& status, float progress) { ShowProgress(status, progress); };
  const auto login = Manager().Login(Bound(this, show), answers);
  const Result failure = co_await login.Arrived();
  if (failure) co_return failure;
  // While the bar fills. Portraits are needed by most screens, but the first login does not wait for them.
  WorldMapBoard::Kept().Load([] { Services::Get<SpriteLoaderManager>().FetchAtlas("atlas-avatars"); });

  const auto barIsFull = [this] { return shown_ >= 1 || !Object().ActiveInTree() || !Manager().LoggedIn(); };
  co_await engine::Until(barIsFull);
  if (Manager().LoggedIn() && MustAcceptTerms()) co_await AcceptTerms();
  if (Manager().LoggedIn() && !Manager().IsReturningPlayer() && Manager().LaunchData().AccountRegistryEnabled)
    co_await GreetNewPlayer();

  NullSafeSetTextFromLoc(StatusText_, "loginstatus_loading_world_map");
  engine::Answer<bool> mapIsReady;
  WorldMapBoard::Kept().Load([mapIsReady]() mutable { mapIsReady.Set(true); });
  co_await mapIsReady.Arrived();
  co_return Result();
}

engine::Routine LoginScreenController::AcceptTerms() {
  engine::Answer<bool> accepted;
  const OpenDialog ask = [accepted](auto then) {
    Director().PushDialogWithKey("TermsOfService", [accepted, then](ScreenDialogController& dialog) {
      dialog.onDialogConfirmed.Add([accepted]() mutable { accepted.Set(true); });
      then(dialog);
    });
  };
  while (!accepted.IsSet()) co_await Show(ask);
  Preferences::SetInt(acceptedTerms, 1);
}

engine::Routine LoginScreenController::GreetNewPlayer() {
  QxAccount_SetNewPlayerCalendarVersionRequest calendar;
  calendar.calendarVersion = GameData::Current().gameDefs.GetOr("new_player_calendar_version", 1);
  co_await CommsManager::Instance().Request(calendar);  // errors are not important for the player
  LocalPlayer().newPlayerCalendarVersion = calendar.calendarVersion;

  ComeToFront();
  OverallLoadingBarSlider_->Object().SetActive(false);
  NullSafeSetText(StatusText_, "");
  RecoverAccountButton_->Object().SetActive(true);
  GPGSignInButton_->SetActive(KestoGPGServices::IsAvailable() && !KestoGPGServices::Instance().IsAuthenticated());
  PlayButton_->Object().SetActive(true);
  play_ = {};
  const auto goesOn = [this] { return play_.IsSet() || !Manager().LoggedIn(); };
  co_await engine::Until(goesOn);
  PlayButton_->Object().SetActive(false);
  RecoverAccountButton_->Object().SetActive(false);
  GPGSignInButton_->SetActive(false);
}

}  // namespace corvane
