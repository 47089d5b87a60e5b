/*
 * Checks which records reach the remote sink and which lines reach local listeners. The fixture
 * installs a sink that collects records, and the tests count or inspect them. The logger's state
 * is global: sink, level and the memory of sent records must be reset after a test. Time is moved
 * with the clock instead of waiting.
 */
#include "foundation/Logger.h"

#include <atomic>
#include <thread>

#include "foundation/Clock.h"
#include "foundation/LocalLog.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

class LoggerTest : public testing::Test {
 protected:
  void SetUp() override {
    Logger::SetRemoteSink([this](Logger::RemoteRecord record) { sent.push_back(std::move(record)); });
  }
  void TearDown() override {
    // The sink captures the fixture and must be gone before the fixture is destroyed.
    Logger::SetRemoteSink(nullptr);
    Logger::SetReportingLevel(Logger::ReportingLevel::All);
    // Logging out forgets which records were sent; otherwise the next test could have its records
    // held back as repeats.
    Logger().OnLogout();
  }
  void ReportLostHero(Logger::ReportingMethod method, const char* hero = "Ysolde") {
    Logger::Error("A hero is lost", method, {{"hero", hero}});
  }
  // Returns how many records the action alone has sent, as earlier ones are cleared first.
  std::size_t SentAfter(std::function<void()> action) {
    sent.clear();
    action();
    return sent.size();
  }

  LogLines lines;
  std::vector<Logger::RemoteRecord> sent;
};

TEST_F(LoggerTest, SendsTheSameRecordOnceIn15Minutes) {
  const auto report = [this] { ReportLostHero(Logger::LocalAndRemote); };
  ReportLostHero(Logger::LocalOnly);  // does not count as sent
  EXPECT_EQ(SentAfter(report), 1u);
  Clock::Skip(TimeSpan::FromSeconds(890));
  // 890 s is still within the 900 s of the limit. The 11 s skipped below make 901 s since the
  // first sending, so the record goes out again.
  EXPECT_EQ(SentAfter(report), 0u);
  // Other data makes another record, even with the same message.
  EXPECT_EQ(SentAfter([this] { ReportLostHero(Logger::LocalAndRemote, "Brannoc"); }), 1u);
  Clock::Skip(TimeSpan::FromSeconds(11));  // the repeat did not extend the time
  EXPECT_EQ(SentAfter(report), 1u);
  EXPECT_EQ(SentAfter(report), 0u);
  Logger().OnLogout();
  EXPECT_EQ(SentAfter(report), 1u);
}

TEST_F(LoggerTest, LocalListenersReceiveLinesUntilTheyEnd) {
  std::string heard;
  Subscription console;
  console = ListenLocally([&](LogKind, std::string_view line) {
    // Keeps the last word, since the line carries more than the message.
    heard += line.substr(line.rfind(' ') + 1);
    Logger::Log("written");  // a listener does not receive its own lines, or this would never end
    if (line.ends_with("end")) console.Cancel();
  });
  // Appends a character with the value 1 or 0, which the expected string spells out.
  const Subscription file = ListenLocally([&](LogKind, std::string_view line) { heard += line.ends_with("written"); });
  for (const char* line : {"a", "end", "b"}) Logger::Log(line);
  // For "a", the console adds the word and logs "written", which just the file hears (1); then the
  // file hears "a" itself (0). After "end" the console is cancelled, so "b" leaves a single 0.
  EXPECT_EQ(heard, std::string({'a', 1, 0, 'e', 'n', 'd', 1, 0, 0}));
  EXPECT_TRUE(lines.Contain("b"));

  // A listener may end on another thread than the one that logs.
  std::atomic<bool> stop = false;
  std::jthread reporter([&] {
    while (!stop) Logger::Log("again");
  });
  for (int i = 0; i < 200; ++i) {
    auto count = std::make_unique<int>();
    // Destroyed before the integer it counts in, as it is declared later. Its end must therefore
    // wait for a call still running on the other thread, or that call would write to freed memory.
    const Subscription brief = ListenLocally([&count = *count](LogKind, std::string_view) { ++count; });
  }
  // The thread's destructor joins it, which would hang without this.
  stop = true;
}

TEST_F(LoggerTest, TheLevelDecidesWhatIsSentToTheServer) {
  using Level = Logger::ReportingLevel;
  const std::pair<Level, std::size_t> cases[] = {
      {Level::None, 0}, {Level::Error, 1}, {Level::WarningAndError, 2}, {Level::All, 3}};
  for (const auto& [level, count] : cases) {
    // Each level sends the same messages, which would otherwise be held back as repeats.
    Logger().OnLogout();
    Logger::SetReportingLevel(level);
    EXPECT_EQ(SentAfter([] {
                Logger::Error("e", Logger::LocalAndRemote);
                Logger::Warning("w", Logger::LocalAndRemote);
                Logger::Log("l", Logger::LocalAndRemote);
              }),
              count);
  }
}

TEST_F(LoggerTest, AnExceptionAddsItsDataAndKeepsTheOrderOfTheRest) {
  const std::out_of_range error("no such row");
  Logger::Exception(error, "Loading failed", Logger::LocalAndRemote,
                    {{"exception_message", "old"}, {"table", "heroes"}});
  ASSERT_EQ(sent.size(), 1u);
  // The exception's message replaces the old value in its place, and the new entry for the type
  // goes to the end.
  const LogData expected = {
      {"exception_message", "no such row"}, {"table", "heroes"}, {"exception_stack", "std::out_of_range"}};
  EXPECT_EQ(sent[0].data, expected);
  EXPECT_EQ(sent[0].kind, LogKind::Error);
  EXPECT_TRUE(lines.Contain("Loading failed"));
}

TEST_F(LoggerTest, UncaughtExceptionsAreReported) {
  EXPECT_TRUE(Logger::Guard([] {}));
  EXPECT_TRUE(sent.empty());
  // Guard catches the exception, reports it remotely and returns false; a normal return gives
  // true.
  EXPECT_FALSE(Logger::Guard([] { throw KeyError("no such key"); }));
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent[0].message, "Unhandled Client Exception");
  ASSERT_EQ(sent[0].data.size(), 2u);
  EXPECT_EQ(sent[0].data[0].second, "corvane::KeyError: no such key");
  EXPECT_EQ(sent[0].data[1].first, "stackTrace");
}

}  // namespace
}  // namespace corvane
