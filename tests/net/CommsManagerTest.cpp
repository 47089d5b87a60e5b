/*
 * Checks what becomes of connections, requests and server messages when the other side accepts,
 * refuses, answers wrongly or vanishes. The fixture notes outcomes as words in `told`, so that
 * tests can compare their order as well as their number. A connection starts with BeginToConnect,
 * is answered by AnswerIntroduction, and lets ordinary messages through only after
 * BeginAllowingAllMessages; LogIn does all three. The peer acts only when called, so a test steps
 * the driver to send something before it receives it there.
 */
#include "net/CommsManager.h"

#include <gtest/gtest.h>

#include "Peer.h"
#include "engine/device/Device.h"
#include "foundation/Clock.h"
#include "net/ClientTime.h"
#include "net/PingMonitor.h"
#include "protocol/account.h"
#include "protocol/guildwar.h"
#include "protocol/login.h"
#include "protocol/performance.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

/// Steps the client and plays the server.
class CommsManagerTest : public testing::Test {
 protected:
  // Keeps the two ways to end apart: "closed" if the client wanted it, "lost" if not.
  CommsManagerTest() {
    comms.RegisterOnSocketDisconnectedByClientCallback([this] { told.push_back("closed"); });
    comms.RegisterOnSocketDisconnectedUnexpectedlyCallback([this] { told.push_back("lost"); });
  }
  // The services go while `told` and the other members still exist, because callbacks registered
  // with them write there. The reachability is global and one test sets it to None, so it is
  // restored for the next.
  ~CommsManagerTest() override {
    Services::DeleteAll();
    engine::Device::SetConnection(engine::Reachability::LocalNetwork);
  }

  // Steps once after each failed check. A timeout fails the test but returns only from this
  // function, so the caller goes on.
  void StepUntil(const std::function<bool()>& condition) {
    ASSERT_TRUE(WaitUntil(condition, [this] { driver.Step(); }));
  }

  // Starts an attempt without waiting for it. A refusal is noted as the number of its status and
  // the reason, such as "0 x".
  void BeginToConnect() {
    comms.Connect({.Host = "127.0.0.1", .Port = peer.Port()},
                  [this](bool success, QxLogin_LoginStatus status, const std::string& reason, auto*) {
                    told.push_back(success ? "connected" : std::to_string(int(status)) + " " + reason);
                  });
  }
  void Connect(QxLogin_LoginStatus answer = QxLogin_LoginStatus::STATUS_LOGIN_CONNECT_SUCCEEDED) {
    BeginToConnect();
    AnswerIntroduction(answer);
  }
  // Plays the server's part of the handshake. Both waits compare with the counts at the start
  // instead of fixed numbers, because other requests may be in progress and `told` need not be
  // empty.
  void AnswerIntroduction(QxLogin_LoginStatus answer = QxLogin_LoginStatus::STATUS_LOGIN_CONNECT_SUCCEEDED) {
    const std::size_t waiting = comms.TotalInProgressRequests();
    const std::size_t before = told.size();
    peer.Accept();
    StepUntil([&] { return comms.TotalInProgressRequests() > waiting; });
    QxLogin_ConnectStatusResponse response;
    // The client finds the request that a response belongs to by this id, so it must be copied
    // from the message.
    response.requestId = peer.Receive<QxLogin_ConnectMessage>().requestId;
    response.statusCode = answer;
    response.statusString = "x";
    peer.Send(response);
    StepUntil([&] { return told.size() > before; });
  }
  // Clears `told` at the end, so that a test sees only what happens after the login.
  void LogIn() {
    Connect();
    comms.BeginAllowingAllMessages();
    told.clear();
  }

  /// Sends a request and notes how it ends.
  void Ping(double timeout = 10) {
    comms.Request(QxPerformance_PingRequest(), {.timeout = timeout},
                  [this](ResponseResult result, QxPerformance_PingResponse* response) {
                    // Indexed by the value of ResponseResult, so the names must keep the order of
                    // its enumerators.
                    constexpr const char* names[] = {"success", "failure", "cancelled"};
                    told.push_back(names[int(result)]);
                    // A response is passed exactly when the request succeeds, so callbacks must
                    // expect null otherwise.
                    EXPECT_EQ(result == ResponseResult::SUCCESS, response != nullptr);
                  });
  }
  // Sends a response that is empty but for its id. With another class it can answer a ping
  // wrongly, or carry a message that no request waits for.
  template <class Response = QxPerformance_PingResponse>
  void Answer(std::uint16_t requestId) {
    Response response;
    response.requestId = requestId;
    peer.Send(response);
  }

