/*
 * Builds GameLaunchData from server replies and checks defaults, overrides and errors. Each test
 * starts from the minimal valid reply of the fixture and adds, replaces or removes members. Client
 * variables sit in the nested "clientvars" object, where a name can carry a build number or a
 * language. BuildConfig and the services are global, so the fixture sets them up before a test and
 * resets them after it.
 */
#include "session/GameLaunchData.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "foundation/Json.h"
#include "foundation/LocalizationService.h"
#include "session/BuildConfig.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

class GameLaunchDataTest : public testing::Test {
 protected:
  GameLaunchDataTest() {
    engine::Files::SetDataFolder({});
    auto& texts = Services::Set(std::make_shared<LocalizationService>());
    // The first entry is the language in which the tests expect texts. Region values are kept only
    // for languages listed here.
    texts.SetLocales({{"en_us", "English", "en-US"}, {"de", "Deutsch", "de-DE"}});
  }
  ~GameLaunchDataTest() override {
    Services::DeleteAll();
    // Drops what a test has changed with BuildConfig::Set.
    BuildConfig::Load();
  }

  /// A reply with only the required members and those of the test.
  static JsonObject Reply(const char* more = "{}", const char* variables = "{}") {
    JsonObject reply = JsonObject::Parse(R"({
      "playerGukey": "p1", "playerAccessToken": "t1", "gameServerHost": "game", "gameServerPort": 7,
      "chatHost": "chat", "chatUsername": "u1", "chatPassword": "s1", "chatResource": "r1",
      "chatGlobal": "global", "chatGuild": "guild", "chatTown": "town"})");
    reply.Put("clientvars", JsonObject::Parse(variables));
    // Comes last, so that a test can replace a required member or even "clientvars".
    for (const auto& [name, value] : JsonObject::Parse(more)) reply.Put(name, value);
    return reply;
  }
};

TEST_F(GameLaunchDataTest, MissingMembersHaveDefaults) {
  const GameLaunchData data(Reply());
  EXPECT_TRUE(data.Success && data.TcpNoDelay && data.GuildWarReplaySharingEnabled);
  EXPECT_EQ(data.GameServerAddress, "game");
  EXPECT_EQ(data.GameServerPort, 7);
  EXPECT_EQ(data.CountryCode, "n/a");
  // A chat domain that the reply lacks falls back to the global one.
  EXPECT_EQ(data.GetChatDomainForKey("chatWars"), "global");
  EXPECT_EQ(data.ManifestVersionString, engine::Device::Current().buildNumber);
  EXPECT_EQ(data.SupportURL, BuildConfig::GetStrConfigValue("SUPPORT_URL"));
  EXPECT_EQ(data.RegistrationDate, DateTime::FromDate(1970, 1, 1));
  EXPECT_EQ(data.GIFResolution, 480);
}

TEST_F(GameLaunchDataTest, UsesTheValuesForThisBuildAndLanguage) {
  const std::string build = engine::Device::Current().buildNumber;
  // A suffix names a language and a prefix names a build. Version 8 belongs to build 99 and 9 to
  // the running build, so 9 must be chosen.
  const std::string variables = R"({"chatChannelCount:de": 4, "chatChannelCount:xx": 5,
    "loginFailureMessage:en_us": "a\\nb", "loginFailureMessage:de": "nein",
    "replaySharingEnabled": false, "guildWarReplaySharingEnabled": true, "enetEnabled": 1,
    "TcpNoDelay": 1, "ShowHeroIslandHeroes": "TRUE", "CorvaneRaidMemberMessageThreshold": "many",
    "99:assetBundleVersion": 8, ")" +
                                build + R"(:assetBundleVersion": 9})";
  const GameLaunchData data(Reply(R"({"chatWars": "wars", "playerDateCreated": 86400000})", variables.c_str()));
  EXPECT_EQ(data.AssetBundleVersion, 9);
  EXPECT_EQ(data.GetAvailableChatChannelsForRegionValue("de"), 4);
  EXPECT_EQ(data.GetAvailableChatChannelsForRegionValue("xx"), 0);
  // After JSON parsing the text still holds a backslash and an "n", which the constructor turns
  // into a real line break.
  EXPECT_EQ(data.LoginFailureMessage, "a\nb");
  // Off because "replaySharingEnabled" is false, although its own variable is true.
  EXPECT_FALSE(data.GuildWarReplaySharingEnabled);
  EXPECT_TRUE(data.EnetEnabled);
  EXPECT_FALSE(data.TcpNoDelay);
  EXPECT_TRUE(data.ShowHeroIslandHeroes);
  // "many" is not a number, so the default remains.
  EXPECT_EQ(data.CorvaneRaidMemberMessageThreshold, 5);
  EXPECT_EQ(data.GetChatDomainForKey("chatWars"), "wars");
  // 86400000 milliseconds are exactly one day after 1 January 1970.
  EXPECT_EQ(data.RegistrationDate, DateTime::FromDate(1970, 1, 2));

  const LogLines log;
  EXPECT_EQ(data.GetChatDomainForKey("chatMoon"), "");
  EXPECT_TRUE(log.Contain("No Chat Domain Found for Key: chatMoon"));
}

TEST_F(GameLaunchDataTest, ARefusedLaunchSaysWhy) {
  const LogLines log;
  // A refused launch needs none of the members for player, server and chat, but it still has
  // "clientvars".
  const GameLaunchData data(
      JsonObject::Parse(R"({"success": false, "errorCode": "banned", "time_left": 60, "clientvars": {}})"));
  EXPECT_EQ(data.ErrorCode, "banned");
  EXPECT_EQ(data.BanSecondsRemaining, 60);
  EXPECT_EQ(GameLaunchData(JsonObject::Parse(R"({"success": false, "clientvars": {}})")).ErrorCode, "n/a");
}

TEST_F(GameLaunchDataTest, TheServerFromTheSettingsWins) {
  BuildConfig::Set("FORCE_SERVER_IP=127.0.0.1");
  JsonObject reply = Reply();
  // With a forced address the reply may lack its host. The port then is 9001 and not the 7 of the
  // reply.
  reply.Remove("gameServerHost");
  const GameLaunchData data(reply);
  EXPECT_EQ(data.GameServerAddress, "127.0.0.1");
  EXPECT_EQ(data.GameServerPort, 9001);
}

TEST_F(GameLaunchDataTest, ErrorsNameTheMember) {
  // Gives the message of the error, or "none" if the reply was accepted, which then fails the
  // search for the name.
  const auto fault = [](const JsonObject& reply) -> std::string {
    try {
      GameLaunchData data(reply);
      return "none";
    } catch (const Error& error) {
      return error.what();
    }
  };
  for (const char* name : {"clientvars", "playerGukey", "gameServerPort", "chatPassword", "chatTown"}) {
    JsonObject reply = Reply();
    reply.Remove(name);
    EXPECT_NE(fault(reply).find(name), std::string::npos) << name;
  }
  // Not every bad number is forgiven: this one is an error, unlike the message threshold above.
  EXPECT_NE(fault(Reply("{}", R"({"arenaRaidLimit": "x"})")).find("arenaRaidLimit"), std::string::npos);
  EXPECT_NE(fault(Reply(R"({"clientvars": []})")).find("clientvars"), std::string::npos);
}

}  // namespace
}  // namespace corvane
