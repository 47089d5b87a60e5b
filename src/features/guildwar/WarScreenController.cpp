#include "features/guildwar/WarScreenController.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "battleview/replays/ReplayDialogs.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/guilds/GuildMainScreenController.h"
#include "features/guildwar/DefenseEvents.h"
#include "features/guildwar/GuildWar2AirshipManagerContentCell.h"
#include "features/guildwar/GuildWar2NodeActions.h"
#include "features/guildwar/GuildWarEndDialogController.h"
#include "features/guildwar/GuildWarStartDialogController.h"
#include "features/guildwar/WarBoard.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarNodeActions.h"
#include "features/guildwar/WarTerritoryDialog.h"
#include "features/guildwar/WarToasts.h"
#include "features/guildwar/events.h"
#include "features/leaderboards/GuildWarDataLeaderboardScreenController.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"
#include "session/GameLaunchData.h"
#include "ui/CameraService.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/KeptBoard.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void GuildWarLeaderboardContentCell::Bind(engine::Binding& bind) {
  bind("guildInfo", guildInfo_);
  bind("bannerCountText", bannerCountText_);
}

void GuildWarLeaderboardContentCell::configure(const QxGukey& guildID, std::int32_t bannerCount,
                                               const std::string& frameName) {
  if (std::exchange(lastBannerCount_, bannerCount) != bannerCount)
    NullSafeSetTextFromLoc(bannerCountText_, "label_number", {bannerCount});
  if (std::exchange(lastGuildID_, guildID) != guildID)
    guildInfo_->LoadAndSetInfoForGukey(guildID.ToString(), frameName);
}

template <class War>
void WarScreenController<War>::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenController::Bind(bind);
  bind("prepPhaseText", prepPhaseText_);
  bind("endTimerText", endTimerText_);
  bind("doubleBannersText", doubleBannersText_, Optional);
  bind("boostsParent", boostsParent_, Optional);
  bind("ReplaysButton", ReplaysButton_, Optional);
  bind("toastScrollView", toastScrollView_, Optional);
  bind("leaderboardCells", leaderboardCells_);
  bind.Action(
      "OnDeedsClicked",
      [] {
        const auto* war = LocalPlayer().Get<typename War::Manager>().guildWar();
        if (!war) return;
        ScreenDirector::Director().PushScreenWithKey(
            "GuildWarData", [id = war->GetActivityID().ToString()](GuildWarDataLeaderboardScreenController& screen) {
              screen.SetActivity(id);
            });
      },
      Optional);
  bind.Action(
      "OnStakesClicked",
      [] {
        const auto* war = LocalPlayer().Get<typename War::Manager>().guildWar();
        if (!war) return;
        ScreenDirector::Director().PushDialogWithKey("GuildWarStart", [](GuildWarStartDialogController& dialog) {
          const auto& its = *LocalPlayer().Get<typename War::Manager>().guildWar();
          dialog.SetWar(its, its.GetWarTierID());
        });
      },
      Optional);
  bind.Action(
      "OnTierRewardsClicked", [] { ScreenDirector::Director().PushDialogWithKey("GuildWarTierRewards"); }, Optional);
  bind.Action(
      "OnTeamsClicked", [] { ScreenDirector::Director().PushDialogWithKey(War::teamManagerDialog); }, Optional);
  bind.Action(
      "OnDefenseReplaysClicked",
      [] {
        ScreenDirector::Director().PushDialogWithKey("ReplayList", [](ReplayListDialogController& list) {
          list.SetMode(ReplayListDialogControllerMode::GuildWarDefense, LocalPlayer().Get<DefenseEvents>().Recent());
        });
      },
      Optional);
}

template <class War>
void WarScreenController<War>::OnCreated() {
  Listen<PlayerGuildInformationChanged>([this](const auto&) { CloseWithoutGuild(*this); });
  Listen<WarRefreshed<War>>([this](const auto&) { RefreshToasts(); });
  Listen<WarTerritoryClicked<War>>([](const auto& event) {
    ScreenDirector::Director().PushDialogWithKey(
        War::territoryDialog, [id = event.territoryID](WarTerritoryDialog<War>& dialog) { dialog.SetTerritory(id); });
  });
}

