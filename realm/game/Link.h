#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>

#include "net/Frames.h"

namespace corvane::realm {

class Player;

/// A client's connection to the game server, whichever way it came.
class Link {
 public:
  virtual ~Link() = default;
  virtual void Send(std::span<const std::uint8_t> frame) = 0;
  /// Ends the connection once all that was sent has left.
  virtual void HangUp() = 0;

  FrameCutter cutter{&MessageRegistry::ForRealm};
  bool introduced = false;         ///< the connect message was accepted
  std::shared_ptr<Player> player;  ///< who has logged in here
};

/// Deals with what comes over the links.
using Receiver = std::function<void(const std::shared_ptr<Link>&, const QxNetMessageBase&)>;

}  // namespace corvane::realm
