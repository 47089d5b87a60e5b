#pragma once

#include <netinet/in.h>
#include <sys/socket.h>

#include <chrono>
#include <cstdint>
#include <stop_token>
#include <string>
#include <utility>
#include <vector>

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

struct SocketAddress {
  sockaddr_storage storage{};
  socklen_t size = 0;
};

using Deadline = std::chrono::steady_clock::time_point;
inline Deadline In(std::chrono::milliseconds time) { return std::chrono::steady_clock::now() + time; }

// Both block, but not beyond the deadline, and stop soon when asked to. They throw Error, saying why they failed.

/// `family` is AF_INET, AF_INET6 or AF_UNSPEC for both.
std::vector<SocketAddress> LookUp(const std::string& host, std::int32_t port, int family, Deadline deadline,
                                  std::stop_token stop);
/// A TCP connection that from then on never blocks.
Socket ConnectTo(const std::string& host, std::int32_t port, Deadline deadline, std::stop_token stop);

}  // namespace corvane
