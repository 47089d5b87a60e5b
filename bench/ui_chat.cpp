#include <benchmark/benchmark.h>

#include "account/ClientAccountData.h"
#include "app/Screens.h"
#include "app/Tour.h"
#include "engine/Driver.h"
#include "engine/files/Files.h"
#include "features/chat/ChatManager.h"
#include "net/XmppClient.h"
#include "realm/Realm.h"
#include "session/BuildConfig.h"
#include "ui/screens/ScreenDirector.h"

// The chat of a player who is logged in to a realm beside it. Measured is all work of a step but the painting of the
// display.

namespace {

using namespace corvane;

/// Somebody talks without end in a room that is full and on the screen. The first figure is what a step costs without.
void Talking(benchmark::State& state) {
  const realm::Realm realm{{.content = engine::Files::BuiltInFolder().parent_path() / "bundles"}};
  engine::Driver driver{{.offScreen = true}};
  const Screens screens{(BuildConfig::Set("PLATFORM_CANVAS_URL", realm.LaunchRoot()), "LoginScreen")};
  AwaitLogin();
  driver.RunFor(4);
  ScreenDirector::Director().PushDialogWithKey("Chat");
  driver.RunFor(4);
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
  driver.RunFor(1);
  for (auto _ : state) {
    if (state.range(0) > 0) say();
    driver.Step();
  }
}
BENCHMARK(Talking)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
