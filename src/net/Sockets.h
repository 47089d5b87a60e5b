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

/// Time limit for sending the remaining data on close.
constexpr std::chrono::milliseconds ClosingTime{250};

// Both functions block until the deadline at most and react quickly to stop requests. They throw Error with the reason.

/// `family` is AF_INET, AF_INET6, or AF_UNSPEC for both.
std::vector<SocketAddress> LookUp(const std::string& host, std::int32_t port, int family, Deadline deadline,
                                  std::stop_token stop);
/// Returns a connected, non-blocking socket.
Socket ConnectTo(const std::string& host, std::int32_t port, Deadline deadline, std::stop_token stop);

}  // namespace corvane
