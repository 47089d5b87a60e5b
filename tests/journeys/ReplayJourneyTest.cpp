/*
 * Records battles and follows their replays through saving, sharing, downloading, watching and
 * making room for newer ones. RecordABattle simulates a fight without showing it and returns the
 * ID under which ReplayManager has saved it; tests then load, share or play the entry by that ID.
 * The manager's list, latest entry first, is the state they share, and they keep references to it
 * to watch it change. To compare a battle with its replay, Spoken listens to the events that the
 * screen gets in both cases.
 */
#include <set>

#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battle/show/ReplayData.h"
#include "battle/show/events.h"
#include "battle/units/Character.h"
#include "battleview/replays/ReplayDialogs.h"
#include "battleview/replays/ReplayManager.h"
#include "battleview/replays/ReplayVisualizer.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "battleview/stage/events.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "foundation/Random.h"
#include "journeys/Battles.h"
#include "journeys/News.h"
#include "protocol/guildwar.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

// `game` needs the launch root of `realm`, so it comes after it and is also destroyed first.
struct ReplayJourney : testing::Test {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  Game game{realm.LaunchRoot()};
};

/// Fights a battle in the background, against a team with a wounded enemy, and records it.
QxGukey RecordABattle(Game& game, MissionType type = MissionType::Battle) {
  // A fixed seed gives the same battle in each run.
  Random::Seed(1);
  // Takes the first five heroes that can fight, or fewer if there aren't enough.
  std::vector<std::shared_ptr<BattleEntity>> team;
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (hero->IsUsableInCombat() && team.size() < 5) team.push_back(hero);
  // The new entry is noticed by the growing list. That works only below MAXIMUM_ENTRIES, because a
  // full list drops an old entry for each new one.
  const std::size_t before = Services::Get<ReplayManager>().sortedEntries().size();
  const auto info = std::make_shared<MissionInfo>(team, "mission_story_1_1", type);
  info->missionDescription = "Rats!";
  BattleEntity& wounded = *info->stages.at(0).opposingTeam->getAllEntities().at(0);
  // Cleared so that the enemy begins with the half HP set below and not with full HP.
  // ABattleIsRecordedSharedAndWatchedAgain looks for this wound in the replay.
  wounded.maxHPOnMissionBegin = false;
  wounded.SetCurrentHP(wounded.getStatValue(StatType::HP) / 2);
  // Saving is forced, since this battle runs in the background.
  Services::Get<MissionManager>().SimulateCombat(info, {.forceReplaySave = true});
  const auto& kept = Services::Get<ReplayManager>().sortedEntries();
  // The latest entry comes first. If nothing is saved in time, the ID is empty, which callers have
  // to check.
  return game.Until([&] { return kept.size() > before; }) ? kept.front().uniqueID : QxGukey();
}

