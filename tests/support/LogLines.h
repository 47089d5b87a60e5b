#pragma once

#include <mutex>
#include <string>

#include "foundation/Logger.h"

namespace corvane {

/// Catches the local log while it lives, so that a test can read it and expected errors don't fill the screen.
class LogLines {
 public:
  LogLines()
      : earlier_(Logger::SetLocalSink([this](LogKind, std::string_view line) {
          const std::scoped_lock lock(mutex_);
          text_.append(line) += '\n';
        })) {}
  ~LogLines() { Logger::SetLocalSink(std::move(earlier_)); }
  LogLines(const LogLines&) = delete;

  std::string Text() const {
    const std::scoped_lock lock(mutex_);
    return text_;
  }
  bool Contain(std::string_view text) const { return Text().find(text) != std::string::npos; }

 private:
  mutable std::mutex mutex_;
  std::string text_;
  Logger::LocalSink earlier_;
};

}  // namespace corvane
