#include "realm/WebServices.h"

#include <fstream>

#include "engine/files/TemporaryFolder.h"
#include "realm/Ports.h"
#include "realm/Raw.h"
#include "realm/Realm.h"

namespace corvane::realm {
namespace {

std::string Ask(const Realm& realm, const std::string& method, const std::string& path, const std::string& body = {}) {
  const std::string answer =
      Talk(realm.Address(), WebPort,
           method + " " + path + " HTTP/1.1\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) +
               "\r\n\r\n" + body);
  return answer.substr(9, 3) + " " + answer.substr(answer.find("\r\n\r\n") + 4);
}

JsonObject Launch(const Realm& realm, const std::string& device, const std::string& token = {}) {
  const std::string answer =
      Ask(realm, "POST", "/launch/aos/start.json",
          "userInfo=%7B%22identity%22%3A%5B%7B%22channel%22%3A%22tmp%22%2C%22id%22%3A%22" + device +
              "%22%7D%5D%7D&clientVersion=77" + (token.empty() ? "" : "&accessToken=" + token));
  EXPECT_TRUE(answer.starts_with("200 {")) << answer;
  return JsonObject::Parse(answer.substr(4));
}

TEST(WebServices, LaunchRecognisesADevice) {
  std::string player;
  {
    Realm realm;
    const JsonObject first = Launch(realm, "a");
    player = first.Get<std::string>("playerGukey");
    const auto token = first.Get<std::string>("playerAccessToken");
    EXPECT_EQ(first.Get<std::string>("gameServerHost"), realm.Address());
    EXPECT_TRUE(first.FindObject("clientvars")->Has("77:manifestVersion"));
    EXPECT_EQ(Launch(realm, "a", token).Get<std::string>("playerAccessToken"), token);
    EXPECT_NE(Launch(realm, "a").Get<std::string>("playerAccessToken"), token);
    EXPECT_NE(Launch(realm, "b").Get<std::string>("playerGukey"), player);
  }
  Realm later;
  EXPECT_EQ(Launch(later, "a").Get<std::string>("playerGukey"), player);
  later.EditLaunch([](JsonObject& reply) { reply.Put("success", false); });
  EXPECT_FALSE(Launch(later, "a").Get<bool>("success"));
}

TEST(WebServices, ServesContentKeepsReplaysAndRecordsWhatIsPosted) {
  const engine::TemporaryFolder folder;
  std::ofstream(folder / "screens") << "bundle";
  std::ofstream(folder / "AssetBundleManifest") << "manifest";
  Realm realm({.content = folder.Path()});
  EXPECT_EQ(Ask(realm, "GET", "/content/Linux/current/screens"), "200 bundle");
  EXPECT_EQ(Ask(realm, "GET", "/content/Linux/current/Linux"), "200 manifest");
  EXPECT_EQ(Ask(realm, "GET", "/content/Linux/screens").substr(0, 3), "404");

  EXPECT_EQ(Ask(realm, "GET", "/replays/1.replay").substr(0, 3), "404");
  EXPECT_EQ(Ask(realm, "PUT", "/replays/1.replay", "battle").substr(0, 3), "201");
  EXPECT_EQ(Ask(realm, "GET", "/replays/1.replay"), "200 battle");

  EXPECT_EQ(Ask(realm, "POST", "/bulk/token/tag/client/", "{\"a\":1}\n{\"b\":2}").substr(0, 3), "200");
  Ask(realm, "POST", "/telemetry/", "event");
  EXPECT_EQ(realm.Posted("/bulk/"), std::vector<std::string>{"{\"a\":1}\n{\"b\":2}"});
}

}  // namespace
}  // namespace corvane::realm