TEST_F(ReplayJourney, ABattleIsRecordedSharedAndWatchedAgain) {
  CloseNews(game);
  ASSERT_TRUE(game.SeesHeroes());
  const QxGukey id = RecordABattle(game);
  ASSERT_FALSE(id.IsEmpty()) << log.Text();
  auto& replays = Services::Get<ReplayManager>();

  // Each callback appends a word, so one string shows what happened and in which order.
  std::string told;
  // An upload without a callback must be accepted too, even for an unknown replay. It leaves no
  // word in `told`.
  replays.UploadReplay(QxGukey::NewRandom());
  replays.UploadReplay(QxGukey::NewRandom(), [&](bool success) { told += success ? "up " : "unknown "; });
  const auto heard = EventManager::Listen<ShareReplay>(
      [&](const auto& shared) { told += shared.replayID == id ? "guild " : "wrong "; });
  // Makes the first attempt to share fail, so the button has to become usable again.
  realm.FailReplays(1);
  ScreenDirector::Director().PushDialogWithKey("ReplayList");
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("shareButton")) << log.Text();
  const auto* share = game.Front().Find("shareButton")->Get<engine::Button>();
  ASSERT_TRUE(game.Until([&] { return share->Interactable(); })) << "it can be tried again";
  ASSERT_TRUE(game.Tap("shareButton"));
  // The comparison is exact: a failed attempt that told the guild anyway would add a second "guild
  // ".
  ASSERT_TRUE(game.Until([&] { return told == "unknown guild "; })) << told;
  // A new manager reads the stored index instead of the service's memory, just as after a restart.
  EXPECT_TRUE(ReplayManager().sortedEntries().at(0).shared) << "the entry is still shared after a restart";
  ASSERT_TRUE(game.Tap("deleteButton"));
  game.driver.RunFor(0.5);
  EXPECT_FALSE(game.Tap("viewButton"));
  EXPECT_FALSE(replays.Load(id));
  ASSERT_TRUE(game.Tap("close"));
  game.driver.RunFor(0.5);

  std::shared_ptr<ReplayData> shared;
  const auto take = [&](std::shared_ptr<ReplayData> replay) {
    told += replay ? "down " : "nothing ";
    if (replay) shared = std::move(replay);
  };
  // The local copy was deleted above, so this replay can only come from the realm.
  replays.DownloadReplay(id, take);
  ASSERT_TRUE(game.Until([&] { return shared != nullptr; }));
  replays.DownloadReplay(QxGukey::NewRandom(), take);
  // Earlier words stay in the string, so only its end is compared. A replay that doesn't exist is
  // reported as null.
  ASSERT_TRUE(game.Until([&] { return told.ends_with("nothing "); }));
  EXPECT_TRUE(shared->name.starts_with("Captain Ember fights")) << shared->name;
  EXPECT_GT(shared->GroupCount(), 3u);

  const auto plays = [&] {
    ReplayVisualizer::PlayReplay(shared);
    return game.Until([] { return ScreenDirector::Director().IsScreenActive("Replay"); });
  };
  ASSERT_TRUE(plays()) << log.Text();
  // Leaves the replay right after it has opened, then gives a late loading screen three seconds to
  // show up.
  ScreenDirector::Director().Close(*BaseMissionVisualizer::GetCurrentVisualizer());
  game.driver.RunFor(3);
  EXPECT_EQ(ScreenDirector::Director().CurrentScreen()->ScreenKey(), "Barracks") << "the loading screen closes too";
  ASSERT_TRUE(plays()) << log.Text();
  game.driver.RunFor(3);
  const BaseMissionData& watched = *BaseMissionVisualizer::GetCurrentVisualizer()->GetMissionData();
  const BattleEntity& wounded = *watched.getTeam(TeamType::Opponent)->getAllEntities().front();
  // The enemy was recorded with half its HP; the limit of 51% leaves room for rounding. With 1000
  // HP it has 500, which is below 510.
  EXPECT_TRUE(game.Until([&] { return wounded.HP() < wounded.getStatValue(StatType::HP) * 0.51f; }))
      << "wounds show before the replay starts";
  ASSERT_TRUE(game.Tap("autoplayButton"));
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("ReplayComplete"); })) << log.Text();
  EXPECT_EQ(game.Reads("playerVictoryText"), "Victory");
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("done"));
  game.driver.RunFor(1);
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("Barracks"));
}

TEST_F(ReplayJourney, AReplayThatLoadsAfterALogoutDoesNotCoverTheLogin) {
  CloseNews(game);
  ASSERT_TRUE(game.SeesHeroes());
  const QxGukey id = RecordABattle(game);
  // The loading screen arrives only after 12 seconds, so the logout below happens while the replay
  // is still loading.
  realm.DelayWeb("ui_loadingscreens", 12);
  Services::Get<ReplayManager>().PlayEntryWithGukey(id);
  ASSERT_TRUE(ScreenDirector::Director().IsWaitingShieldActive());
  // Nothing answers at this address, so the game can't log in again until the right one is set
  // back further down.
  BuildConfig::Set("PLATFORM_CANVAS_URL", "http://127.0.0.1:1/");
  Session::Current().ForceLogout("test");
  ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
  EXPECT_TRUE(game.Tap("ConfirmButton")) << "the download does not block it";
  // Outlasts the 12 seconds of delay, so the replay has had its chance to appear.
  game.driver.RunFor(20);
  EXPECT_FALSE(ScreenDirector::Director().IsScreenActive("Replay"));

  ScreenDirector::Director().PushScreenWithKey("Barracks");  // as late code might
  game.driver.RunFor(1);
  BuildConfig::Set("PLATFORM_CANVAS_URL", realm.LaunchRoot());
  EXPECT_TRUE(game.Tap("ConfirmButton")) << "the question comes back";
  EXPECT_TRUE(game.SeesMap()) << log.Text();
}

