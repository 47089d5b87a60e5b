#include "account/ClientAccountData.h"
#include "engine/files/TemporaryFolder.h"
#include "foundation/Clock.h"
#include "journeys/Game.h"
#include "protocol/dovrinadinfo.h"
#include "realm/Realm.h"
#include "realm/web/HttpServer.h"
#include "services/AdSDKManager.h"
#include "services/TelemetryManager.h"

namespace corvane {
namespace {

using realm::Realm;

class TelemetryJourney : public testing::Test {
 protected:
  /// The events that have arrived, in the order in which they happened.
  std::vector<JsonObject> Events() {
    std::vector<JsonObject> events;
    for (const std::string& body : realm.Posted("/telemetry/")) {
      const JsonObject event = JsonObject::Parse(body).GetObject("event");
      if (sessions.contains(event.Get<std::string>("session_id"))) events.push_back(event);
    }
    const auto place = [](const JsonObject& event) {
      return std::pair(event.Get<std::string>("ts").substr(0, 10), event.Get<int>("ordinal"));
    };
    std::ranges::sort(events, {}, place);
    return events;
  }

  Realm realm{{.content = Game::Content()}};
  const engine::TemporaryFolder device;
  /// Clients of other tests may still send events to a port that this realm has taken over.
  std::set<std::string> sessions;
};

TEST_F(TelemetryJourney, AFirstStartWithoutNetworkIsReportedLater) {
  {
    Game game("http://127.0.0.1:1/launch/", device.Path());
    ASSERT_TRUE(game.SeesDialog());
    sessions.insert(TelemetryManager::Instance().SessionID().ToString());
    game.driver.RunFor(20);
  }
  EXPECT_EQ(Events().size(), 0u);
  const DateTime tomorrow = Clock::UtcNow() + TimeSpan::FromDays(1);
  Clock::Skip(TimeSpan::FromDays(1));
  Game game(realm.LaunchRoot(), device.Path());
  ASSERT_TRUE(game.SeesMap());
  sessions.insert(TelemetryManager::Instance().SessionID().ToString());
  game.driver.RunFor(20);

  std::vector<std::string> first, second;
  std::set<std::string> ids;
  for (const JsonObject& event : Events()) {
    ids.insert(event.Get<std::string>("id"));
    const bool isFromToday = std::stoi(event.Get<std::string>("ts").substr(8, 2)) == tomorrow.Day();
    const std::string type = event.Get<std::string>("event_type");
    (isFromToday ? second : first)
        .push_back(event.GetOr("install_step", event.GetOr("login_status", type.c_str()).c_str()));
  }
  EXPECT_EQ(ids.size(), first.size() + second.size()) << "an event came twice";
  EXPECT_EQ(first, (std::vector<std::string>{"first_ever_app_open", "starting", "finding_server", "loginfailure",
                                             "login_failed_general_error", "loginperformance"}));
  ASSERT_GT(second.size(), 15u);
  EXPECT_EQ(second[0], "starting");
  EXPECT_EQ(std::ranges::count(second, "initial_install"), 1);
  EXPECT_EQ(std::ranges::count(second, "first_ever_app_open"), 0);
  EXPECT_EQ(second.end()[-2], "logged_in");
  EXPECT_EQ(second.back(), "loginperformance");
}

TEST_F(TelemetryJourney, ThePublisherHearsOfLoginsAndMilestones) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap());
  const auto signIns = [&] { return realm.Posted("/tracker/TrackUserSignedIn"); };
  ASSERT_TRUE(game.Until([&] { return !signIns().empty(); }));
  const JsonObject user = JsonObject::Parse(signIns()[0]).GetObject("u");
  EXPECT_EQ(user.Get<std::string>("u"), LocalPlayer().KesplayerGukey().ToString());
  EXPECT_EQ(user.Get<int>("a"), 140);
  EXPECT_EQ(user.Get<std::string>("ip"), "127.0.0.1");
  EXPECT_EQ(user.GetObject("ci").Get<int>("i"), 3);
  EXPECT_GT(user.Get<std::int64_t>("r"), 0) << "the first load was not over";

  QxDovrinAdInfo_ReportEvent milestone;
  for (const char* key : {"SCK", "something new"}) {
    milestone.eventKey = key;
    realm.Push(milestone);
  }
  QxAccount_AccountLevelUpMessage risen;
  risen.newLevel = 5;
  realm.Push(risen);
  const auto updates = [&] { return realm.Posted("/tracker/TrackUserUpdated"); };
  ASSERT_TRUE(game.Until([&] { return updates().size() == 3; }));
  std::vector<int> reasons;
  for (const std::string& update : updates()) reasons.push_back(JsonObject::Parse(update).GetOr("r", 0));
  std::ranges::sort(reasons);
  EXPECT_EQ(reasons, (std::vector{0, 11, 25}));
}

TEST_F(TelemetryJourney, ThePublicAddressIsAskedForUntilItIsKnown) {
  int asked = 0;
  realm::HttpServer service;
  service.Handle("/", [&](const realm::HttpRequest&) {
    return ++asked < 6 ? realm::HttpReply{503} : realm::HttpReply{200, "192.0.2.7\n"};
  });
  Game game("http://127.0.0.1:1/launch/");  // so that there is time before the login
  Services::Set(std::make_shared<AdSDKManager>(service.Root()));
  ASSERT_TRUE(game.SeesDialog());
  game.driver.RunFor(40);
  BuildConfig::Set("PLATFORM_CANVAS_URL", realm.LaunchRoot());
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  const auto signIns = [&] { return realm.Posted("/tracker/TrackUserSignedIn"); };
  ASSERT_TRUE(game.Until([&] { return !signIns().empty(); }));
  EXPECT_EQ(JsonObject::Parse(signIns()[0]).GetObject("u").Get<std::string>("ip"), "192.0.2.7");
  EXPECT_EQ(asked, 6);
}

}  // namespace
}  // namespace corvane
