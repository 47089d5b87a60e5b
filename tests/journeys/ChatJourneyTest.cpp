#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "features/chat/ChatManager.h"
#include "features/chat/events.h"
#include "foundation/Clock.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "realm/game/Now.h"
#include "session/GameLaunchData.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

using realm::ChatServer;

/// Another player in the realm's chat.
class OtherPlayer {
 public:
  explicit OtherPlayer(realm::Realm& realm) {
    realm.WithPlayers([&](realm::Players& players) {
      realm::Player& player = players.OfDevice("other");
      player.chatPassword = "opensesame";
      id = player.id;
    });
    client.emplace(XmppClient::Login{
        .host = realm.Address(), .user = id.ToString(), .password = "opensesame", .resource = "client"});
  }
  void Enter(const std::string& room) { client->EnterRoom(room, "Piet", 50, {}); }
  void Say(const std::string& room, const std::string& text) {
    client->SendMessage(room, ChatMessage::JSONChatMessageForParams(text, "Piet", id.ToString(), false, false),
                        XmppStanza::Type::GroupChat);
  }
  bool IsActive() {
    client->Poll([this](const XmppStanza& stanza) { heard += stanza.body; });
    return client->GetState() == XmppClient::State::Active;
  }
  bool Heard(std::string_view text) { return IsActive() && heard.find(text) != std::string::npos; }

  QxGukey id;
  std::optional<XmppClient> client;
  std::string heard;
};

struct ChatJourney : testing::Test {
  /// Leaves only one English room, since players enter a random one.
  std::string LaunchIntoTheOnlyRoom() {
    realm.EditLaunch([](JsonObject& reply) {
      reply.GetObject("clientvars").Put("chatChannelCount:en_us", 0);
      reply.GetObject("clientvars").Put("chatChannelCount:de", 2);
    });
    return realm.LaunchRoot();
  }
  static ChatManager& Chat() { return LocalPlayer().Get<ChatManager>(); }
  static IChatRoom* World() { return Chat().GetChatRoomForChatChannel(ChatChannel::Global); }
  static std::ptrdiff_t Times(std::string_view text) {
    return std::ranges::count_if(World()->GetMessages(), [&](const auto& its) { return its->MessageText() == text; });
  }
  static bool CanTalk() { return World() && World()->CanSendMessages(); }

  const LogLines log;
  realm::Realm realm{
      {.content = Game::Content(), .newPlayer = R"({"accountXp": 20000, "heroes": [{"key": "knight_fire"}],
    "guild": {"name": "Lamplighters", "grade": "member"}, "storyRegions": [{"key": "story_1", "highestNode": 8}]})"}};
  Game game{LaunchIntoTheOnlyRoom()};
};

