#pragma once

#include "realm/game/Link.h"
#include "realm/web/Door.h"

namespace corvane::realm {

/// Accepts clients over TCP. Only for the loop's thread, except for the constructor.
class TcpDoor {
 public:
  TcpDoor(Loop& loop, const std::string& address, std::uint16_t port, Receiver receiver);
  void Open() { door_.Open(); }
  void HangUp() { door_.SeeAllOut(); }

 private:
  struct TcpLink;

  Receiver receiver_;
  Door door_;
};

}  // namespace corvane::realm
