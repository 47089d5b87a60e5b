#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>

#include "net/Frames.h"

namespace corvane::realm {

class Player;

/// A client's connection to the game server, over TCP or ENet.
class Link {
 public:
  virtual ~Link() = default;
  virtual void Send(std::span<const std::uint8_t> frame) = 0;
  /// Closes the connection after all data was sent.
  virtual void HangUp() = 0;

  FrameCutter cutter{&MessageRegistry::ForRealm};
  bool introduced = false;         ///< the connect message was accepted
  std::shared_ptr<Player> player;  ///< the player who is logged in on this connection
};

/// Handles messages from clients.
using Receiver = std::function<void(const std::shared_ptr<Link>&, const QxNetMessageBase&)>;

}  // namespace corvane::realm
