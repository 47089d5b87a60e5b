#pragma once

#include "realm/game/Link.h"
#include "realm/web/Door.h"

namespace corvane::realm {

/// Takes clients in over TCP. On the loop only, but for making it.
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
