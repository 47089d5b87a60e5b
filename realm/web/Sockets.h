#pragma once

#include <netinet/in.h>

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/Errors.h"
#include "foundation/Socket.h"

namespace corvane::realm {

/// Somebody else listens there already.
class PortTaken : public Error {
 public:
  PortTaken(const std::string& address, std::uint16_t port)
      : Error("The port " + address + ":" + std::to_string(port) + " is already in use.") {}
};

/// Throws ArgumentError unless the address is one of this machine's own, 127.x.x.x.
sockaddr_in LoopbackAddress(const std::string& address, std::uint16_t port);

/// Throws PortTaken.
Socket ListenTcp(const std::string& address, std::uint16_t port);
std::uint16_t PortOf(const Socket& socket);
/// The address of whoever is at its other end.
std::string PeerOf(int socket);
/// The next connection, set not to block; none when nobody waits.
Socket Accept(const Socket& listener);

/// A TCP connection that never blocks: what the socket does not take yet waits.
class Stream {
 public:
  explicit Stream(Socket socket) : socket_(std::move(socket)) {}
  int Handle() const { return socket_.Handle(); }

  /// Appends what has arrived; false once the other side has gone.
  bool Receive(std::string& into);
  void Send(std::string_view bytes) { waiting_.append(bytes); }
  /// Writes what the socket takes; false once the other side has gone.
  bool Flush();
  bool Waiting() const { return !waiting_.empty(); }

 private:
  Socket socket_;
  std::string waiting_;
  std::size_t sent_ = 0;  // of what waits
};

}  // namespace corvane::realm