TEST_F(ChatJourney, PlayersTalkAndAReconnectRepeatsNothing) {
  const std::string room = "global@global.realm";
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ASSERT_TRUE(game.Until([] { return CanTalk(); })) << log.Text();
  const std::string id = LocalPlayer().KesplayerGukey().ToString();
  OtherPlayer piet(realm);
  ASSERT_TRUE(game.Until([&] { return piet.IsActive(); })) << log.Text();
  EXPECT_TRUE(game.Until([&] { return Chat().IsPlayerOnline(piet.id); })) << "a guild mate has come online";
  piet.Enter(room);
  World()->SendMessage("Is anybody here?", LocalPlayer().AccountName(), id, false, false);
  ASSERT_TRUE(game.Until([&] { return piet.Heard("Is anybody here?"); })) << log.Text();
  piet.Say(room, "I am.");
  ASSERT_TRUE(game.Until([] { return Times("I am.") == 1; })) << log.Text();
  EXPECT_EQ(Times("Is anybody here?"), 1);

  // Only the latest private messages are kept.
  for (int i = 1; i <= 51; ++i)
    piet.client->SendMessage(id + "@" + realm.Address(), "Psst " + std::to_string(i), XmppStanza::Type::Normal);
  const auto& between = Chat().LastOneToOneChats();
  ASSERT_TRUE(game.Until([&] { return !between.empty() && between.back().MessageText() == "Psst 51"; })) << log.Text();
  EXPECT_EQ(between.size(), 50u);
  EXPECT_EQ(between.back().SenderGukey(), piet.id);
  Chat().SendMessageToUser(LocalPlayer().AccountName(), piet.id, "Not now.");
  EXPECT_TRUE(game.Until([&] { return piet.Heard("Not now."); })) << log.Text();

  int connections = 0;
  const auto counted = EventManager::Listen<ChatConnected>([&](const auto&) { ++connections; });
  // After a lost connection the chat is back within ten seconds.
  realm.WithChat([](ChatServer& chat) { chat.HangUp(); });
  const double lost = Clock::Seconds();
  ASSERT_TRUE(game.Until([&] { return connections == 1 && CanTalk() && Times("I am.") > 0; })) << log.Text();
  EXPECT_LT(Clock::Seconds() - lost, 10);
  game.driver.RunFor(1);
  EXPECT_EQ(Times("I am."), 1);
  EXPECT_EQ(Times("Is anybody here?"), 1);

  // Ignored players stay silent, even after the next login.
  Chat().BlockUserWithGukey(piet.id);
  EXPECT_EQ(Times("I am."), 0);
  game.driver.RunFor(1);
  realm.HangUp();
  ASSERT_TRUE(game.Until([] { return !Session::Current().LoggedIn(); }));
  ASSERT_TRUE(game.Until([] { return Session::Current().LoggedIn(); })) << log.Text();
  EXPECT_TRUE(Chat().IsPlayerIgnored(piet.id));
  OtherPlayer again(realm);
  ASSERT_TRUE(game.Until([&] { return again.IsActive(); }));
  again.Enter(room);
  again.Say(room, "Hello?");
  ASSERT_TRUE(game.Until([&] { return again.Heard("Hello?"); }));
  game.driver.RunFor(1);
  EXPECT_EQ(Times("Hello?"), 0);

  for (const bool ignores : {false, true}) {
    ignores ? Chat().BlockUserWithGukey(piet.id) : Chat().UnblockUserWithGukey(piet.id);
    realm.HangUp();  // before the server knows
    ASSERT_TRUE(game.Until([] { return !Session::Current().LoggedIn(); }));
    ASSERT_TRUE(game.Until([] { return Session::Current().LoggedIn(); })) << log.Text();
    game.driver.RunFor(1);
    EXPECT_EQ(Chat().IsPlayerIgnored(piet.id), ignores);
  }

  GlobalDataCache::ClearCache();
  realm.Disturb(realm::Fault::Parse("drop:QxAccount_GetPlayerSummaryRequest:2"));
  ScreenDirector::Director().PushDialogWithKey("BlockList");
  ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
  EXPECT_TRUE(game.Tap("CancelButton")) << "the ignored player could not be loaded";
  EXPECT_TRUE(game.SeesDialog("BlockList"));
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("WorldMap"));
}

