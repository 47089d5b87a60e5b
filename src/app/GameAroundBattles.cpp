/*
 * Answers what a battle asks of the rest of the game and carries out what it wants done there.
 * Several lookups fall back to a neutral value where a player, a service's data or a battle may be
 * absent. Work that takes time runs in callbacks or routines, some of which check again for a
 * player, since a logout can come in between. After a battle its recording is saved and perhaps
 * uploaded, and results that could not be sent lead to a question that reconnects before the next
 * try.
 */
#include "app/GameAroundBattles.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/LeaderboardDataSource.h"
#include "account/PlayerGuild.h"
#include "app/LoginManager.h"
#include "battle/flow/BaseMissionData.h"
#include "battle/flow/MissionInfo.h"
#include "battle/show/AnimationSequenceController.h"
#include "battle/show/ReplayData.h"
#include "battle/units/Character.h"
#include "battleview/replays/ReplayDialogs.h"
#include "battleview/results/ResultDialogs.h"
#include "battleview/stage/MissionInstanceVisualizer.h"
#include "engine/Templates.h"
#include "features/chat/ChatManager.h"
#include "features/friends/FriendsManager.h"
#include "features/heroes/CommanderSkillsWalletManager.h"
#include "features/pathoftheancients/PathOfTheAncientsData.h"
#include "features/quests/QuestManager.h"
#include "features/raids/RaidStartDialogController.h"
#include "features/worldmap/regions/BaseRiftRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "session/BuildConfig.h"
#include "ui/RunningTutorials.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

// Gives noLevel without a player, without a world map or when the ticket's region is not active,
// so callers must be ready for it.
std::int32_t GameAroundBattles::NodeLevel(const MissionInfo& info) {
  const auto* map = Session::Current().HasLocalPlayer() ? LocalPlayer().Find<WorldMap>() : nullptr;
  const auto region = map ? map->GetActiveRegionForID(info.ticket().regionID) : nullptr;
  return region ? region->NodeLevelForNodeKey(info.getNodeKey()) : MissionInfo::noLevel;
}

std::shared_ptr<Character> GameAroundBattles::FriendHero(const QxGukey& heroID) {
  return LocalPlayer().Get<FriendsManager>().GetFriendHeroForHeroID(heroID);
}

// Reads only the wallet that the manager has for the hero's owner. Without one the bonus is 0, so
// call LoadCommanderSkills first if the figure matters.
float GameAroundBattles::CommanderSkill(const Character& hero, StatType stat) {
  const auto* wallet = Services::Get<CommanderSkillsWalletManager>().GetWalletForOwner(hero.OwnerGukey());
  return wallet ? wallet->GetCombinedCommanderSkillsStat(stat, hero) : 0;
}

// The wallet itself is dropped: onLoaded only learns that the request has ended, and
// CommanderSkill reads the wallet from the manager afterwards.
void GameAroundBattles::LoadCommanderSkills(const QxGukey& player, std::function<void()> onLoaded) {
  Services::Get<CommanderSkillsWalletManager>().RequestSkillWalletForKesplayer(
      player, [onLoaded = std::move(onLoaded)](const auto*) { onLoaded(); });
}

bool GameAroundBattles::IntroTutorialsCompleted() {
  return LocalPlayer().Get<QuestManager>().IntroTutorialsCompleted();
}

bool GameAroundBattles::IsTutorialMission() {
  const auto* battle = BaseMissionVisualizer::GetCurrentVisualizer();
  return battle && battle->GetMissionData()->missionInfo->missionType == MissionType::QuestMission;
}

bool GameAroundBattles::IsLowQualityDevice() { return BuildConfig::GetBoolConfigValue("LOW_QUALITY_DEVICE"); }

bool GameAroundBattles::IsWaitingForSimulations() { return RaidStartDialogController::IsAnyActive(); }

// Returns 0 as long as the data is not known, so 0 alone does not prove that the player has no
// rank.
std::int32_t GameAroundBattles::PathOfTheAncientsRank() {
  const auto& path = LocalPlayer().Get<PathOfTheAncientsData>();
  return path.IsKnown() ? path.GetCurrentRank() : 0;
}

// --- battles on the screen ---

void GameAroundBattles::ShowBattle(std::shared_ptr<MissionInstance> battle,
                                   std::function<void(std::shared_ptr<Stagehand>)> onReady) {
  MissionInstanceVisualizer::AttachToInstance(std::move(battle), std::move(onReady));
}

std::shared_ptr<Stagehand> GameAroundBattles::Recorder(std::shared_ptr<MissionInfo> info, bool savesAlways,
                                                       bool limitsSize) {
  // Null means that there is no recorder. Past this line savesAlways is true, so each recorder
  // made here has forceSaveReplay set.
  if (!savesAlways) return nullptr;
  return std::make_shared<AnimationSequenceController>(
      std::move(info),
      AnimationSequenceController::Options{.forceSaveReplay = savesAlways, .limitReplaySize = limitsSize});
}