  using Told = std::vector<std::string>;

  LogLines log;
  engine::Driver driver{{.offScreen = true}};
  Peer peer;
  CommsManager& comms = CommsManager::Instance();
  Told told;
};

TEST_F(CommsManagerTest, AConnectionIsAcceptedRefusedOrFails) {
  Connect(QxLogin_LoginStatus::STATUS_LOGIN_FAILED_INCOMPATIBLE_VERSION);
  // The status has the value 0, and the "x" comes from AnswerIntroduction.
  EXPECT_EQ(told, Told{"0 x"});
  EXPECT_TRUE(comms.CanConnect());

  told.clear();
  Connect();
  EXPECT_EQ(told, Told{"connected"});
  EXPECT_FALSE(comms.CanConnect());
  // After the handshake alone, a second attempt is already barred, but the manager does not count
  // as connected yet.
  EXPECT_FALSE(comms.IsConnected());

  comms.Disconnect();
  // The peer's Port() keeps its number, so the next attempt goes to a port where nobody listens
  // any more.
  peer.StopListening();
  told.clear();
  comms.Connect({.Host = "127.0.0.1", .Port = peer.Port()},
                [this](bool, QxLogin_LoginStatus, const std::string& reason, auto*) { told.push_back(reason); });
  StepUntil([this] { return !told.empty(); });
  EXPECT_EQ(told, Told{"Unable to connect to server."});
  EXPECT_TRUE(comms.CanConnect());
}

TEST_F(CommsManagerTest, EverythingWaitsForTheNextLoginAndIsThenSentOnce) {
  LogIn();
  peer.HangUp();
  StepUntil([this] { return comms.CanConnect(); });
  told.clear();
  // Waits for 6 seconds without a connection and still succeeds later, so the timeout of 5 seconds
  // does not run before the request is sent.
  Ping(5);
  comms.SendServerMessage(QxPerformance_ReportAveragePingTime());
  for (int i = 0; i < 180; ++i) driver.Step();  // 6 seconds
  Connect();
  // With true, the end is reported as "lost" and waiting requests survive; the plain Disconnect in
  // the next test cancels them.
  comms.Disconnect(true);  // an attempt that fails after the handshake
  Connect();
  comms.Request(QxLogin_LoginPlayerRequest(), {.belongsToLogin = true},
                [](ResponseResult, QxLogin_LoginPlayerResponse*) {});
  driver.Step();
  // The login request is the first message after the handshake, which shows that the ping and the
  // report are still held back.
  peer.Receive<QxLogin_LoginPlayerRequest>();
  EXPECT_EQ(told, (Told{"connected", "lost", "connected"}));

  told.clear();
  comms.BeginAllowingAllMessages();
  driver.Step();
  // The report comes out before the ping, although it was handed over after it.
  peer.Receive<QxPerformance_ReportAveragePingTime>();
  Answer(peer.Receive<QxPerformance_PingRequest>().requestId);
  StepUntil([this] { return !told.empty(); });
  EXPECT_EQ(told, Told{"success"});
  EXPECT_EQ(comms.TotalInProgressRequests(), 1U) << "only the login still waits";
}

TEST_F(CommsManagerTest, NothingWaitsForALoginThatMayBeAnotherPlayers) {
  comms.SendServerMessage(QxPerformance_ReportAveragePingTime());
  Ping();
  comms.CancelWaitingRequests();
  EXPECT_EQ(told, Told{"cancelled"});
  Ping();
  // Cancels waiting requests even though there was no connection to close.
  comms.Disconnect();
  EXPECT_EQ(told, (Told{"cancelled", "cancelled", "closed"}));
  LogIn();
  Ping();
  driver.Step();
  // Receive takes the very next message, so this would fail if the report from the beginning had
  // been kept.
  peer.Receive<QxPerformance_PingRequest>();
}