TEST_F(ReplayJourney, TheGuildSeesHowItWasAttacked) {
  CloseNews(game);
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  ASSERT_FALSE(RecordABattle(game).IsEmpty());
  ASSERT_FALSE(RecordABattle(game, MissionType::GuildWarPvP).IsEmpty());
  // The latest comes first, so the front is the guild war battle and the back is the ordinary one.
  const auto& kept = Services::Get<ReplayManager>().sortedEntries();
  EXPECT_TRUE(game.Until([&] { return kept.front().shared; }))
      << "replays of attacks on guilds are shared automatically";
  EXPECT_FALSE(kept.back().shared);
  std::vector<QxGuildWar_DefenseEvent> events(3);
  realm.WithPlayers([&](realm::Players& players) {
    // The replay numbers are 0, 1, 0, so events 0 and 2 count as one battle, and the times fall
    // from 100 to 98 minutes. Event 0 stands for the pair, which makes event 1, at 99, the
    // earliest in the list. That is why its attacker is expected first, with a defeat.
    for (int i = 0; i < 3; ++i) {
      events[i].attackerAccountID = players.Inhabitants()[i]->id;
      events[i].attackerReplayID = {1, static_cast<std::uint64_t>(i % 2)};
      events[i].timestamp = DateTime() + TimeSpan::FromMinutes(100 - i);
      events[i].defenseSuccess = i == 0;
    }
  });
  const std::string attacker =
      realm.WithPlayers([](realm::Players& players) { return players.Inhabitants()[1]->account.accountName; });
  // The mode is set while the dialog is being pushed, so it opens with the events of the war.
  ScreenDirector::Director().PushDialogWithKey("ReplayList", [&](ReplayListDialogController& dialog) {
    dialog.SetMode(ReplayListDialogControllerMode::GuildWarDefense, events);
  });
  game.driver.RunFor(2);
  EXPECT_EQ(game.Reads("titleText"), "Battles of the war");
  EXPECT_EQ(game.Reads("replayName"), attacker + " against Captain Ember") << "the earliest comes first";
  EXPECT_EQ(game.Reads("resultText"), "Defeat");
  EXPECT_FALSE(game.Tap("deleteButton"));
  // Cells count from 0: two different events fill 0 and 1, and the attack recorded above is 2.
  EXPECT_TRUE(game.Front().Find("ScrollViewContentCellReplay-2")) << "the player's own attack";
  EXPECT_FALSE(game.Front().Find("ScrollViewContentCellReplay-3")) << "duplicate events are listed once";
  ASSERT_TRUE(game.Tap("viewButton"));
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("ReplayViewShareDialog"); }));
  EXPECT_TRUE(game.Until([&] { return game.Reads("statusLabel") == "The battle could not be loaded."; }));
  game.driver.RunFor(0.5);
  EXPECT_TRUE(game.Tap("retryButton")) << "the attacker has not uploaded it yet";

  // Empty IDs don't count as duplicates. All three events are listed, and together with the
  // player's own attack they reach cell 3.
  for (QxGuildWar_DefenseEvent& event : events) event.attackerReplayID = {};
  ScreenDirector::Director().PopAllDialogs();
  ScreenDirector::Director().PushDialogWithKey("ReplayList", [&](ReplayListDialogController& dialog) {
    dialog.SetMode(ReplayListDialogControllerMode::GuildWarDefense, events);
  });
  game.driver.RunFor(2);
  EXPECT_TRUE(game.Front().Find("ScrollViewContentCellReplay-3")) << "attacks without a replay are listed, too";
  EXPECT_FALSE(game.Tap("viewButton"));
}

/// The turns that the screen has shown so far, and the texts over the units' heads.
struct Spoken {
  // Texts of the same moment may come in another order in the replay, so only their number counts.
  // The turns are kept in a vector because their order must match.
  std::multiset<std::string> words;
  std::vector<std::string> turns;
  std::vector<Subscription> subscriptions;
  // The listeners keep a pointer to this object, so it must stay where it was built and can't be
  // copied or moved.
  Spoken() {
    subscriptions.push_back(EventManager::Listen<FloatyTextMessage>(
        [this](const auto& it) { words.insert(it.uniqueID.ToString() + " " + it.text); }));
    subscriptions.push_back(EventManager::Listen<SelectCharacterMessage>(
        [this](const auto& it) { turns.push_back(it.uniqueID.ToString()); }));
  }
};