/// True for arena battles of players with many trophies.
static bool IsWorthShowing(const MissionInfo& info) {
  // The player check must stand before the trophies are read. With no threshold in the game data,
  // 700 trophies are enough and 699 are not.
  return info.missionType == MissionType::Arena && Session::Current().HasLocalPlayer() &&
         Session::Current().LaunchData().ReplaySharingEnabled &&
         LocalPlayer().currency.getCurrency("trophy") >=
             GameData::Current().gameDefs.GetOr("arena_replay_upload_threshold", 700);
}

static void ShowInArenaStream(const ReplayData& recording) {
  // Copies the ID and the result, because the opponent's summary may arrive after the reference to
  // the recording has ended.
  const auto tell = [id = recording.uniqueID, won = recording.playerWon](
                        bool success, const std::vector<const QxAccount_PlayerSummary*>& opponents) {
    if (!success || opponents.empty() || !opponents.front() || !Session::Current().HasLocalPlayer()) return;
    const ClientAccountData& player = LocalPlayer();
    player.Get<ChatManager>().SendSpecialEventTo(ChatChannel::MasterArenaStream,
                                                 ChatSpecialEvent::FactorySpecialEventForArenaReplayShared(
                                                     player.AccountName(), player.KesplayerGukey().ToString(),
                                                     opponents.front()->accountName, id.ToString(), won));
  };
  GlobalDataCache::getPlayerData({recording.missionInfo->opponentGukey.ToString()}, tell, TapShieldType::None);
}

void GameAroundBattles::KeepReplay(std::shared_ptr<ReplayData> recording) {
  auto& replays = Services::Get<ReplayManager>();
  // Saving comes before uploading, as UploadReplay gets only the ID and not the recording. A
  // mission has one type, so at most one of the two uploads below happens: the first for war
  // battles, the second for arena battles.
  replays.SaveReplayDataToDisk(*recording);
  // The attacked player can watch war battles.
  if (recording->missionInfo->missionType == MissionType::GuildWarPvP &&
      Session::Current().LaunchData().GuildWarReplaySharingEnabled)
    replays.UploadReplay(recording->uniqueID);
  if (IsWorthShowing(*recording->missionInfo))
    replays.UploadReplay(recording->uniqueID, [recording](bool success) {
      // The lambda shares ownership of the recording until the upload has ended. A replay whose
      // upload failed is not announced, since others could not watch it.
      if (success) ShowInArenaStream(*recording);
    });
}

void GameAroundBattles::ShowReplayComplete(std::shared_ptr<MissionInfo> info, bool victory) {
  // The lambda captures nothing and takes its values as parameters, because parameters live in the
  // routine's frame, whereas captures would go with the temporary lambda at the first wait.
  engine::Run([](std::shared_ptr<MissionInfo> info, bool victory) -> engine::Routine {
    co_await engine::Seconds(1);
    if (!Session::Current().HasLocalPlayer()) co_return;
    ReplayCompleteDialogController::Show({.info = info,
                                          .playerID = LocalPlayer().KesplayerGukey(),
                                          .opponentID = info->opponentGukey,
                                          .playerWon = victory},
                                         [] { BattleHost::Current().LeaveBattleScreen(); });
  }(std::move(info), victory));
}

void GameAroundBattles::LeaveBattleScreen() {
  if (auto* screen = dynamic_cast<MissionInstanceVisualizer*>(BaseMissionVisualizer::GetCurrentVisualizer()))
    screen->DoRemoveScreenActions();
}

void GameAroundBattles::Reconnect() { Services::Get<LoginManager>().ReconnectInBattle(); }

