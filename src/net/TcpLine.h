#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <stop_token>
#include <vector>

#include "foundation/Socket.h"

namespace corvane {

/// Carries bytes both ways over a TCP connection, for a worker.
class TcpLine {
 public:
  using Bytes = std::vector<std::uint8_t>;
  /// Who uses the line. Both are called on the worker.
  struct User {
    /// Gives what waits to be sent for an empty one. Asked again whenever the wake-up is signalled or bytes have come.
    std::function<void(Bytes& empty)> takeOutgoing;
    /// False when the connection shall end.
    std::function<bool(std::span<const std::uint8_t>)> receive;
  };

  TcpLine(Socket socket, bool noDelay, User user);
  /// Until the other side has gone or the worker is asked to stop. It then still sends what it was given, as far as the
  /// other side takes it at once.
  void Serve(const WakeUp& wakeUp, const std::stop_token& stop);

 private:
  bool Receive();  // false when the connection is over
  void ReceiveRest();
  bool Write();    // false when the socket refuses; `errno` says why
  bool Pending();  // whether something waits to be written

  const Socket socket_;
  const User user_;
  Bytes incoming_ = Bytes(64 << 10);
  Bytes outgoing_;
  std::size_t written_ = 0;  // of the outgoing bytes
};

}  // namespace corvane
