#include "foundation/Logger.h"

#include <unistd.h>

#include <atomic>
#include <cstdio>
#include <mutex>

#include "foundation/Clock.h"
#include "foundation/LocalLog.h"
#include "foundation/TypeName.h"

namespace corvane {
namespace {

using Level = Logger::ReportingLevel;
using LocalSink = Logger::LocalSink;
using RemoteSink = std::function<void(Logger::RemoteRecord)>;

struct Look {
  const char* name;
  const char* colour;
  Level level;  // the lowest reporting level that sends this kind to the log service
};
// In the order of LogKind.
constexpr Look looks[] = {{"Error", "\033[31m", Level::Error},
                          {"Assert", "\033[31m", Level::Error},
                          {"Warning", "\033[33m", Level::WarningAndError},
                          {"Log", "\033[0m", Level::All},
                          {"Exception", "\033[35m", Level::Error}};

const Look& LookOf(LogKind kind) { return looks[static_cast<std::size_t>(kind)]; }

void WriteToStandardError(LogKind kind, std::string_view line) {
  static const bool coloured = isatty(STDERR_FILENO);
  const Look& look = LookOf(kind);
  const DateTime now = Clock::UtcNow();
  const auto milliseconds = static_cast<int>(now.ticks / TimeSpan::TicksPerMillisecond % 1000);
  // A single call, so that lines of different threads do not mix.
  std::fprintf(stderr, "%s%02d:%02d:%02d.%03d %-9s %.*s%s\n", coloured ? look.colour : "", now.Hour(), now.Minute(),
               now.Second(), milliseconds, look.name, static_cast<int>(line.size()), line.data(),
               coloured ? "\033[0m" : "");
}

/// Remembers the records of the last minutes, which are not sent again.
class LoggerCache {
 public:
  bool IsCached(const std::string& key) {
    const std::scoped_lock lock(mutex_);
    const double now = Clock::Seconds();
    if (const auto known = expirations_.find(key); known != expirations_.end() && now <= known->second) return true;
    std::erase_if(expirations_, [&](const auto& entry) { return now > entry.second; });
    expirations_[key] = now + cacheDuration;
    return false;
  }

  void Clear() {
    const std::scoped_lock lock(mutex_);
    expirations_.clear();
  }

 private:
  static constexpr double cacheDuration = 900;
  std::mutex mutex_;
  std::unordered_map<std::string, double> expirations_;
};

/// A listener of the local log.
struct Listener {
  std::shared_ptr<const LocalSink> sink;
  bool isCalled = false;

  void Call(LogKind kind, std::string_view line) {
    const auto called = sink;
    if (!called || std::exchange(isCalled, true)) return;
    try {
      (*called)(kind, line);
    } catch (...) {
      // Errors of a listener must not reach the code that reports.
    }
    isCalled = false;
  }
};

// Never destroyed, because threads may report until the process ends.
struct State {
  std::mutex mutex;  // guards the sinks
  std::shared_ptr<const LocalSink> local = std::make_shared<const LocalSink>(WriteToStandardError);
  std::shared_ptr<const RemoteSink> remote;
  std::vector<std::shared_ptr<Listener>> listeners;
  std::recursive_mutex listening;  // held during calls of listeners, so that another thread can safely remove one
  std::atomic<Level> level = Level::All;
  LoggerCache cache;
};

State& GetState() {
  static State& state = *new State;
  return state;
}

template <class Sink>
std::shared_ptr<const Sink> Shared(Sink sink) {
  return sink ? std::make_shared<const Sink>(std::move(sink)) : nullptr;
}

std::string PlaceOf(const Logger::Where& where) {
  std::string_view file = where.file_name();
  if (const auto source = file.rfind("src/"); source != file.npos) file.remove_prefix(source + 4);
  return std::string(file) + ':' + std::to_string(where.line());
}

void Set(LogData& data, std::string_view name, std::string value) {
  if (const auto old = std::ranges::find(data, name, &LogData::value_type::first); old != data.end())
    old->second = std::move(value);
  else
    data.emplace_back(name, std::move(value));
}

void Report(LogKind kind, std::string_view message, Logger::ReportingMethod method, const LogData& data,
            const Logger::Where& where) {
  State& state = GetState();
  const bool leaves = method == Logger::LocalAndRemote && state.level.load() >= LookOf(kind).level;
  std::unique_lock lock(state.mutex);
  const auto local = state.local;
  const auto remote = leaves ? state.remote : nullptr;
  const auto listeners = state.listeners;
  lock.unlock();
  if (!local && !remote && listeners.empty()) return;

  const std::string place = PlaceOf(where);
  std::string line = place + "  ";
  line += message;
  for (const auto& [name, value] : data) line += "\n    " + name + ": " + value;
  const auto tell = [&](LogKind as, std::string_view text) {
    if (local) (*local)(as, text);
    if (listeners.empty()) return;
    const std::scoped_lock calling(state.listening);
    for (const auto& listener : listeners) listener->Call(as, text);
  };
  tell(kind, line);
  if (!remote) return;
  if (state.cache.IsCached(line)) return tell(LogKind::Log, "ignoring duplicate error because it is cached\n" + place);
  (*remote)({std::string(message), place + ' ' + where.function_name(), kind, data});
}

}  // namespace

void Logger::Log(std::string_view message, ReportingMethod method, const LogData& data, Where where) {
  Report(LogKind::Log, message, method, data, where);
}

void Logger::Warning(std::string_view message, ReportingMethod method, const LogData& data, Where where) {
  Report(LogKind::Warning, message, method, data, where);
}

void Logger::Error(std::string_view message, ReportingMethod method, const LogData& data, Where where) {
  Report(LogKind::Error, message, method, data, where);
}

void Logger::Exception(const std::exception& error, std::string_view message, ReportingMethod method, LogData data,
                       Where where) {
  Set(data, "exception_message", error.what());
  Set(data, "exception_stack", TypeName(typeid(error)));
  Report(LogKind::Error, message, method, data, where);
}

void Logger::Unhandled(std::string during, ReportingMethod method, Where where) {
  std::string condition = "unknown error";
  try {
    throw;
  } catch (const std::exception& error) {
    condition = TypeName(typeid(error)) + ": " + error.what();
  } catch (...) {
  }
  if (during.empty()) during = where.function_name();
  Report(LogKind::Error, "Unhandled Client Exception", method,
         {{"condition", std::move(condition)}, {"stackTrace", std::move(during)}}, where);
}

void Logger::SetReportingLevel(ReportingLevel level) { GetState().level = level; }

void Logger::SetRemoteSink(std::function<void(RemoteRecord)> sink) {
  const std::scoped_lock lock(GetState().mutex);
  GetState().remote = Shared(std::move(sink));
}

Logger::LocalSink Logger::SetLocalSink(LocalSink sink) {
  const std::scoped_lock lock(GetState().mutex);
  const auto earlier = std::exchange(GetState().local, Shared(std::move(sink)));
  return earlier ? *earlier : LocalSink();
}

Subscription ListenLocally(LocalSink sink) {
  const auto listener = std::make_shared<Listener>();
  listener->sink = Shared(std::move(sink));
  const std::scoped_lock lock(GetState().mutex);
  GetState().listeners.push_back(listener);
  return Subscription(std::shared_ptr<void>(listener.get(), [listener](void*) {
    State& state = GetState();
    const std::scoped_lock lock(state.listening, state.mutex);
    listener->sink = nullptr;
    std::erase(state.listeners, listener);
  }));
}

const char* NameOf(LogKind kind) { return LookOf(kind).name; }

void Logger::OnLogout() { GetState().cache.Clear(); }

}  // namespace corvane
