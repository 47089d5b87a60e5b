#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <stop_token>
#include <vector>

#include "foundation/Socket.h"

namespace corvane {

/// Sends and receives bytes over a TCP connection, on a worker thread.
class TcpLine {
 public:
  using Bytes = std::vector<std::uint8_t>;
  /// The callbacks run on the worker thread.
  struct User {
    /// Replaces the empty buffer with waiting data. Called after each wake-up and after received data.
    std::function<void(Bytes& empty)> takeOutgoing;
    /// Returns false to end the connection.
    std::function<bool(std::span<const std::uint8_t>)> receive;
  };

  TcpLine(Socket socket, bool noDelay, User user);
  /// Runs until the connection ends or the worker is asked to stop. Before a requested stop it sends the remaining
  /// data, as far as the other side accepts it at once.
  void Serve(const WakeUp& wakeUp, const std::stop_token& stop);

 private:
  bool Receive();  // false if the connection has ended
  void ReceiveRest();
  bool Write();    // false after an error; see `errno`
  bool Pending();  // true if data is waiting

  const Socket socket_;
  const User user_;
  Bytes incoming_ = Bytes(64 << 10);
  Bytes outgoing_;
  std::size_t written_ = 0;  // number of outgoing bytes already sent
};

}  // namespace corvane
