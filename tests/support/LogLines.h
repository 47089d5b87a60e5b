#pragma once

#include <memory>
#include <mutex>
#include <string>

#include "foundation/Logger.h"

namespace corvane {

/// Catches the local log during its lifetime, so that a test can read it and expected errors don't fill the screen.
class LogLines {
 public:
  LogLines()
      : earlier_(Logger::SetLocalSink([lines = lines_](LogKind, std::string_view line) {
          const std::scoped_lock lock(lines->mutex);
          lines->text.append(line) += '\n';
        })) {}
  ~LogLines() { Logger::SetLocalSink(std::move(earlier_)); }
  LogLines(const LogLines&) = delete;

  std::string Text() const {
    const std::scoped_lock lock(lines_->mutex);
    return lines_->text;
  }
  bool Contain(std::string_view text) const { return Text().find(text) != std::string::npos; }

 private:
  struct Lines {
    std::mutex mutex;
    std::string text;
  };
  const std::shared_ptr<Lines> lines_ = std::make_shared<Lines>();  // shared, since a thread may still write afterwards
  Logger::LocalSink earlier_;
};

}  // namespace corvane
