// Chat and friends of a player who is logged in to a realm. Measures all work of a step except drawing.
#include <benchmark/benchmark.h>

#include "ClientAndRealm.h"
#include "account/ClientAccountData.h"
#include "features/chat/ChatManager.h"
#include "net/XmppClient.h"
#include "protocol/friends.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace {

using namespace corvane;

constexpr int friends = 50;

struct Game : ClientAndRealm {
  Game() {
    realm.On<QxFriends_ListFriendsRequest>([](const QxFriends_ListFriendsRequest&, realm::Player& player) {
      QxFriends_ListFriendsResponse answer;
      answer.maxNumFriends = friends;
      for (int i = 0; i < friends; ++i) {
        QxAccount_PlayerSummary& its = answer.friends.emplace_back().accountSummary;
        its = player.Summary();
        its.playerID = player.NewKey().ToString();
        its.accountName += " " + std::to_string(i);
      }
      return answer;
    });
    AwaitLogin();
    Until([] { return Room() && Room()->CanSendMessages(); });
    driver.RunFor(2);
  }
  static ChatRoom* Room() {
    return static_cast<ChatRoom*>(LocalPlayer().Get<ChatManager>().GetChatRoomForChatChannel(ChatChannel::Global));
  }
};

/// One new line per step in an open chat with a full room. The argument 0 adds none, for comparison.
void MessageInFullRoom(benchmark::State& state) {
  Game game;
  const XmppStanza stanza{.type = XmppStanza::Type::GroupChat,
                          .from = Game::Room()->Address() + "/Ida",
                          .body = ChatMessage::JSONChatMessageForParams("Who else keeps losing to the tidewarden?",
                                                                        "Ida", QxGukey(1, 2).ToString(), false, false)};
  for (int i = 0; i < 50; ++i) Game::Room()->OnStanza(stanza);
  ScreenDirector::Director().PushDialogWithKey("Chat", [](ScreenDialogController&) {});
  game.driver.RunFor(2);
  for (auto _ : state) {
    for (int i = 0; i < state.range(0); ++i) Game::Room()->OnStanza(stanza);
    game.driver.Step();
  }
}
BENCHMARK(MessageInFullRoom)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

/// Opens the screen with its tabs, or only the list, as after a change of tabs.
void OpenFriends(benchmark::State& state) {
  Game game;
  ScreenDirector& director = ScreenDirector::Director();
  for (auto _ : state) {
    director.PushScreenWithKey("Friends");
    game.driver.Step();
    state.PauseTiming();
    game.driver.RunFor(1);
    director.PopScreen();
    game.driver.RunFor(1);
    state.ResumeTiming();
  }
}
BENCHMARK(OpenFriends)->Unit(benchmark::kMicrosecond);

void OpenFriendList(benchmark::State& state) {
  Game game;
  ScreenDirector::Director().PushScreenWithKey("Friends");
  game.driver.RunFor(2);
  engine::SceneObject& list = *ScreenDirector::Director().CurrentScreen()->Object().Find("friendsPanel");
  for (auto _ : state) {
    list.SetActive(false);
    list.SetActive(true);
    game.driver.Step();
  }
}
BENCHMARK(OpenFriendList)->Unit(benchmark::kMicrosecond);

}  // namespace
