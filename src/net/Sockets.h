#pragma once

#include <netinet/in.h>
#include <sys/socket.h>

#include <chrono>
#include <cstdint>
#include <stop_token>
#include <string>
#include <vector>

#include "foundation/Socket.h"

namespace corvane {

struct SocketAddress {
  sockaddr_storage storage{};
  socklen_t size = 0;
};

using Deadline = std::chrono::steady_clock::time_point;
inline Deadline In(std::chrono::milliseconds time) { return std::chrono::steady_clock::now() + time; }

/// What a closing worker may still take for its last words.
constexpr std::chrono::milliseconds ClosingTime{250};

// Both block, but not beyond the deadline, and stop soon when asked to. They throw Error, saying why they failed.

/// `family` is AF_INET, AF_INET6 or AF_UNSPEC for both.
std::vector<SocketAddress> LookUp(const std::string& host, std::int32_t port, int family, Deadline deadline,
                                  std::stop_token stop);
/// A TCP connection that from then on never blocks.
Socket ConnectTo(const std::string& host, std::int32_t port, Deadline deadline, std::stop_token stop);

}  // namespace corvane