void GameAroundBattles::LoadGuildConquest(TapShieldType shield, std::function<void(const GuildConquest&)> onLoaded) {
  // Without a player, a guild or a connection there is nothing to wait for: onLoaded runs at once,
  // before this method returns, with an empty conquest.
  if (!Session::Current().HasLocalPlayer() || !LocalPlayer().Get<AccountGuild>().HasGuild() ||
      !CommsManager::Instance().IsConnected())
    return onLoaded({});
  const std::string guild = LocalPlayer().Get<AccountGuild>().guildData()->guildID.ToString();
  engine::Answer<GuildConquest> loaded;
  LocalPlayer()
      .getLeaderboardData(FormatLeaderboardIDForGuildConquest(guild, false))
      .loadStatsWithCallback([loaded](const LeaderboardDataSource& board, bool success) mutable {
        GuildConquest conquest;
        const std::string boardKey = FormatLeaderboardIDForGuildConquest({}, true);
        // The board is loaded under the guild's own key, but its reward row is found under a key
        // without a guild. If the load fails or the row is missing, score and table keep their
        // defaults.
        if (const auto* row = GameData::Current().leaderboardData.Find(boardKey); success && row) {
          conquest.score = board.total;
          conquest.rewardTableID = row->RewardTableID;
        }
        // Set after a failure too, or the routine would go on waiting until the login is lost.
        loaded.Set(conquest);
      });
  // The result of a battle must not wait for the conquest if the connection is lost.
  const auto await = [](engine::Answer<GuildConquest> loaded, std::function<void(const GuildConquest&)> onLoaded,
                        ShieldHold) -> engine::Routine {
    // Ends the wait at whichever comes first, the answer or the loss of the login. In the second
    // case onLoaded gets an empty conquest.
    const auto isOver = [loaded] { return loaded.IsSet() || !Session::Current().LoggedIn(); };
    co_await engine::Until(isOver);
    onLoaded(loaded.IsSet() ? loaded.Get() : GuildConquest());
  };
  // The unnamed ShieldHold parameter lives in the routine's frame and so keeps the shield up while
  // the routine waits.
  engine::Run(await(loaded, std::move(onLoaded), ScreenDirector::Director().RequestWaitingShield(shield)),
              &LocalPlayer());
}

void GameAroundBattles::AskToSendAgain(std::function<void(bool reconnected)> onTried) {
  std::string message = Localized("missionend_reattempt_results_query");
  // The exchange clears the reason as it is read, so one failure is named in one question and does
  // not turn up again in later ones.
  if (!whyNotSent_.empty()) message += "\n\n" + Localized(std::exchange(whyNotSent_, ""));
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "missionend_cant_send_results",
       .message = std::move(message),
       .onConfirmed =
           [this, onTried] {
             engine::Run(
                 [](GameAroundBattles& host, std::function<void(bool)> onTried) -> engine::Routine {
                   const ShieldHold waiting = ScreenDirector::Director().RequestWaitingShield();
                   // An empty result means success, which is why onTried gets its negation;
                   // otherwise it holds the failure. The shield above stays up until the routine
                   // ends, whichever way it leaves.
                   const LoginManager::Result result = co_await Services::Get<LoginManager>().ReconnectAfterBattle();
                   using Status = QxLogin_LoginStatus;
                   // Another dialog tells the player.
                   if (result && result->status == Status::STATUS_NEW_ASSETS_REQUIRED) co_return;
                   // Like the case above, this one ends without calling onTried, so the caller
                   // hears of neither.
                   if (result && result->status == Status::STATUS_LOGIN_FAILED_INCOMPATIBLE_VERSION) {
                     CorvaneDialogPresenter::PresentBasicGameUpdatedErrorDialog();
                     co_return;
                   }
                   // Kept for the next question: if the battle asks again after onTried(false),
                   // the dialog names this reason.
                   if (result)
                     host.whyNotSent_ = result->what();
                   else if (BaseMissionVisualizer::GetCurrentVisualizer())
                     ScreenDirector::Director().PopAllDialogs();  // such as the news that the connection failed
                   onTried(!result);
                 }(*this, onTried),
                 &LocalPlayer());
           },
       .confirmButtonTitle = "missionend_reattmpt_results_confirm"},
      [](BasicDialogController& dialog) {
        dialog.CancelOnDialogDividerClick = false;
        // Hides the tutorial's input blocker, which could otherwise get in the way of the dialog.
        // The dialog keeps the subscription, so the hiding lasts as long as the dialog does.
        if (auto* tutorials = Services::Find<RunningTutorials>())
          dialog.Keep(Subscription(tutorials->TempHideInputBlocker()));
      });
}

void GameAroundBattles::ShowRewards(std::shared_ptr<MissionInfo> info,
                                    const QxMission_MissionResultsResponse& results) {
  if (!engine::Templates::Has("RewardDialog")) return;
  // Compares the mission by pointer, so that a dialog closed late does not leave another battle
  // that has begun since.
  const auto leave = [info] {
    const auto* battle = BaseMissionVisualizer::GetCurrentVisualizer();
    if (battle && battle->GetMissionData()->missionInfo == info) BattleHost::Current().LeaveBattleScreen();
  };
  ScreenDirector::Director().PushDialogWithKey("RewardDialog", [info, results, leave](BattleResultDialog& dialog) {
    dialog.Show(info, results, nullptr, false, leave);
  });
}

void GameAroundBattles::ShowMessage(const std::string& title, const std::string& message,
                                    std::function<void()> onConfirmed) {
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = title, .message = message, .onConfirmed = std::move(onConfirmed)});
}

}  // namespace corvane