TEST_F(CommsManagerTest, ARequestEndsOnceTogetherWithItsShield) {
  int shields = 0;
  // The pointer owns nothing: `this` only makes it non-null, and its deleter counts the shield
  // down when the last copy is gone.
  comms.SetShield([&](TapShieldType type, const QxServerRequest&) {
    EXPECT_EQ(type, TapShieldType::Show);
    ++shields;
    return std::shared_ptr<void>(this, [&](void*) { --shields; });
  });
  LogIn();
  Ping(1000);
  Ping(1000);
  // Only this one can time out during the test; the other two have 1000 seconds.
  Ping(1);
  EXPECT_EQ(shields, 3);
  driver.Step();

  const auto first = peer.Receive<QxPerformance_PingRequest>().requestId;
  const auto second = peer.Receive<QxPerformance_PingRequest>().requestId;
  const auto third = peer.Receive<QxPerformance_PingRequest>().requestId;
  Answer(second);
  // A response of the wrong class ends the request as a failure instead of leaving it open.
  Answer<QxLogin_ClientReadyResponse>(first);  // not a response to a ping
  StepUntil([this] { return told.size() == 3; });
  // The timeout may come before or after the other two results, so their order is not compared.
  std::ranges::sort(told);
  EXPECT_EQ(told, (Told{"failure", "failure", "success"}));
  EXPECT_EQ(shields, 0);
  EXPECT_TRUE(log.Contain("Request timed out after 1 seconds")) << log.Text();

  // An answer after the timeout is logged and must not end the request a second time.
  Answer(third);
  StepUntil([this] { return log.Contain("Unhandled response from server"); });
  EXPECT_EQ(told.size(), 3u);
}

TEST_F(CommsManagerTest, OtherMessagesReachTheListenersOfTheirClass) {
  LogIn();
  Subscription second, first = comms.AddServerMessageListener<QxGuildWar_RefreshNodeMessage>([&](const auto&) {
    told.push_back("first");
    // Neither the second listener nor the ping that is answered next may suffer from this
    // exception.
    throw Error("a fault in a feature");
  });
  second =
      comms.AddServerMessageListener<QxGuildWar_RefreshNodeMessage>([&](const auto&) { told.push_back("second"); });
  // Must stay silent: the response to a request goes to the callback of that request, not to
  // listeners, so "?" never appears below.
  const auto other =
      comms.AddServerMessageListener<QxPerformance_PingResponse>([&](const auto&) { told.push_back("?"); });

  Ping();
  driver.Step();
  Answer<QxGuildWar_RefreshNodeMessage>(0);
  Answer(peer.Receive<QxPerformance_PingRequest>().requestId);
  StepUntil([this] { return told.size() == 3; });
  EXPECT_EQ(told, (Told{"first", "second", "success"}));

  told.clear();
  first.Cancel();
  // Delivered during the call, without a step, and no longer to the cancelled listener.
  comms.ReceiveForwardedServerMessage(QxGuildWar_RefreshNodeMessage());
  EXPECT_EQ(told, Told{"second"});
}

TEST_F(CommsManagerTest, ALostConnectionCancelsRequestsBeforeItIsReported) {
  const auto subscription =
      comms.AddServerMessageListener<QxLogin_ConnectStatusMessage>([this](const auto&) { told.push_back("reason"); });
  LogIn();
  Ping();
  Ping();
  driver.Step();
  // Reads what the client sent before hanging up. Closing a TCP socket with unread input resets
  // the connection, which could discard the reason sent next.
  peer.Receive();
  peer.Send(QxLogin_ConnectStatusMessage());
  peer.HangUp();
  StepUntil([this] { return comms.CanConnect(); });
  // The server's reason comes first, then each request ends, and only then is the loss reported.
  EXPECT_EQ(told, (Told{"reason", "cancelled", "cancelled", "lost"}));

  told.clear();
  LogIn();
  Ping();
  engine::Device::SetConnection(engine::Reachability::None);
  // One step is enough once the device has no network; the peer has not hung up.
  driver.Step();
  EXPECT_EQ(told, (Told{"cancelled", "lost"}));

  engine::Device::SetConnection(engine::Reachability::LocalNetwork);
  told.clear();
  LogIn();
  Ping();
  comms.Disconnect();
  // All callbacks have run when Disconnect returns, so no step is needed.
  EXPECT_EQ(told, (Told{"cancelled", "closed"}));
  EXPECT_FALSE(comms.IsConnected());
}

TEST_F(CommsManagerTest, AConnectionLostDuringTheHandshakeEndsTheLogin) {
  BeginToConnect();
  peer.Accept();
  StepUntil([this] { return comms.TotalInProgressRequests() == 1; });
  peer.HangUp();
  StepUntil([this] { return comms.CanConnect(); });
  // The login hears of its failure before the general callback reports the loss.
  EXPECT_EQ(told, (Told{"3 errormessage_unabletoconnect", "lost"}));

  // A login that has not noticed yet sends its next request, which must not wait for another connection.
  told.clear();
  comms.Request(QxLogin_LoginPlayerRequest(), {.belongsToLogin = true}, [this](ResponseResult result, auto*) {
    told.push_back(result == ResponseResult::CANCELLED ? "cancelled" : "?");
  });
  driver.Step();
  EXPECT_EQ(told, Told{"cancelled"});
}