template <class War>
void WarScreenController<War>::BeginScreen() {
  Services::Get<CameraService>().LookAtBoard();
  SafeSetActive(ReplaysButton_, Session::Current().LaunchData().GuildWarReplaySharingEnabled);
  RefreshToasts();
  const auto& manager = LocalPlayer().Get<typename War::Manager>();
  if (manager.HasGuildWarData() && manager.guildWar()->times.inPostPhase()) ShowEnd();
}

template <class War>
void WarScreenController<War>::ShowEnd() {
  hasShownEnd_ = true;
  // The last scores may be older than the end of the fight.
  const auto show = [this](bool success, const std::string& reason) {
    hasShownEnd_ = success || reason == "guildwar_not_active_message";  // otherwise, try again
    // If the game was asleep, the next war may have begun.
    if (!success || !LocalPlayer().Get<typename War::Manager>().guildWar()->times.inPostPhase()) return;
    ScreenDirector::Director().PushDialogWithKey("GuildWarEnd", [](GuildWarEndDialogController& dialog) {
      const auto& war = *LocalPlayer().Get<typename War::Manager>().guildWar();
      dialog.SetWar(war, war.GetWarTierID());
    });
  };
  LocalPlayer().Get<typename War::Manager>().LoadGuildWar(Bound(this, show), TapShieldType::Show);
}

template <class War>
void WarScreenController<War>::RefreshToasts() {
  const auto* war = LocalPlayer().Get<typename War::Manager>().guildWar();
  if (toastScrollView_) toastScrollView_->refresh(war ? ToastsOf<War>(*war) : std::vector<GuildWarToastMessage>());
}

template <class War>
void WarScreenController<War>::ScreenDidAppear() {
  WarBoard<War>::Kept().Load(Bound(this, [this] {
    if (ActiveAndEnabled() && Director().CurrentScreen() == this) WarBoard<War>::Kept().Show(true);
  }));
}

template <class War>
void WarScreenController<War>::ScreenWillDisappear() {
  WarBoard<War>::Kept().Show(false);
}

template <class War>
void WarScreenController<War>::OnStep() {
  const auto& manager = LocalPlayer().Get<typename War::Manager>();
  if (isLeaving_) return;
  if (manager.MaintenanceActive()) return Leave("guildwar_maintenance_title", "guildwar_maintenance_message");
  // While the game reconnects, the shield of a request would keep the player here.
  if (!isChecking_ && Session::Current().LoggedIn() &&
      manager.TimeSinceLastGuildWarStatusMessageReceived() > STATUS_HEARTBEAT_DELAY)
    return CheckConnection();
  const double now = engine::Driver::Current().UnscaledTime();
  if (now < nextRefresh_ || !manager.guildWar()) return;
  nextRefresh_ = now + 1;
  RefreshTimers();
  RefreshLeaderboard();
}

template <class War>
void WarScreenController<War>::CheckConnection() {
  isChecking_ = true;
  const auto done = [this](bool success, const std::string& reason) {
    isChecking_ = false;
    if (reason == "guildwar_not_active_message") return Leave("title_corvane_war", "guildwar_is_over_text");
    if (!success) Leave("guild_war_disconnected_title", "guild_war_disconnected_message");
  };
  LocalPlayer().Get<typename War::Manager>().LoadGuildWar(Bound(this, done), TapShieldType::Show);
}

template <class War>
void WarScreenController<War>::Leave(const char* title, const char* message) {
  isLeaving_ = true;
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = title, .message = message, .onConfirmed = Bound(this, [this] { Director().Close(*this); })},
      [](BasicDialogController& dialog) { dialog.CancelOnDialogDividerClick = false; });
}

