#pragma once

#include <cstdint>
#include <string>

namespace corvane {

enum class ProtocolType : std::int32_t { TCP, ENet };

enum class ConnectionStatus : std::int32_t { NotConnected, Connecting, Connected };

/// Address and transport of the game server.
struct ProtocolOptions {
  bool NoDelay = true;  ///< TCP: send small packets at once
  bool Probe = false;   ///< not used: the login itself switches to ENet if the server offers it
  corvane::ProtocolType ProtocolType = corvane::ProtocolType::TCP;
  std::string Host;
  std::int32_t Port = 0;
};

}  // namespace corvane