TEST_F(CommsManagerTest, ACallbackMayReconnectWhenTheConnectionEnds) {
  BeginToConnect();
  peer.Accept();
  // The handshake is still open, so this request waits. Disconnect cancels it, and the callback
  // starts a new attempt while Disconnect is still at work.
  comms.Request(QxPerformance_PingRequest(), {}, [this](ResponseResult, auto*) { BeginToConnect(); });
  told.clear();
  comms.Disconnect();
  EXPECT_EQ(told, (Told{"3 Unable to connect to server.", "closed"}));
  told.clear();
  // Answers the attempt that the callback started, which proves that Disconnect did not tear it
  // down as well.
  AnswerIntroduction();
  EXPECT_EQ(told, Told{"connected"});
}

TEST_F(CommsManagerTest, TheServerSetsTheClock) {
  const DateTime before = ClientTime::CurrentTime();
  Clock::Skip(TimeSpan::FromHours(1));
  // Before the first synchronisation the client's time stands still, even if the clock moves on by
  // an hour.
  EXPECT_EQ(ClientTime::CurrentTime(), before);

  LogIn();
  const auto sync = [this](std::int64_t milliseconds) {
    told.clear();
    ClientTime::SyncClientTime([this](bool success) { told.push_back(success ? "synced" : "not synced"); });
    driver.Step();
    QxAccount_DateResponse response;
    response.requestId = peer.Receive<QxAccount_DateRequest>().requestId;
    response.dateMS = milliseconds;
    // Must have no effect: 7 seconds more would already give 3 January below, and 7 seconds less
    // would leave more than 500 milliseconds until the rollover.
    response.offsetSeconds_DEBUG = 7;
    peer.Send(response);
    StepUntil([this] { return !told.empty(); });
  };
  // Half a second before the end of 2 January 1970. The 5 seconds skipped below lead to 00:00:04.5
  // on 3 January.
  sync(2 * 86'400'000 - 500);
  EXPECT_EQ(told, Told{"synced"});
  EXPECT_EQ(ClientTime::CurrentTime().Date(), DateTime::FromDate(1970, 1, 2));
  EXPECT_LE(ClientTime::TimeTillNextRollover(), TimeSpan::FromMilliseconds(500));
  Clock::Skip(TimeSpan::FromSeconds(5));
  EXPECT_EQ(ClientTime::CurrentTime().Date(), DateTime::FromDate(1970, 1, 3));

  sync(INT64_MAX);  // not a valid date
  EXPECT_EQ(told, Told{"not synced"});
  // A failed synchronisation keeps the time of the last good one.
  EXPECT_EQ(ClientTime::CurrentTime().Date(), DateTime::FromDate(1970, 1, 3));
}

TEST_F(CommsManagerTest, PingTimesAreSentInBatchesWithoutTheFirstAfterAPause) {
  LogIn();
  PingMonitor monitor;
  monitor.Start({.delay = 0.2, .sampleCount = 2, .clientRegion = "CH"});
  // Waits for the monitor to send a ping by itself, answers it and waits for its end, so that the
  // next call cannot mistake the same ping for a new one.
  const auto ping = [this] {
    StepUntil([this] { return comms.TotalInProgressRequests() == 1; });
    Answer(peer.Receive<QxPerformance_PingRequest>().requestId);
    StepUntil([this] { return comms.TotalInProgressRequests() == 0; });
  };
  ping();
  ping();
  // Losing and regaining the focus is the pause. Of the four pings, the first and the third are
  // left out, so the second and the fourth fill the batch of two. An earlier report would meet the
  // Receive in `ping` and fail there.
  driver.SetFocused(false);
  driver.SetFocused(true);
  ping();
  ping();
  const auto report = peer.Receive<QxPerformance_ReportAveragePingTime>();
  EXPECT_EQ(report.pings.size(), 2u);
  EXPECT_EQ(report.clientRegion, "CH");

  monitor.Stop();
  // 30 steps are one second, five times the delay, in which a running monitor would have sent
  // another ping.
  for (int i = 0; i < 30; ++i) driver.Step();
  EXPECT_EQ(comms.TotalInProgressRequests(), 0u);
}

}  // namespace
}  // namespace corvane