template <class War>
void WarScreenController<War>::RefreshTimers() {
  const WarTimes& war = LocalPlayer().Get<typename War::Manager>().guildWar()->times;
  if (!war.endTime.IsSet()) return;
  const auto left = [](DateTime until) { return TimeTools::GetPrettyStringForTime(until - ClientTime::CurrentTime()); };
  const bool isOver = war.inPostPhase(), isFought = !isOver && !war.inPrepPhase();
  // The player's options on the board and in open dialogs depend on the phase.
  if (std::exchange(wasFought_, isFought) != isFought) EventManager::Fire(WarRefreshed<War>());
  SafeSetActive(prepPhaseText_, !isFought);
  SafeSetActive(endTimerText_, isFought);
  SafeSetActive(doubleBannersText_, isFought);
  const GuildWarData* boosted = LocalPlayer().Get<GuildWarManager>().guildWar();  // only the first war has boosts
  SafeSetActive(boostsParent_,
                boosted && boosted->times.inBattlePhase() && Session::Current().LaunchData().GuildWarBoostsEnabled);
  hasShownEnd_ &= isOver;  // reset for the next war
  // The war ended while the player was watching.
  if (isOver && !hasShownEnd_ && Session::Current().LoggedIn()) ShowEnd();
  if (isOver) return NullSafeSetTextFromLoc(prepPhaseText_, "guildwar_is_over_text");
  if (!isFought)
    return NullSafeSetTextFromLoc(prepPhaseText_, "guildwar_prep_phase_text", {left(war.GetPrepPhaseEnd())});
  NullSafeSetTextFromLoc(endTimerText_, "guildwar_ends_in_text", {left(war.GetPostPhaseStart())});
  const DateTime doubled = war.GetDoubleBannerStart();
  if (ClientTime::CurrentTime() < doubled)
    NullSafeSetTextFromLoc(doubleBannersText_, "guildwar_double_banners_in_text", {left(doubled)});
  else
    NullSafeSetTextFromLoc(doubleBannersText_, "guildwar_double_banners_text");
}

template <class War>
void WarScreenController<War>::RefreshLeaderboard() {
  const auto* war = LocalPlayer().Get<typename War::Manager>().guildWar();
  const auto& scores = war->scoresByRank();
  for (std::size_t i = 0; i < leaderboardCells_.size(); ++i) {
    SafeSetActive(leaderboardCells_[i], i < scores.size());
    if (i < scores.size())
      leaderboardCells_[i]->configure(scores[i].guildID, scores[i].score,
                                      war->getSpriteFrameNameForGuild(scores[i].guildID));
  }
}

template class WarScreenController<FirstWar>;
template class WarScreenController<SecondWar>;

void GuildWarScreenController::OnCreated() {
  WarScreenController::OnCreated();
  Listen<GuildWarNodeClickedMessage>([](const auto& event) { ActOnWarNode(event.nodeID); });
}

void GuildWar2ScreenController::Bind(engine::Binding& bind) {
  WarScreenController::Bind(bind);
  bind("deployingAirshipPanel", deployingAirshipPanel_);
}

void GuildWar2ScreenController::OnCreated() {
  WarScreenController::OnCreated();
  Listen<GuildWar2NodeClickedMessage>([](const auto& event) { ActOnWar2Node(event.nodeID); });
  const auto closePanelOfArrived = [this](const auto&) {
    // An airship that has arrived can no longer be tapped to close its panel.
    if (!LocalPlayer().Get<GuildWar2Manager>().guildWar()->GetDeployingAirships().contains(
            deployingAirshipPanel_->AirshipID()))
      deployingAirshipPanel_->configure({});
  };
  Listen<GuildWar2DeployingAirshipsRefreshedMessage>(closePanelOfArrived);
  Listen<GuildWar2RefreshMessage>(closePanelOfArrived);  // it may have arrived while the connection was lost
  Listen<GuildWar2ToggleShowDeployingTask>([this](const auto& event) {
    const bool isShown =
        deployingAirshipPanel_->ActiveAndEnabled() && deployingAirshipPanel_->AirshipID() == event.airshipID;
    deployingAirshipPanel_->configure(isShown ? QxGukey() : event.airshipID);
  });
}

void GuildWar2ScreenController::BeginScreen() {
  WarScreenController::BeginScreen();
  deployingAirshipPanel_->configure({});
}

}  // namespace corvane
