#pragma once

#include <cstdint>
#include <string>

namespace corvane {

enum class ProtocolType : std::int32_t { TCP, ENet };

enum class ConnectionStatus : std::int32_t { NotConnected, Connecting, Connected };

/// Where and how to reach the game server.
struct ProtocolOptions {
  bool NoDelay = true;  ///< TCP: send small packets at once
  bool Probe = false;   ///< after the handshake, move to ENet when the server offers it; the login does so
  corvane::ProtocolType ProtocolType = corvane::ProtocolType::TCP;
  std::string Host;
  std::int32_t Port = 0;
};

}  // namespace corvane
