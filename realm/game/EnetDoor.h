#pragma once

#include <memory>
#include <string>

#include "realm/game/Link.h"

namespace corvane::realm {

class Loop;

/// Accepts clients over ENet. Only for the loop's thread, except for the constructor.
class EnetDoor {
 public:
  /// Throws PortTaken if the port is in use.
  EnetDoor(Loop& loop, const std::string& address, std::uint16_t port, Receiver receiver);
  ~EnetDoor();
  void Open();
  void HangUp();

 private:
  struct State;
  std::shared_ptr<State> state_;
};

}  // namespace corvane::realm
