#include "account/ClientAccountData.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battle/show/ReplayData.h"
#include "battle/units/Character.h"
#include "battleview/replays/ReplayManager.h"
#include "battleview/replays/ReplayVisualizer.h"
#include "engine/files/Preferences.h"
#include "foundation/Random.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

/// Fought in the background, and recorded.
QxGukey RecordABattle(Game& game) {
  Random::Seed(1);
  std::vector<std::shared_ptr<BattleEntity>> team;
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (hero->IsUsableInCombat() && team.size() < 5) team.push_back(hero);
  const std::size_t before = Services::Get<ReplayManager>().sortedEntries().size();
  const auto info = std::make_shared<MissionInfo>(team, "mission_story_1_1", MissionType::Battle);
  info->missionDescription = "Rats!";
  Services::Get<MissionManager>().SimulateCombat(info, {.forceReplaySave = true});
  const auto& kept = Services::Get<ReplayManager>().sortedEntries();
  return game.Until([&] { return kept.size() > before; }) ? kept.front().uniqueID : QxGukey();
}

TEST(ReplayJourney, ABattleIsRecordedSharedAndWatchedAgain) {
  const LogLines log;
  realm::Realm realm{
      {.content = Game::Content(), .newPlayer = engine::Files::Read("realm/players/experienced.json").value()}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes());
  const QxGukey id = RecordABattle(game);
  ASSERT_FALSE(id.IsEmpty()) << log.Text();
  auto& replays = Services::Get<ReplayManager>();

  std::string told;
  replays.UploadReplay(id, [&](bool success) { told += success ? "up " : "refused "; });
  replays.UploadReplay(QxGukey::NewRandom(), [&](bool success) { told += success ? "up " : "unknown "; });
  ASSERT_TRUE(game.Until([&] { return told == "unknown up "; })) << told;
  EXPECT_TRUE(ReplayManager().sortedEntries().at(0).shared) << "the next start knows it";
  replays.DeleteEntry(id);
  EXPECT_FALSE(replays.Load(id));

  std::shared_ptr<ReplayData> shared;
  const auto take = [&](std::shared_ptr<ReplayData> replay) {
    told += replay ? "down " : "nothing ";
    if (replay) shared = std::move(replay);
  };
  replays.DownloadReplay(id, take);
  ASSERT_TRUE(game.Until([&] { return shared != nullptr; }));
  replays.DownloadReplay(QxGukey::NewRandom(), take);
  ASSERT_TRUE(game.Until([&] { return told.ends_with("nothing "); }));
  EXPECT_TRUE(shared->name.starts_with("Captain Ember fights")) << shared->name;
  EXPECT_GT(shared->GroupCount(), 3u);

  ReplayVisualizer::PlayReplay(shared);
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("Replay"); })) << log.Text();
  game.driver.RunFor(3);
  ASSERT_TRUE(game.Tap("autoplayButton"));
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("ReplayComplete"); })) << log.Text();
  EXPECT_EQ(game.Reads("playerVictoryText"), "Victory");
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("done"));
  game.driver.RunFor(1);
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("HeroesScreen"));
}

// The index may be of another version, or damaged; room is made for the latest.
TEST(ReplayJourney, TheLatestBattlesAreKept) {
  const LogLines log;
  realm::Realm realm{
      {.content = Game::Content(), .newPlayer = engine::Files::Read("realm/players/experienced.json").value()}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes());
  const QxGukey first = RecordABattle(game);
  auto& replays = Services::Get<ReplayManager>();
  const auto battle = replays.Load(first);
  ASSERT_TRUE(battle);
  for (std::size_t i = 0; i < ReplayManager::MAXIMUM_ENTRIES; ++i) {
    battle->uniqueID = {7, i};
    replays.SaveReplayDataToDisk(*battle);
  }
  EXPECT_FALSE(replays.HasEntryForUniqueID(first));
  EXPECT_FALSE(std::filesystem::exists(engine::Files::DataFolder() / ReplayManagerEntry::FileNameOf(first)));
  EXPECT_EQ(replays.sortedEntries().front().uniqueID, battle->uniqueID);

  engine::Preferences::SetString("ReplayManager", R"({"entries": [
    {"savedDate": 1e9, "name": "old", "saveFileName": "00000000000000010000000000000002.replay"},
    {"savedDate": 1e9, "name": "strange", "saveFileName": "../../evil.replay"}, 5,
    {"savedDate": 1e9, "name": "twice", "saveFileName": "00000000000000010000000000000002.replay"}]})");
  const ReplayManager read;
  ASSERT_EQ(read.sortedEntries().size(), 1u);
  EXPECT_TRUE(read.sortedEntries()[0].playerWon);
  EXPECT_EQ(read.sortedEntries()[0].missionType, MissionType::Unknown);
}

}  // namespace
}  // namespace corvane