TEST_F(ChatJourney, NewcomersSeeEarlierMessagesAndShareTheirNews) {
  realm.WithPlayers([](realm::Players&) { realm::SetTimeOffset(-4 * 86'400); });  // this device's clock is days ahead
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const auto guild = [] { return Chat().GetChatRoomForChatChannel(ChatChannel::Guild); };
  ASSERT_TRUE(game.Until([&] { return CanTalk() && guild() && guild()->CanSendMessages(); })) << log.Text();
  ASSERT_TRUE(game.Until([&] { return World()->GetMessages().size() > 15 && guild()->GetMessages().size() > 5; }));
  for (const IChatRoom* room : {World(), guild()})
    for (const auto& message : room->GetMessages()) EXPECT_FALSE(message->FormattedChatMessage().empty());
  EXPECT_FALSE(log.Contain("Unable to process")) << log.Text();

  // News is sent at intervals of half a second. The inhabitants answer what a player says.
  const double start = Clock::Seconds();
  const std::string id = LocalPlayer().KesplayerGukey().ToString();
  const auto& hero = *LocalPlayer().getAllHeroes().front();
  for (int stars = 3; stars < 6; ++stars)
    Chat().SendSpecialEventToAllChats(
        ChatSpecialEvent::FactorySpecialEventForEvolution(hero, stars, LocalPlayer().AccountName(), id));
  const auto evolved = [](IChatRoom& room, int stars) {
    return std::ranges::any_of(room.GetMessages(), [&](const auto& its) {
      return its->SenderNickname() == LocalPlayer().AccountName() && its->SpecialEventData().GetOr("s", 0) == stars;
    });
  };
  ASSERT_TRUE(game.Until([&] { return evolved(*World(), 5) && evolved(*guild(), 5); })) << log.Text();
  EXPECT_GE(Clock::Seconds() - start, 1);
  const std::size_t lines = guild()->GetMessages().size();
  guild()->SendMessage("Hello!", LocalPlayer().AccountName(), id, false, false);
  EXPECT_TRUE(game.Until([&] { return guild()->GetMessages().size() == lines + 2; })) << log.Text();
}

TEST_F(ChatJourney, APlayerChoosesAnotherRoom) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ASSERT_TRUE(game.Until([] { return CanTalk(); })) << log.Text();
  const auto isIn = [this](const char* room) {
    return realm.WithChat([room](ChatServer& chat) { return chat.Rooms().HasListeners(room); });
  };
  EXPECT_TRUE(isIn("global@global.realm"));
  const auto choose = [this](std::initializer_list<const char*> buttons) {
    ScreenDirector::Director().PushDialogWithKey("ChatSettingsDialog", [](ScreenDialogController&) {});
    ASSERT_TRUE(game.SeesDialog());
    game.driver.RunFor(1);
    for (const char* button : buttons) ASSERT_TRUE(game.Tap(button)) << button;
    game.driver.RunFor(1);
  };
  // The channel before the first is the last.
  choose({"nextLanguage", "previousChannel", "confirmButton"});
  EXPECT_TRUE(game.Until([&] { return isIn("global-de-2@global.realm") && CanTalk(); })) << log.Text();
  EXPECT_FALSE(isIn("global@global.realm"));
  choose({"nextLanguage", "close"});  // closed without confirming
  choose({"nextChannel", "confirmButton"});
  EXPECT_TRUE(game.Until([&] { return isIn("global-de@global.realm"); })) << log.Text();
  choose({"previousLanguage", "close"});
  EXPECT_TRUE(isIn("global-de@global.realm"));
  choose({"blockListButton"});
  EXPECT_TRUE(ScreenDirector::Director().IsDialogActive("BlockList"));
}

TEST_F(ChatJourney, ThePasswordIsNeverSentInPlainTextAndTheChatRetries) {
  realm.WithChat([](ChatServer& chat) { chat.mechanisms = "PLAIN"; });
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(20);
  EXPECT_FALSE(Chat().IsConnected());
  EXPECT_EQ(game.Reads("messageText"), "Connecting...");
  const auto heard = realm.WithChat([](ChatServer& chat) { return chat.Heard(); });
  EXPECT_GT(heard.size(), 0u);
  EXPECT_EQ(heard.find(Session::Current().LaunchData().ChatPassword), std::string::npos);
  EXPECT_EQ(heard.find("<auth"), std::string::npos);

  realm.WithChat([](ChatServer& chat) { chat.mechanisms = "PLAIN DIGEST-MD5"; });
  ASSERT_TRUE(game.Until([] { return CanTalk(); })) << log.Text();
  game.driver.RunFor(2);
  EXPECT_NE(game.Reads("messageText"), "Connecting...");
}

}  // namespace
}  // namespace corvane
