#pragma once

#include <memory>
#include <set>
#include <string>

#include "realm/game/Link.h"
#include "realm/web/Sockets.h"

namespace corvane::realm {

class Loop;

/// Takes clients in over TCP. On the loop only, but for making it.
class TcpDoor {
 public:
  TcpDoor(Loop& loop, const std::string& address, std::uint16_t port, Receiver receiver);
  ~TcpDoor();
  void Open();
  void HangUp();

 private:
  struct TcpLink;
  void Drop(const std::shared_ptr<TcpLink>& link);

  Loop& loop_;
  Socket listener_;
  Receiver receiver_;
  std::set<std::shared_ptr<TcpLink>> links_;
};

}  // namespace corvane::realm
