#pragma once

#include <netinet/in.h>

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/Errors.h"
#include "foundation/Socket.h"

namespace corvane::realm {

/// Thrown if another program uses the port.
class PortTaken : public Error {
 public:
  PortTaken(const std::string& address, std::uint16_t port)
      : Error("The port " + address + ":" + std::to_string(port) + " is already in use.") {}
};

/// Throws ArgumentError if the address is not 127.x.x.x.
sockaddr_in LoopbackAddress(const std::string& address, std::uint16_t port);

/// Throws PortTaken if the port is in use.
Socket ListenTcp(const std::string& address, std::uint16_t port);
std::uint16_t PortOf(const Socket& socket);
/// Returns the address of the other side.
std::string PeerOf(int socket);
/// Returns the next connection as a non-blocking socket, or an empty one.
Socket Accept(const Socket& listener);

/// A non-blocking TCP connection. Data waits until the socket accepts it.
class Stream {
 public:
  explicit Stream(Socket socket) : socket_(std::move(socket)) {}
  int Handle() const { return socket_.Handle(); }

  /// Appends received data. Returns false if the other side has disconnected.
  bool Receive(std::string& into);
  void Send(std::string_view bytes) { waiting_.append(bytes); }
  /// Sends as much as the socket accepts. Returns false if the other side has disconnected.
  bool Flush();
  bool Waiting() const { return !waiting_.empty(); }

 private:
  Socket socket_;
  std::string waiting_;
  std::size_t sent_ = 0;  // sent bytes of the waiting data
};

}  // namespace corvane::realm
