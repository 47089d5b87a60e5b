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

/// The kind of a record. Remote records contain these names.
enum class LogKind : std::int32_t { Error, Assert, Warning, Log, Exception };

/// Additional facts of a report. Never add a password, token or key.
using LogData = std::vector<std::pair<std::string, std::string>>;

/// Every report goes to the local log. `LocalAndRemote` reports also go to the log service, unless the same report was
/// sent within the last 15 minutes. Any thread.
class Logger : public IService {
 public:
  enum class ReportingMethod : std::int32_t { LocalOnly, LocalAndRemote };
  enum class ReportingLevel : std::int32_t { None, Error, WarningAndError, All };
  // Not `using enum`, because GCC 12 cannot compile its members inside templates.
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

  /// Runs an action and reports its errors, so that the caller can continue. Returns false after an error.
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
  /// Reports the current exception, for handlers that catch everything. `during` describes the activity. If it is
  /// empty, the name of the calling function is used.
  static void Unhandled(std::string during, ReportingMethod method = LocalAndRemote, Where where = Where::current());

  /// Decides which kinds of records are sent to the log service.
  static void SetReportingLevel(ReportingLevel level);

  /// Receives remote records, to store and send them. Called on the reporting thread.
  struct RemoteRecord {
    std::string message;
    std::string stack;
    LogKind kind;
    LogData data;
  };
  static void SetRemoteSink(std::function<void(RemoteRecord)> sink);
  /// Receives the lines of the local log instead of standard error. An empty sink silences them. Returns the previous
  /// sink.
  using LocalSink = std::function<void(LogKind, std::string_view line)>;
  static LocalSink SetLocalSink(LocalSink sink);

  /// Allows every record to be sent again after a logout.
  void OnLogout() override;
};

}  // namespace corvane
