#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "battle/flow/MissionManager.h"
#include "battle/units/Character.h"
#include "battle/units/HeroTables.h"
#include "battleview/replays/ReplayManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"
#include "features/chat/ChatBox.h"
#include "features/chat/ChatManager.h"
#include "features/festivals/EventActions.h"
#include "features/guilds/JoinGuildContentCell.h"
#include "foundation/Random.h"
#include "gamedata/FromGameData.h"
#include "journeys/Battles.h"
#include "journeys/News.h"
#include "protocol/EnumNames.h"
#include "protocol/hero.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "ui/texts/FloatyTextManagerReward.h"

namespace corvane {
namespace {

using realm::ChatServer;

constexpr const char* playerWithoutGuild = R"({"accountXp": 20000, "heroes": [{"key": "knight_fire"}],
    "storyRegions": [{"key": "story_1", "highestNode": 8}]})";

struct ChatScreensJourney : testing::Test {
  static std::unique_ptr<realm::Realm> RealmFor(const std::string& player) {
    return std::make_unique<realm::Realm>(realm::Realm::Options{.content = Game::Content(), .newPlayer = player});
  }
  static bool Shows(const char* dialog) { return ScreenDirector::Director().IsDialogActive(dialog); }

  /// Opens the chat from the strip at the edge of the screen and chooses the tab.
  static bool OpensChat(Game& game, const char* tab) {
    if (!game.Until([&] { return Shows("Chat") || (game.Tap("line") && Shows("Chat")); })) return false;
    game.driver.RunFor(0.5);
    const bool isThere = game.Tap(tab);
    game.driver.RunFor(0.5);
    return isThere;
  }
  /// The row that contains these words, or null.
  static ChatMessageScrollViewCell* Line(Game& game, std::string_view words) {
    ChatMessageScrollViewCell* found = nullptr;
    game.Front().ForEachInChildren<ChatMessageScrollViewCell>([&](ChatMessageScrollViewCell& cell) {
      const auto* text = cell.Object().Find("messageText")->Get<engine::Text>();
      if (text->GetText().find(words) != std::string::npos) found = &cell;
    });
    return found;
  }
  static bool TapOn(Game& game, std::string_view words) {
    ChatMessageScrollViewCell* line = Line(game, words);
    if (line) line->OnContentCellSelected();
    game.driver.RunFor(0.5);
    return line != nullptr;
  }

  /// Watches the shared battle for a moment and leaves it.
  static bool Watches(Game& game) {
    const auto isReady = [&] {
      return Shows("ReplayViewShareDialog") && game.Front().Find("viewButton")->Get<engine::Button>()->Interactable();
    };
    if (!game.Until(isReady)) return false;
    game.driver.RunFor(0.5);
    if (!game.Tap("viewButton")) return false;
    if (!game.Until([] { return ScreenDirector::Director().IsScreenActive("Replay"); })) return false;
    game.driver.RunFor(3);
    return game.Tap("quitButton");
  }

  static void TellsGuild(realm::Realm& realm, const std::string& playerID, const std::string& body) {
    const std::string room = LocalPlayer().Get<AccountGuild>().guildData()->guildID.ToString() + "@guild.realm";
    realm.WithChat([&](ChatServer& chat) { chat.Rooms().Tell(room, *chat.GetPlayers().Find(playerID), body); });
  }

  const LogLines log;
};

