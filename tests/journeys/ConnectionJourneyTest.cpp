#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/Driver.h"
#include "net/CommsManager.h"
#include "net/QxPlatformRequest.h"
#include "net/ServerLatencyProbe.h"
#include "protocol/account.h"
#include "protocol/currency.h"
#include "protocol/login.h"
#include "protocol/performance.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

using realm::Fault;
using realm::Realm;

constexpr RequestOptions quiet{.shield = TapShieldType::None, .timeout = 10};

/// Tests launch, login and requests without any screens, over real sockets.
class ConnectionJourney : public testing::Test {
 protected:
  void RunUntil(const std::function<bool()>& done) {
    for (int i = 0; i < 2000 && !done(); ++i) {
      driver.RunFor(driver.StepSeconds);
      // Skipping time waits for answers, but not for messages that the server sends unasked.
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    if (!done()) throw Error("Timed out");
  }

  engine::Routine AskForLaunch() {
    GameLaunch ask;
    ask.rootUrl = realm.LaunchRoot();
    ask.fileName = "start";
    ask.channel = "aos";
    ask.uniqueIdentity = "device";
    launch = co_await QxPlatformRequest::GameLaunchRequest(ask);
    if (launch) co_await ServerLatencyProbe::Run(*launch);
    launched = true;
  }

  void Launch() {
    engine::Run(AskForLaunch());
    RunUntil([this] { return launched; });
    ASSERT_TRUE(launch);
    server.Host = launch->Get<std::string>("gameServerHost");
    server.Port = launch->Get<int>("gameServerPort");
  }

  /// Returns the server's answer to the connection.
  QxLogin_ConnectStatusResponse Connect() {
    std::optional<QxLogin_ConnectStatusResponse> status;
    comms.Connect(server, [&](bool success, auto, const std::string& reason, auto* response) {
      EXPECT_TRUE(success) << reason;
      status = response ? *response : QxLogin_ConnectStatusResponse();
    });
    RunUntil([&] { return status.has_value(); });
    return *status;
  }

  template <class Request>
  auto Ask(const Request& request, const RequestOptions& options = quiet) {
    Reply<typename Request::Response> reply;
    bool answered = false;
    comms.Request(request, options, [&](ResponseResult result, typename Request::Response* response) {
      reply.result = result;
      if (response) reply.response = std::make_shared<typename Request::Response>(*response);
      answered = true;
    });
    RunUntil([&] { return answered; });
    return reply;
  }

  void LogIn() {
    QxLogin_LoginPlayerRequest login;
    login.userName = launch->Get<std::string>("playerGukey");
    login.accessToken = launch->Get<std::string>("playerAccessToken");
    login.clientInfo.emplace_back();
    EXPECT_TRUE(Ask(login, {.belongsToLogin = true}).response->success);
    comms.BeginAllowingAllMessages();
  }

  LogLines log;
  Realm realm;
  engine::Driver driver{{.offScreen = true}};
  CommsManager comms;
  bool launched = false;
  std::optional<JsonObject> launch;
  ProtocolOptions server;
};

TEST_F(ConnectionJourney, ConnectsOverEnetAndReconnectsAfterALostConnection) {
  int lost = 0;
  comms.RegisterOnSocketDisconnectedUnexpectedlyCallback([&] { ++lost; });

  Launch();
  const QxLogin_ConnectStatusResponse status = Connect();
  ASSERT_GT(status.serverUdpPort, 0);
  comms.Disconnect();
  server = {.ProtocolType = ProtocolType::ENet, .Host = status.serverHost, .Port = status.serverUdpPort};
  Connect();
  LogIn();

  const auto account = Ask(QxAccount_AccountLoginDataRequest());
  EXPECT_FALSE(account->loginData.accountName.empty());
  EXPECT_TRUE(Ask(QxPerformance_PingRequest()));

  std::int64_t gems = 0;
  const auto listener =
      comms.AddServerMessageListener<QxAccount_CurrencyUpdateMessage>([&](const QxAccount_CurrencyUpdateMessage& now) {
        for (const QxCurrency_Pair& pair : now.accountCurrencyData.currencyPairs)
          if (pair.currencyKey == "hard_currency") gems = pair.currencyAmount;
      });
  realm.WithPlayers([](realm::Players& players) { players.OfDevice("device").Earn("hard_currency", 1'000'000); });
  RunUntil([&] { return gems > 1'000'000; });

  // Open requests are cancelled. Reconnecting takes the same steps again.
  ResponseResult underWay = ResponseResult::SUCCESS;
  realm.Disturb({.kind = Fault::Kind::Drop});
  comms.Request(QxPerformance_PingRequest(), quiet, [&](ResponseResult result, auto*) { underWay = result; });
  driver.RunFor(0.1);
  realm.HangUp();
  RunUntil([&] { return lost == 1; });
  EXPECT_EQ(underWay, ResponseResult::CANCELLED);
  EXPECT_FALSE(comms.IsConnected());
  Connect();
  LogIn();
  EXPECT_EQ(Ask(QxAccount_AccountLoginDataRequest())->loginData.accountName, account->loginData.accountName);
}

TEST_F(ConnectionJourney, StaysUsableAfterAFailedRequest) {
  Launch();
  Connect();
  LogIn();
  const struct {
    const char* fault;
    ResponseResult result;
    const char* reason;
  } cases[] = {
      {"refuse=tooFast", ResponseResult::SUCCESS, "tooFast"},
      {"delay=15", ResponseResult::FAILURE, "no answer"},  // longer than the time-out
      {"garble", ResponseResult::FAILURE, "no answer"},
      {"drop", ResponseResult::FAILURE, "no answer"},
  };
  for (const auto& c : cases) {
    realm.Disturb(Fault::Parse(c.fault));
    const auto reply = Ask(QxPerformance_PingRequest());
    EXPECT_EQ(reply.result, c.result) << c.fault;
    EXPECT_EQ(reply ? reply->failReasonStr : "no answer", c.reason) << c.fault;
    driver.RunFor(10);  // a late answer must be ignored
    EXPECT_TRUE(Ask(QxPerformance_PingRequest())->success) << c.fault;
  }
}

}  // namespace
}  // namespace corvane