TEST_F(ReplayJourney, AReplayShowsTheBattleAsItWas) {
  Random::Seed(2);
  ASSERT_TRUE(game.SeesMap()) << ScreenDirector::Director().CurrentScreen()->ScreenKey() << log.Text();
  CloseNews(game);
  const auto opens = [&] { return game.TapOnMap("story_1"); };  // news may cover it for a while
  ASSERT_TRUE(game.Until(opens)) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(OpenBattle(game)) << log.Text();
  ASSERT_TRUE(SendTeam(game)) << log.Text();
  // Listens before the controls of the battle appear, so that the first turns are included.
  Spoken battle;
  ASSERT_TRUE(game.Until([&] { return game.Front().Find("autoplayButton"); })) << log.Text();
  game.driver.RunFor(8);
  ASSERT_TRUE(game.Tap("autoplayButton")) << log.Text();
  const auto& kept = Services::Get<ReplayManager>().sortedEntries();
  ASSERT_TRUE(game.Until([&] { return ScreenDirector::Director().IsDialogActive("RewardDialog"); })) << log.Text();
  game.driver.RunFor(2);
  for (const char* part : {"continuePromptText", "collectButton"}) {
    ASSERT_TRUE(game.Tap(part)) << part << log.Text();
    game.driver.RunFor(1);
  }
  // The replay can be played once it is in the list and the battle has left the screen.
  ASSERT_TRUE(game.Until([&] { return !kept.empty() && !ScreenDirector::Director().IsScreenActive("Combat"); }))
      << log.Text();
  EXPECT_GT(battle.words.size(), 5u);

  // Without this, `battle` would also collect the events of the replay, and the comparison below
  // would fail.
  battle.subscriptions.clear();
  const Spoken replay;
  Services::Get<ReplayManager>().PlayEntryWithGukey(QxGukey(kept.front().uniqueID));
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("Replay"); })) << log.Text();
  game.driver.RunFor(3);
  ASSERT_TRUE(game.Tap("autoplayButton"));
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("ReplayComplete"); })) << log.Text();
  EXPECT_EQ(replay.words, battle.words);
  EXPECT_EQ(replay.turns, battle.turns);

  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("done"));
  game.driver.RunFor(1);
  // Watches the same entry again, this time to leave it before it ends.
  Services::Get<ReplayManager>().PlayEntryWithGukey(QxGukey(kept.front().uniqueID));
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("Replay"); })) << log.Text();
  game.driver.RunFor(3);
  ASSERT_TRUE(game.Tap("quitButton"));
  EXPECT_TRUE(game.Until([] { return !ScreenDirector::Director().IsScreenActive("Replay"); }));
}

// Old battles make room for the latest. The index may be damaged or of another version.
TEST_F(ReplayJourney, TheLatestBattlesAreKept) {
  CloseNews(game);
  ASSERT_TRUE(game.SeesHeroes());
  const QxGukey first = RecordABattle(game);
  auto& replays = Services::Get<ReplayManager>();
  // One real battle serves as a template and is saved again and again under new IDs, which is
  // faster than fighting each time.
  const auto battle = replays.Load(first);
  ASSERT_TRUE(battle);
  // Together with the first battle this is one entry more than the limit, so exactly the oldest
  // has to go, both from the index and from the disk.
  for (std::size_t i = 0; i < ReplayManager::MAXIMUM_ENTRIES; ++i) {
    battle->uniqueID = {7, i};
    replays.SaveReplayDataToDisk(*battle);
  }
  EXPECT_FALSE(replays.HasEntryForUniqueID(first));
  EXPECT_FALSE(std::filesystem::exists(engine::Files::DataFolder() / ReplayManagerEntry::FileNameOf(first)));
  EXPECT_EQ(replays.sortedEntries().front().uniqueID, battle->uniqueID);

  // Damages the file but leaves its entry in the index, so the fault shows only when the replay is
  // loaded.
  engine::Files::Write(engine::Files::DataFolder() / ReplayManagerEntry::FileNameOf(battle->uniqueID), "rubbish");
  // An ID without an entry is ignored silently. The damaged one below is listed, so there the
  // player gets a message.
  replays.PlayEntryWithGukey(first);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());
  replays.PlayEntryWithGukey(battle->uniqueID);
  EXPECT_TRUE(game.SeesDialog()) << "the player is told that it cannot be loaded";

  // Only the first of these four entries may survive: the second has folders in its file name, the
  // third is a number, and the fourth names the same file as the first.
  engine::Preferences::SetString("ReplayManager", R"({"entries": [
    {"savedDate": 1e9, "name": "old", "saveFileName": "00000000000000010000000000000002.replay"},
    {"savedDate": 1e9, "name": "strange", "saveFileName": "../../evil.replay"}, 5,
    {"savedDate": 1e9, "name": "twice", "saveFileName": "00000000000000010000000000000002.replay"}]})");
  // The service has read its index already, so a new manager is needed to read this one.
  const ReplayManager read;
  ASSERT_EQ(read.sortedEntries().size(), 1u);
  // The entry says nothing about result or mission type, so these are the values for missing
  // fields.
  EXPECT_TRUE(read.sortedEntries()[0].playerWon);
  EXPECT_EQ(read.sortedEntries()[0].missionType, MissionType::Unknown);
}

}  // namespace
}  // namespace corvane
