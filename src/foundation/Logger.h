#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <source_location>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/Services.h"

namespace corvane {

/// The kind of a record; the names are written into remote records.
enum class LogKind : std::int32_t { Error, Assert, Warning, Log, Exception };

/// Extra facts of a report, in the order given. Never put a password, token or key in here.
using LogData = std::vector<std::pair<std::string, std::string>>;

/// The one reporting channel. Any thread may report. Every report reaches the local log; one that is `LocalAndRemote`
/// also goes to the log service, unless the same was sent within the last 15 minutes.
class Logger : public IService {
 public:
  enum class ReportingMethod : std::int32_t { LocalOnly, LocalAndRemote };
  enum class ReportingLevel : std::int32_t { None, Error, WarningAndError, All };
  // No `using enum`: GCC 12 cannot compile its members inside templates.
  static constexpr ReportingMethod LocalOnly = ReportingMethod::LocalOnly;
  static constexpr ReportingMethod LocalAndRemote = ReportingMethod::LocalAndRemote;

  using Where = std::source_location;

  static void Log(std::string_view message, ReportingMethod method = LocalOnly, const LogData& data = {},
                  Where where = Where::current());
  static void Warning(std::string_view message, ReportingMethod method = LocalOnly, const LogData& data = {},
                      Where where = Where::current());
  static void Error(std::string_view message, ReportingMethod method = LocalOnly, const LogData& data = {},
                    Where where = Where::current());
  static void Exception(const std::exception& error, std::string_view message, ReportingMethod method = LocalOnly,
                        LogData data = {}, Where where = Where::current());

  /// Runs one of several actions that must not harm each other: an error is reported, and false returned.
  template <class Action>
  static bool Guard(Action&& action, ReportingMethod method = LocalAndRemote, Where where = Where::current()) {
    try {
      std::forward<Action>(action)();
      return true;
    } catch (...) {
      Unhandled({}, method, where);
      return false;
    }
  }
  /// Reports the error that is being caught, which nobody expected. `during` tells better than the place in the code
  /// what was going on.
  static void Unhandled(std::string during, ReportingMethod method = LocalAndRemote, Where where = Where::current());

  /// Which kinds of record leave the device.
  static void SetReportingLevel(ReportingLevel level);

  /// Where remote records go; who stores and sends them fills this in. Called on the reporting thread.
  struct RemoteRecord {
    std::string message;
    std::string stack;
    LogKind kind;
    LogData data;
  };
  static void SetRemoteSink(std::function<void(RemoteRecord)> sink);
  /// Where local lines go: standard error until something is set. An empty sink silences them. Gives back the earlier.
  using LocalSink = std::function<void(LogKind, std::string_view line)>;
  static LocalSink SetLocalSink(LocalSink sink);

  /// After a logout every record may be sent once more.
  void OnLogout() override;
};

}  // namespace corvane
