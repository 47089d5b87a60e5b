#include "realm/chat/ChatServer.h"

#include "engine/files/TemporaryFolder.h"
#include "foundation/Clock.h"
#include "net/XmppClient.h"
#include "realm/RealmTest.h"
#include "realm/chat/Talk.h"
#include "support/LogLines.h"

namespace corvane::realm {
namespace {

using Type = XmppStanza::Type;

/// A player's chat client, without a game around it.
struct Chatter {
  Chatter(Realm& realm, const char* device, std::string password = {})
      : id(realm.WithPlayers([&](Players& players) {
          corvane::realm::Player& player = players.OfDevice(device);
          if (player.chatPassword.empty()) player.chatPassword = "opensesame";
          if (password.empty()) password = player.chatPassword;
          return player.id.ToString();
        })),
        client({.host = realm.Address(), .user = id, .password = password, .resource = "client"}) {}

  /// Waits for a wanted stanza and keeps it in `last`. Drops the stanzas before it.
  bool Until(const std::function<bool(const XmppStanza&)>& wanted) {
    for (int i = 0; i < 5000; ++i) {
      for (; !heard.empty(); heard.pop_front()) {
        if (!wanted(heard.front())) continue;
        last = std::move(heard.front());
        heard.pop_front();
        return true;
      }
      if (client.GetState() == XmppClient::State::Ended) return false;
      client.Poll([&](const XmppStanza& stanza) { heard.push_back(stanza); });
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
  }
  bool LogsIn() {
    for (int i = 0; i < 5000 && client.GetState() == XmppClient::State::Opening; ++i) {
      client.Poll([](const XmppStanza&) {});
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return client.GetState() == XmppClient::State::Active;
  }
  bool Enters(const std::string& room, const std::string& nickname) {
    client.EnterRoom(room, nickname, 50, Clock::UtcNow() - TimeSpan::FromDays(3));
    return Until([](const XmppStanza& its) { return std::ranges::count(its.roomStatuses, 110) > 0; });
  }
  bool Hears(const std::string& body) {
    return Until([&](const XmppStanza& its) { return its.body == body; });
  }

  const std::string id;
  XmppClient client;
  std::deque<XmppStanza> heard;
  XmppStanza last;
};

struct ChatServerTest : testing::Test {
  const LogLines log;
  Realm realm;
};

TEST_F(ChatServerTest, PlayersMeetInARoomThatRemembersWhatWasSaid) {
  const std::string room = "global@global.realm";
  Chatter ann(realm, "ann"), ben(realm, "ben");
  ASSERT_TRUE(ann.LogsIn() && ben.LogsIn()) << log.Text();
  ASSERT_TRUE(ann.Enters(room, "Ann"));
  ann.client.SendMessage(room, "1 < 2 & \"so on\"", Type::GroupChat);
  ASSERT_TRUE(ann.Hears("1 < 2 & \"so on\""));
  EXPECT_EQ(ann.last.from, room + "/Ann");
  EXPECT_EQ(ann.last.realAddress, ann.id + "@" + realm.Address() + "/client");
  EXPECT_FALSE(ann.last.sent);

  ASSERT_TRUE(ben.Enters(room, "Ben"));
  ASSERT_TRUE(ben.Hears("1 < 2 & \"so on\""));
  ASSERT_TRUE(ben.last.sent);
  EXPECT_LT((Clock::UtcNow() - *ben.last.sent).TotalSeconds(), 5);
  EXPECT_EQ(ben.last.realAddress, ann.id + "@" + realm.Address() + "/client");
  ben.client.SendMessage(room, "hello", Type::GroupChat);
  EXPECT_TRUE(ann.Hears("hello") && ben.Hears("hello"));

  // Players cannot use another's name or enter the rooms of other guilds.
  Chatter cleo(realm, "cleo");
  ASSERT_TRUE(cleo.LogsIn());
  const auto isRefused = [&](const std::string& where, const char* reason) {
    cleo.client.EnterRoom(where, "Ann", 50, {});
    return cleo.Until([](const XmppStanza& its) { return its.type == Type::Error; }) &&
           cleo.last.errorCondition == reason;
  };
  EXPECT_TRUE(isRefused(room, "conflict"));
  const std::string guild =
      realm.WithPlayers([](Players& players) { return players.guilds.begin()->guildID.ToString(); });
  EXPECT_TRUE(isRefused(guild + "@guild.realm", "registration-required"));
  cleo.client.SendMessage(room, "from outside", Type::GroupChat);
  EXPECT_TRUE(cleo.Until([](const XmppStanza& its) { return its.errorCondition == "not-acceptable"; }));

  cleo.client.SendMessage(ben.id + "@" + realm.Address(), "psst", Type::Normal);
  ASSERT_TRUE(ben.Hears("psst"));
  EXPECT_EQ(XmppStanza::UserOf(ben.last.from), cleo.id);
}

TEST_F(ChatServerTest, InhabitantsWhoAnswerCountAsRecentlyOnline) {
  const auto friendSeen = [this] {
    return realm.WithPlayers([](Players& players) { return players.Inhabitants().front()->Summary(); });
  };
  const QxAccount_PlayerSummary before = friendSeen();
  Chatter ann(realm, "ann");
  ASSERT_TRUE(ann.LogsIn()) << log.Text();
  ann.client.SendMessage(before.playerID + "@" + realm.Address(), "hello", Type::Normal);
  const auto isHeard = [](const ChatServer& chat) { return chat.Heard().find("hello") != std::string::npos; };
  for (int i = 0; i < 5000 && !realm.WithChat(isHeard); ++i) ann.client.Poll([](const XmppStanza&) {});
  Clock::Skip(TimeSpan::FromSeconds(5));
  ASSERT_TRUE(ann.Until([](const XmppStanza& its) { return !its.body.empty(); })) << log.Text();
  EXPECT_GT(friendSeen().lastSessionStartDate, before.lastSessionStartDate);
}

TEST_F(ChatServerTest, NobodyLogsInWithoutThePassword) {
  Chatter liar(realm, "ann", "guess");
  EXPECT_FALSE(liar.LogsIn());
  EXPECT_NE(log.Text().find("not-authorized"), std::string::npos) << log.Text();
  EXPECT_EQ(realm.WithChat([](const ChatServer& chat) { return chat.Heard().find("guess"); }), std::string::npos);

  realm.WithChat([](ChatServer& chat) { chat.mechanisms = "PLAIN SCRAM-SHA-1"; });
  Chatter ann(realm, "ann");
  EXPECT_FALSE(ann.LogsIn());
  EXPECT_NE(log.Text().find("only: PLAIN SCRAM-SHA-1"), std::string::npos) << log.Text();
}

TEST_F(ChatServerTest, ProducesTheRequestedFaults) {
  for (const char* fault : {"refuse=temporary-auth-failure", "garble", "hangup"}) {
    realm.WithChat([&](ChatServer& chat) { chat.Disturb(Fault::Parse(fault)); });
    EXPECT_FALSE(Chatter(realm, "ann").LogsIn()) << fault;
  }
}

TEST_F(ChatServerTest, LogsOutThePlayersOtherDevice) {
  Chatter first(realm, "ann");
  ASSERT_TRUE(first.LogsIn());
  Chatter second(realm, "ann");
  EXPECT_TRUE(second.LogsIn());
  EXPECT_FALSE(first.Until([](const XmppStanza&) { return false; }));
  EXPECT_EQ(first.client.GetState(), XmppClient::State::Ended);
}

TEST_F(ChatServerTest, ClientsGiveUpOnASilentServer) {
  const Socket silent = ListenTcp("127.0.0.1", 0);
  XmppClient client(
      {.host = "127.0.0.1", .user = "ann", .password = "x", .resource = "client", .port = PortOf(silent)});
  client.Poll([](const XmppStanza&) {});
  EXPECT_EQ(client.GetState(), XmppClient::State::Opening);
  Clock::Skip(TimeSpan::FromSeconds(16));
  client.Poll([](const XmppStanza&) {});
  EXPECT_EQ(client.GetState(), XmppClient::State::Ended);
}

TEST(ChatServer, InhabitantsGoOnTalkingAfterARestart) {
  const LogLines log;
  const engine::TemporaryFolder folder;
  std::set<std::string> said;
  for (int start = 0; start < 3; ++start) {
    Realm realm({.world = folder / "realm.json"});
    Chatter ann(realm, "ann");
    ASSERT_TRUE(ann.LogsIn() && ann.Enters("global@global.realm", "Ann")) << log.Text();
    realm.WithChat([](ChatServer&) {});  // waits until the server has handled everything
    Clock::Skip(TimeSpan::FromSeconds(91));
    ASSERT_TRUE(ann.Until([](const XmppStanza& its) { return !its.body.empty() && !its.sent; })) << log.Text();
    said.insert(JsonObject::Parse(ann.last.body).Get<std::string>("m"));
  }
  EXPECT_EQ(said.size(), 3u);
}

TEST_F(ChatServerTest, InhabitantsDoNotRepeatVisibleMessages) {
  realm.WithPlayers([](Players& players) {
    std::set<std::string> said;
    std::size_t talk = 7;
    for (int i = 0; i < 50; ++i) said.insert(NextLine(*players.Inhabitants().front(), "global@realm", false, talk));
    EXPECT_EQ(said.size(), 50u);
  });
}

}  // namespace
}  // namespace corvane::realm
