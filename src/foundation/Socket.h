#pragma once

#include <optional>
#include <string>
#include <utility>

namespace corvane {

/// Owns a handle of the system that is closed with it.
class Socket {
 public:
  explicit Socket(int handle = -1) : handle_(handle) {}
  Socket(Socket&& other) noexcept : handle_(std::exchange(other.handle_, -1)) {}
  Socket& operator=(Socket&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~Socket();

  int Handle() const { return handle_; }
  explicit operator bool() const { return handle_ >= 0; }

 private:
  int handle_;
};

/// Ends a worker's wait in poll(2). Any thread.
class WakeUp {
 public:
  WakeUp();
  void Signal() const;
  /// The worker has noticed.
  void Clear() const;
  int Handle() const { return event_.Handle(); }

 private:
  Socket event_;
};

/// The usual form of an address, of either kind; nothing for any other text.
std::optional<std::string> AsIpAddress(const std::string& text);

}  // namespace corvane
