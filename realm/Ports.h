#pragma once

#include <cstdint>

namespace corvane::realm {

constexpr std::uint16_t GamePort = 9001;   ///< TCP and, for ENet, UDP
constexpr std::uint16_t ProbePort = 9002;  ///< only accepts connections
constexpr std::uint16_t ChatPort = 5222;
constexpr std::uint16_t WebPort = 7888;

}  // namespace corvane::realm
