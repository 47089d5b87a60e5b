#pragma once

#include <memory>
#include <string>

#include "realm/game/Link.h"

namespace corvane::realm {

class Loop;

/// Takes clients in over ENet. On the loop only, but for making it.
class EnetDoor {
 public:
  /// Throws PortTaken.
  EnetDoor(Loop& loop, const std::string& address, std::uint16_t port, Receiver receiver);
  ~EnetDoor();
  void Open();
  void HangUp();

 private:
  struct State;
  std::shared_ptr<State> state_;
};

}  // namespace corvane::realm
