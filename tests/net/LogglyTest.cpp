/*
 * Checks how log records travel from Logger over files in the "logs" folder to an HTTP server, and
 * when they leave the folder. The handler stores each request's body and replies with `status`; it
 * shares both with the helpers under the mutex. Time passes only as the driver runs, so the tests
 * compare batches and kept files after chosen numbers of seconds.
 */
#include "net/Loggly.h"

#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "foundation/Clock.h"
#include "foundation/Json.h"
#include "realm/web/HttpServer.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

using realm::HttpReply;
using realm::HttpRequest;

class LogglyTest : public testing::Test {
 protected:
  LogglyTest() {
    // Loggly receives the part up to "/bulk/" and the key, and adds the key and the tag to the
    // path by itself.
    server.Handle("/bulk/key-1/tag/cv-client/", [this](const HttpRequest& request) {
      const std::scoped_lock lock(mutex);
      bodies.push_back(request.body);
      return HttpReply{status, ""};
    });
    Start();
  }
  ~LogglyTest() override { Logger().OnLogout(); }

  // Replaces the Loggly as a new start of the program would. The reset comes first because the
  // assignment alone would create the new one while the old one still exists.
  void Start() {
    loggly.reset();
    loggly = std::make_unique<Loggly>(server.Root() + "/bulk/", "key-1");
  }
  void Report(int count) {
    for (int i = 0; i < count; ++i) Logger::Error("Error " + std::to_string(reported++), Logger::LocalAndRemote);
  }
  /// Returns the number of records in each request since the last call.
  std::vector<int> TakeBatches() {
    const std::scoped_lock lock(mutex);
    std::vector<int> sizes;
    // Line breaks separate the records and none follows the last, so 9 breaks mean 10 records. The
    // sizes are sorted below because requests sent together may arrive in any order.
    for (const std::string& body : bodies) sizes.push_back(static_cast<int>(std::ranges::count(body, '\n')) + 1);
    bodies.clear();
    std::ranges::sort(sizes);
    return sizes;
  }
  void Answer(int newStatus) {
    const std::scoped_lock lock(mutex);
    status = newStatus;
  }
  std::size_t Kept() const { return engine::Files::List(engine::Files::DataFolder() / "logs").size(); }

  LogLines lines;
  std::mutex mutex;
  std::vector<std::string> bodies;
  int status = 200;
  int reported = 0;
  engine::Driver driver{{.offScreen = true}};
  realm::HttpServer server;
  // Declared last and so destroyed first, while the server and the driver still exist.
  std::unique_ptr<Loggly> loggly;
};

using Sizes = std::vector<int>;

TEST_F(LogglyTest, ARecordHasTheReportAndDataOfTheDevice) {
  loggly->addAdditionalLogglyData = [](JsonObject& record) {
    record.Put("networkProtocol", "ENet");
    record.Put("server", "n/a");
  };
  engine::Device::Current().buildNumber = "77";
  // The "type" given here keeps its place behind "hall" in the record, but the level of the report
  // overwrites its value.
  Logger::Warning("The \"hall\" is full\n", Logger::LocalAndRemote, {{"hall", "Ä"}, {"type", "replaced"}});
  driver.RunFor(4);
  ASSERT_EQ(bodies.size(), 1u);
  const JsonObject record = JsonObject::Parse(bodies[0]);
  std::string names;
  for (const auto& [name, value] : record) names += name + ' ';
  EXPECT_EQ(names,
            "hall type message stack timestamp version clientType deviceType clientIP networkProtocol "
            "InternetReachability osVersion server ");
  EXPECT_EQ(record.Get<std::string>("hall"), "Ä");
  EXPECT_EQ(record.Get<std::string>("type"), "Warning");
  EXPECT_EQ(record.Get<std::string>("message"), "The \"hall\" is full\n");
  EXPECT_EQ(record.Get<std::string>("version"), "77");
  EXPECT_EQ(record.Get<std::string>("networkProtocol"), "ENet");
  EXPECT_EQ(record.Get<std::string>("timestamp").size(), 28u);
}

TEST_F(LogglyTest, SendsUpToThreeBatchesOfTenEveryThreeSeconds) {
  Report(35);
  driver.RunFor(1);
  // The records are already files while they wait for the first sending.
  EXPECT_EQ(Kept(), 35u);
  EXPECT_EQ(TakeBatches(), Sizes{});
  // Passes the third second, when 30 of the 35 go out; the 5 others wait for the next round.
  driver.RunFor(2.5);
  EXPECT_EQ(TakeBatches(), (Sizes{10, 10, 10}));
  EXPECT_EQ(Kept(), 5u);
  driver.RunFor(3);
  EXPECT_EQ(TakeBatches(), Sizes{5});
  EXPECT_EQ(Kept(), 0u);
}

TEST_F(LogglyTest, RefusedRecordsAreDroppedAndFailedOnesRetried) {
  Answer(403);
  Report(1);
  driver.RunFor(4);
  EXPECT_EQ(TakeBatches(), Sizes{1});
  // The server has refused the record for good, so it is deleted although it was not accepted.
  EXPECT_EQ(Kept(), 0u);

  Answer(503);
  Report(2);
  driver.RunFor(60);
  // A try every three seconds would make about 20 requests in a minute, so failures lengthen the
  // wait. Each try sends the same two records.
  EXPECT_EQ(TakeBatches(), (Sizes{2, 2, 2, 2}));
  EXPECT_EQ(Kept(), 2u);
  EXPECT_TRUE(lines.Contain("Failed to send logs: status 503"));

  Answer(200);
  // A new Loggly does not inherit that wait and sends within its first seconds.
  Start();
  driver.RunFor(4);
  EXPECT_EQ(TakeBatches(), Sizes{2});
  EXPECT_EQ(Kept(), 0u);
}

TEST_F(LogglyTest, ANewStartSendsRecordsThatAreLeftAndSkipsBrokenOnes) {
  // Stops only the sending: the records are still written, and the next Loggly starts without the
  // pause.
  loggly->PauseLogging = true;
  Report(12);
  driver.RunFor(10);
  EXPECT_EQ(TakeBatches(), Sizes{});
  const auto folder = engine::Files::DataFolder() / "logs";
  engine::Files::Write(folder / "req_1-1", "");
  engine::Files::Append(folder / ".unfinished-0", "{\"mess");
  Report(1);  // while the program ends
  Start();
  driver.RunFor(4);
  // 12 records and the late one make 13, sent as 10 and 3. The empty and the unfinished file add
  // nothing.
  EXPECT_EQ(TakeBatches(), (Sizes{3, 10}));
  EXPECT_EQ(Kept(), 0u);
}

TEST_F(LogglyTest, LimitsTheSizeOfKeptRecords) {
  loggly->PauseLogging = true;
  for (int i = 0; i < 5; ++i)
    Logger::Error("Large " + std::to_string(i), Logger::LocalAndRemote, {{"log", std::string(2u << 20, 'x')}});
  driver.Step();
  EXPECT_EQ(Kept(), 3u);
}

}  // namespace
}  // namespace corvane