TEST_F(ChatScreensJourney, JoiningAGuildOpensItsChatAndShowsAnnouncements) {
  const auto realm = RealmFor(playerWithoutGuild);
  Game game(realm->LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ASSERT_TRUE(OpensChat(game, "Guild")) << log.Text();
  EXPECT_FALSE(game.Front().Find("chatBox")->ActiveSelf());
  ASSERT_TRUE(game.Tap("joinGuildButton"));
  ASSERT_TRUE(game.Until([] { return Shows("GuildSearch"); })) << log.Text();
  EXPECT_FALSE(Shows("Chat"));
  game.driver.RunFor(0.5);
  const auto joinButton = [&] {
    engine::SceneObject* found = nullptr;
    game.Front().ForEachInChildren<JoinGuildContentCell>([&](JoinGuildContentCell& cell) {
      if (cell.Object().Find("guildName")->Get<engine::Text>()->GetText() == "Lamplighters")
        found = cell.Object().Find("joinButton");
    });
    return found;
  };
  ASSERT_TRUE(game.Until(joinButton)) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(engine::Touch::ClickOn(*joinButton()));
  ASSERT_TRUE(game.Until([] { return LocalPlayer().Get<AccountGuild>().HasGuild(); })) << log.Text();
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(1);

  ASSERT_TRUE(OpensChat(game, "Guild")) << log.Text();
  const auto isIn = [] {
    const IChatRoom* room = LocalPlayer().Get<ChatManager>().GetChatRoomForChatChannel(ChatChannel::Guild);
    return room && room->CanSendMessages();
  };
  ASSERT_TRUE(game.Until(isIn)) << log.Text();
  const PlayerGuild& guild = *LocalPlayer().Get<AccountGuild>().guildData();
  const auto announce = [&](QxGuild_Grade grade, const std::string& text) {
    for (const QxGuildMembership& member : guild.members)
      if (member.grade == convertToString(grade) && member.playerID != LocalPlayer().KesplayerGukey().ToString()) {
        TellsGuild(*realm, member.playerID,
                   ChatMessage::JSONChatMessageForParams(text, "Somebody", member.playerID, false, true));
        return game.Until([&] { return Line(game, text); });
      }
    return false;
  };
  ASSERT_TRUE(announce(QxGuild_Grade::owner, "Raid at noon!")) << log.Text();
  EXPECT_NE(game.Reads("StickyMessage").find("Raid at noon!"), std::string::npos);
  ASSERT_TRUE(announce(QxGuild_Grade::member, "Free gems!")) << log.Text();
  EXPECT_NE(game.Reads("StickyMessage").find("Raid at noon!"), std::string::npos);

  game.Front().Find("inputField")->Get<engine::InputField>()->SetText("Count me in!");
  ASSERT_TRUE(game.Tap("sendButton"));
  ASSERT_TRUE(game.Until([&] { return Line(game, "Count me in!"); })) << log.Text();
  EXPECT_EQ(game.Front().Find("inputField")->Get<engine::InputField>()->GetText(), "");

  // The room of a guild war closes for players who leave the guild.
  LocalPlayer().Get<ChatManager>().JoinGuildWarChat("war");
  ASSERT_TRUE(game.Until([&] { return game.Tap("GuildWar"); })) << log.Text();
  LocalPlayer().Get<AccountGuild>().removeGuildData();
  game.driver.RunFor(1);
  EXPECT_FALSE(Line(game, "Connecting...")) << log.Text();
}

TEST_F(ChatScreensJourney, TextsThatWereLostOnTheirWayReturnToTheField) {
  const auto realm = RealmFor(playerWithoutGuild);
  Game game(realm->LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ASSERT_TRUE(OpensChat(game, "Global")) << log.Text();
  const auto canTalk = [] {
    const IChatRoom* room = LocalPlayer().Get<ChatManager>().GetChatRoomForChatChannel(ChatChannel::Global);
    return room && room->CanSendMessages();
  };
  for (const auto& [isLost, isClosed, text] : {std::tuple(true, false, std::string("Is anybody here?")),
                                               {true, true, "I mean it."},
                                               {false, false, "So it seems."}}) {
    SCOPED_TRACE(text);
    ASSERT_TRUE(game.Until(canTalk)) << log.Text();
    auto* field = game.Front().Find("inputField")->Get<engine::InputField>();
    if (isLost) realm->WithChat([](ChatServer& chat) { chat.Disturb(realm::Fault::Parse("drop::2")); });
    const std::string texts[] = {text, text + " Hello?"};
    for (const std::string& its : texts) {
      field->SetText(its);
      ASSERT_TRUE(game.Tap("sendButton"));
    }
    const auto isHeard = [&](ChatServer& chat) { return chat.Heard().find(texts[1]) != std::string::npos; };
    while (!realm->WithChat(isHeard)) engine::OutsideWork::AwaitOne(0.01);  // without a frame of the game
    if (isClosed) ScreenDirector::Director().PopAllDialogs();
    realm->WithChat([](ChatServer& chat) { chat.HangUp(); });
    while (canTalk()) {  // frame by frame, because the chat may connect again at once
      engine::OutsideWork::AwaitOne(0.01);
      game.driver.Step();
    }
    ASSERT_TRUE(game.Until(canTalk)) << log.Text();
    game.driver.RunFor(1);
    ASSERT_TRUE(OpensChat(game, "Global")) << log.Text();
    field = game.Front().Find("inputField")->Get<engine::InputField>();
    for (const std::string& its : texts) {
      EXPECT_EQ(field->GetText(), isLost ? its : "") << log.Text();
      EXPECT_EQ(Line(game, its) != nullptr, !isLost);
      ASSERT_TRUE(game.Tap("sendButton"));
      EXPECT_TRUE(game.Until([&] { return Line(game, its); })) << log.Text();
    }
  }
}

TEST_F(ChatScreensJourney, ABusyChatStaysWhereThePlayerReads) {
  const auto realm = RealmFor(R"({"accountXp": 20000, "heroes": [{"key": "knight_fire"}],
    "guild": {"name": "Lamplighters", "grade": "member"}, "storyRegions": [{"key": "story_1", "highestNode": 8}]})");
  Game game(realm->LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ASSERT_TRUE(OpensChat(game, "Guild")) << log.Text();
  ASSERT_TRUE(game.Until([&] { return !Line(game, "Connecting..."); })) << log.Text();
  game.driver.RunFor(1);
  const auto* list = game.Front().Find("chatBox")->GetInChildren<ScrollViewContentController>();
  const std::string mate = LocalPlayer().Get<AccountGuild>().guildData()->members.front().playerID;
  const auto tell = [&](std::size_t lines) {
    const std::size_t wanted = list->GetCells().size() + lines;
    for (std::size_t i = 0; i < lines; ++i)
      TellsGuild(*realm, mate,
                 ChatMessage::JSONChatMessageForParams(std::to_string(i), "Somebody", mate, false, false));
    return game.Until([&] { return list->GetCells().size() == wanted; });
  };
  ASSERT_TRUE(tell(100 - list->GetCells().size())) << log.Text();
  ASSERT_TRUE(engine::Touch::DragFrom(list->GetCells().back()->Object(), {0, -200})) << log.Text();
  game.driver.RunFor(2);
  const float read = list->ScrollRect()->Scrolled().y;
  EXPECT_TRUE(tell(1)) << "the list is only shortened at its end";
  EXPECT_NEAR(list->ScrollRect()->Scrolled().y, read, 10);
}

TEST_F(ChatScreensJourney, TheChatAnnouncesGreatHeroesAndSharedBattles) {
  Random::Seed(1);
  const auto realm = RealmFor(engine::Files::Read("realm/players/experienced.json").value());
  Game game(realm->LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  CloseNews(game);
  game.driver.RunFor(1);
  // One experience point below the highest level.
  const auto top = static_cast<std::int32_t>(FromGameData<HeroTables>()->xpRequiredForLevelAtStars(60, 6));
  realm->WithPlayers([&](realm::Players& players) {
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    for (QxItem_HeroItem& hero : player.heroes)
      if (hero.stars == 6) hero.xp = top - 1, player.Changed(hero);
  });
  game.driver.RunFor(1);

  const auto fight = [&](const std::function<bool()>& send) {
    ASSERT_TRUE(game.TapOnMap("story_1")) << log.Text();
    game.driver.RunFor(1);
    ASSERT_TRUE(OpenBattle(game)) << log.Text();
    game.driver.RunFor(1);
    ASSERT_TRUE(send()) << log.Text();
    ASSERT_TRUE(game.Until([&] { return game.Front().Find("autoplayButton"); })) << log.Text();
    game.driver.RunFor(8);
  };
  fight([&] { return SendTeam(game); });
  ASSERT_TRUE(game.Tap("autoplayButton")) << log.Text();
  ASSERT_TRUE(game.Until([] { return Shows("RewardDialog"); })) << log.Text();
  game.driver.RunFor(2);
  for (const char* part : {"continuePromptText", "collectButton"}) {
    ASSERT_TRUE(game.Tap(part)) << part << log.Text();
    game.driver.RunFor(1);
  }
  ASSERT_TRUE(game.Until([] { return !ScreenDirector::Director().IsScreenActive("Combat"); })) << log.Text();
  game.driver.RunFor(3);
  game.Tap("closeStory");
  ASSERT_TRUE(OpensChat(game, "Global")) << log.Text();
  const std::string name = LocalPlayer().AccountName();
  ASSERT_TRUE(game.Until([&] { return Line(game, name + " has brought"); })) << log.Text();
  ASSERT_TRUE(TapOn(game, name + " has brought"));
  EXPECT_TRUE(Shows("CharacterSummaryDialog")) << log.Text();
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(1);

  // Share the last battle with the guild.
  ScreenDirector::Director().PushDialogWithKey("ReplayList");
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("shareButton")) << log.Text();
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(1);
  ASSERT_TRUE(OpensChat(game, "Guild")) << log.Text();
  ASSERT_TRUE(game.Until([&] { return Line(game, name + " shares a battle"); })) << log.Text();
  ASSERT_TRUE(TapOn(game, name + " shares a battle"));
  ASSERT_TRUE(Watches(game)) << log.Text();
  const auto isBack = [] { return ScreenDirector::Director().CurrentScreen()->ScreenKey() == "WorldMap"; };
  ASSERT_TRUE(game.Until(isBack)) << log.Text();
  game.driver.RunFor(1);

  fight([&] { return game.Tap("confirmButton"); });  // with the same team
  ASSERT_TRUE(OpensChat(game, "Guild")) << "the chat also opens during battles" << log.Text();
  ASSERT_TRUE(TapOn(game, name + " shares a battle"));
  EXPECT_EQ(game.Reads("DialogMessage"), "Finish your own battle first.");
}

TEST_F(ChatScreensJourney, GoodPlayersDuelsAreShownInTheArena) {
  const auto realm = RealmFor(engine::Files::Read("realm/players/experienced.json").value());
  Game game(realm->LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(1);
  ScreenDirector::Director().PushScreenWithKey("Arena");
  game.driver.RunFor(2);
  ASSERT_TRUE(game.Tap("fightButton")) << log.Text();
  ASSERT_TRUE(SendTeam(game)) << log.Text();
  ASSERT_TRUE(game.Until([&] { return game.Front().Find("autoplayButton"); })) << log.Text();
  game.driver.RunFor(8);
  ASSERT_TRUE(game.Tap("autoplayButton")) << log.Text();
  ASSERT_TRUE(game.Until([] { return Shows("RewardDialogNoXP"); })) << log.Text();
  game.driver.RunFor(2);
  ASSERT_TRUE(game.Tap("continuePromptText")) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Until([&] {
    return Shows("ArenaTVDialog") || (game.Tap("arenaTVButton") && Shows("ArenaTVDialog"));
  })) << log.Text();
  const std::string result = LocalPlayer().AccountName() + " shares a ";  // a victory or a defeat
  ASSERT_TRUE(game.Until([&] { return Line(game, result); })) << log.Text();
  ASSERT_TRUE(TapOn(game, result));
  ASSERT_TRUE(Watches(game)) << log.Text();
}

TEST_F(ChatScreensJourney, CoopInvitationsAppearInTheGuildChatAndLeadToTheLobbyChat) {
  const auto realm = RealmFor(engine::Files::Read("realm/players/experienced.json").value());
  Game game(realm->LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(1);
  const auto sees = [&](const char* screen) { return game.SeesScreen(screen); };

  // The player's own room is offered to the guild until the player leaves it.
  const auto isHeard = [&](std::string_view words) {
    return game.Until([&] {
      return realm->WithChat([&](ChatServer& chat) { return chat.Heard().find(words) != std::string::npos; });
    });
  };
  PerformAction("worldmap|coop");
  ASSERT_TRUE(sees("TempleCoop2vBoss_new") && game.Tap("enterButton")) << log.Text();
  EXPECT_TRUE(isHeard("MultiplayerInvite")) << log.Text();
  ASSERT_TRUE(sees("MissionLaunchCoop2VBoss") && game.Tap("inviteButton")) << log.Text();
  EXPECT_TRUE(game.Until([] { return FloatyTextManagerReward::Instance()->Shows(); })) << log.Text();
  ASSERT_TRUE(game.Tap("backButton")) << log.Text();
  EXPECT_TRUE(isHeard("players_is_now_0")) << log.Text();
  ScreenDirector::Director().PopScreen();
  game.driver.RunFor(1);

  ASSERT_TRUE(OpensChat(game, "Guild")) << log.Text();
  const auto& members = LocalPlayer().Get<AccountGuild>().guildData()->members;
  const std::string self = LocalPlayer().KesplayerGukey().ToString();
  const std::string mate =
      std::ranges::find_if(members, [&](const auto& its) { return its.playerID != self; })->playerID;
  const auto tells = [&](const JsonObject& event) {
    TellsGuild(*realm, mate, ChatMessage::JSONChatMessageForParams("", "Somebody", mate, false, false, &event));
  };
  // An invitation disappears when another player accepts it.
  tells({{"set", "MultiplayerInvite"}, {"cd", 4}});
  tells({{"set", "GuildMemberAccepted"}});
  ASSERT_TRUE(game.Until([&] { return Line(game, "floor 4"); })) << log.Text();
  tells({{"crs", 2}, {"set", "MultiplayerRoomStatus"}, {"lk", "multiplayer_room_status_change_players_is_now_2"}});
  EXPECT_TRUE(game.Until([&] { return !Line(game, "floor 4"); })) << log.Text();

  tells({{"set", "MultiplayerInvite"}, {"cd", 3}});
  ASSERT_TRUE(game.Until([&] { return Line(game, "floor 3"); })) << log.Text();
  ASSERT_TRUE(TapOn(game, "floor 3"));
  ASSERT_TRUE(sees("MissionLaunchCoop2VBoss") && game.Tap("talk")) << log.Text();
  ASSERT_TRUE(game.Until([&] { return Line(game, LocalPlayer().AccountName() + " is here"); })) << log.Text();
  game.Front().Find("inputField")->Get<engine::InputField>()->SetText("Down we go!");
  ASSERT_TRUE(game.Tap("sendButton"));
  ASSERT_TRUE(game.Until([&] { return Line(game, "Down we go!"); })) << log.Text();
  ASSERT_TRUE(game.Tap("backButton"));
  game.driver.RunFor(1);
  EXPECT_FALSE(LocalPlayer().Get<ChatManager>().GetChatRoomForChatChannel(ChatChannel::CoopDungeon));
}

}  // namespace
}  // namespace corvane
