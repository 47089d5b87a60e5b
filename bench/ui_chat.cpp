#include <benchmark/benchmark.h>

#include "account/ClientAccountData.h"
#include "app/Screens.h"
#include "app/Tour.h"
#include "engine/Driver.h"
#include "engine/files/Files.h"
#include "features/chat/ChatManager.h"
#include "net/XmppClient.h"
#include "protocol/friends.h"
#include "realm/Realm.h"
#include "session/BuildConfig.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDirector.h"

// The chat and the friends of a player who is logged in to a realm beside it. Measured is all work of a step but the
// painting of the display.

namespace {

using namespace corvane;

struct Game {
  explicit Game(const realm::Realm& realm)
      : screens((BuildConfig::Set("PLATFORM_CANVAS_URL", realm.LaunchRoot()), "LoginScreen")) {
    AwaitLogin();
    driver.RunFor(4);
  }
  engine::Driver driver{{.offScreen = true}};
  const Screens screens;
};

const realm::Realm::Options options{.content = engine::Files::BuiltInFolder().parent_path() / "bundles"};

/// Somebody talks without end in a room that is full and on the screen. The first figure is what a step costs without.
void Talking(benchmark::State& state) {
  const realm::Realm realm(options);
  Game game(realm);
  ScreenDirector::Director().PushDialogWithKey("Chat");
  game.driver.RunFor(4);
  auto& room =
      dynamic_cast<ChatRoom&>(*LocalPlayer().Get<ChatManager>().GetChatRoomForChatChannel(ChatChannel::Global));
  XmppStanza stanza{.type = XmppStanza::Type::GroupChat, .from = "global@global.realm/Ida"};
  int said = 0;
  const auto say = [&] {
    stanza.body =
        ChatMessage::JSONChatMessageForParams("Who comes along for the " + std::to_string(++said) + "th time?", "Ida",
                                              QxGukey(1, 2).ToString(), false, false);
    room.OnStanza(stanza);
  };
  for (int i = 0; i < 60; ++i) say();
  game.driver.RunFor(1);
  for (auto _ : state) {
    if (state.range(0) > 0) say();
    game.driver.Step();
  }
}
BENCHMARK(Talking)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

/// The list of as many friends as one can have.
void Friends(benchmark::State& state) {
  realm::Realm realm(options);
  realm.On<QxFriends_ListFriendsRequest>([&](const QxFriends_ListFriendsRequest&, realm::Player& player) {
    QxFriends_ListFriendsResponse answer;
    answer.maxNumFriends = 50;
    for (std::uint64_t i = 0; i < 50; ++i) {
      QxAccount_PlayerSummary& its = answer.friends.emplace_back().accountSummary = player.Summary();
      its.playerID = QxGukey(1, i + 1).ToString();
    }
    return answer;
  });
  Game game(realm);
  ScreenDirector::Director().PushScreenWithKey("Friends");
  game.driver.RunFor(4);
  auto* list = ScreenDirector::Director().CurrentScreen()->Object().Find("friendsListScrollViewContentController");
  for (auto _ : state) {
    list->Get<ScrollViewContentController>()->RecreateAllCells(true, true);
    game.driver.Step();
  }
}
BENCHMARK(Friends)->Unit(benchmark::kMillisecond);

}  // namespace
