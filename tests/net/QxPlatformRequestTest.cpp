/*
 * Sends the launch request to an HTTP server inside the test process and checks both directions:
 * the form that goes out and the result the caller gets. Launch makes the round trip. Its handler
 * records the request and returns the prepared reply, while a coroutine stores the parsed result
 * in the same Asked. The tests then judge that Asked and the captured log lines.
 */
#include "net/QxPlatformRequest.h"

#include <gtest/gtest.h>

#include "engine/Driver.h"
#include "engine/device/Device.h"
#include "realm/web/HttpServer.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

struct Asked {
  std::string path;
  std::vector<std::pair<std::string, std::string>> form;
  bool answered = false;
  std::string playerGukey;
};

Asked Launch(const realm::HttpReply& reply, const std::string& accessToken) {
  engine::Driver driver({.offScreen = true});
  engine::Device::Current().locale = "de_DE";
  Asked asked;
  realm::HttpServer server;
  server.Handle("/", [&](const realm::HttpRequest& request) {
    asked.path = request.path;
    asked.form = request.Form();
    return reply;
  });
  GameLaunch launch;
  launch.rootUrl = server.Root() + "/";
  launch.fileName = "0123";
  launch.channel = "aos";
  launch.uniqueIdentity = "device";
  launch.accessToken = accessToken;
  // The lambda captures nothing, because a coroutine's captures stay in the lambda object while
  // its parameters are kept in the coroutine's own frame.
  const auto ask = [](GameLaunch launch, Asked& asked) -> engine::Routine {
    const auto result = co_await QxPlatformRequest::GameLaunchRequest(launch);
    asked.answered = result.has_value();
    if (result) asked.playerGukey = result->GetOr("playerGukey", "");
  };
  engine::Run(ask(launch, asked));
  // If no result has arrived when this returns, answered keeps its default of false.
  driver.RunFor(1);
  return asked;
}

TEST(QxPlatformRequest, SendsDeviceDataAndReadsObjectsWithinText) {
  const LogLines log;
  // The body is a JSON string whose content is JSON again, so it must be decoded twice. The first
  // pass turns \" into " and \/ into /, the second yields the object with playerGukey.
  const Asked asked = Launch({.body = R"("{\"playerGukey\":\"abc\",\"path\":\"a\/b\"}")"}, "");
  EXPECT_EQ(asked.path, "/aos/0123.json");
  ASSERT_EQ(asked.form.size(), 7u);
  EXPECT_EQ(asked.form[0],
            std::pair(std::string("userInfo"), std::string(R"({"identity":[{"channel":"tmp","id":"device"}]})")));
  EXPECT_EQ(asked.form[5], std::pair(std::string("systemLanguage"), std::string("German")));
  EXPECT_EQ(asked.playerGukey, "abc");
}

// The reply contains a token that lets anybody play as this player.
TEST(QxPlatformRequest, ReturnsNothingForABadReplyAndLogsNoSecrets) {
  const LogLines log;
  // The replies are a status 500 with a valid body, an object without its closing brace, and an
  // empty body. The token is in the request too, so the log check at the end covers both
  // directions.
  for (const realm::HttpReply& reply :
       {realm::HttpReply{.status = 500, .body = R"({"playerAccessToken":"secret"})"},
        realm::HttpReply{.body = R"({"playerAccessToken":"secret")"}, realm::HttpReply{.body = ""}}) {
    const Asked asked = Launch(reply, "secret");
    // With a token the form starts with accessToken instead of userInfo. If no form arrived, at(0)
    // throws.
    EXPECT_EQ(asked.form.at(0).first, "accessToken");
    EXPECT_FALSE(asked.answered);
  }
  EXPECT_TRUE(log.Contain("Bad response from platform"));
  EXPECT_TRUE(log.Contain("Exception processing HTTP request"));
  EXPECT_TRUE(log.Contain("Got an empty response from platform"));
  EXPECT_FALSE(log.Contain("secret")) << log.Text();
}

}  // namespace
}  // namespace corvane
