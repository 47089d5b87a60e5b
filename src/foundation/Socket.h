#pragma once

#include <optional>
#include <string>
#include <utility>

namespace corvane {

/// Owns a file descriptor of the system and closes it.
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

/// Interrupts a thread that waits in poll(2). Any thread.
class WakeUp {
 public:
  WakeUp();
  void Signal() const;
  /// Called by the thread after it woke up.
  void Clear() const;
  int Handle() const { return event_.Handle(); }

 private:
  Socket event_;
};

/// Returns the usual form of an IPv4 or IPv6 address, or nothing for other texts.
std::optional<std::string> AsIpAddress(const std::string& text);

}  // namespace corvane
