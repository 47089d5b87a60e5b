#include "realm/web/Sockets.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

#include <array>
#include <system_error>

namespace corvane::realm {

sockaddr_in LoopbackAddress(const std::string& address, std::uint16_t port) {
  sockaddr_in result{};
  result.sin_family = AF_INET;
  result.sin_port = htons(port);
  if (inet_pton(AF_INET, address.c_str(), &result.sin_addr) != 1 || ntohl(result.sin_addr.s_addr) >> 24 != 127)
    throw ArgumentError("The realm can only listen on 127.x.x.x, not on \"" + address + "\".");
  return result;
}

Socket ListenTcp(const std::string& address, std::uint16_t port) {
  const sockaddr_in where = LoopbackAddress(address, port);
  Socket socket(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
  const int on = 1;
  setsockopt(socket.Handle(), SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  if (bind(socket.Handle(), reinterpret_cast<const sockaddr*>(&where), sizeof where) != 0 ||
      listen(socket.Handle(), SOMAXCONN) != 0) {
    if (errno == EADDRINUSE) throw PortTaken(address, port);
    throw std::system_error(errno, std::generic_category(), "Cannot listen on " + address);
  }
  return socket;
}

std::uint16_t PortOf(const Socket& socket) {
  sockaddr_in where{};
  socklen_t size = sizeof where;
  getsockname(socket.Handle(), reinterpret_cast<sockaddr*>(&where), &size);
  return ntohs(where.sin_port);
}

std::string PeerOf(int socket) {
  sockaddr_in address{};
  socklen_t size = sizeof address;
  char text[INET_ADDRSTRLEN] = "";
  if (getpeername(socket, reinterpret_cast<sockaddr*>(&address), &size) == 0)
    inet_ntop(AF_INET, &address.sin_addr, text, sizeof text);
  return text;
}

Socket Accept(const Socket& listener) {
  Socket socket(accept4(listener.Handle(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
  const int on = 1;
  if (socket) setsockopt(socket.Handle(), IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  return socket;
}

bool Stream::Receive(std::string& into) {
  std::array<char, 65536> part;
  while (true) {
    const ssize_t count = recv(Handle(), part.data(), part.size(), 0);
    if (count > 0)
      into.append(part.data(), static_cast<std::size_t>(count));
    else if (count == 0 || errno != EINTR)
      return count != 0 && (errno == EAGAIN || errno == EWOULDBLOCK);
  }
}

bool Stream::Flush() {
  while (sent_ < waiting_.size()) {
    const ssize_t count = send(Handle(), waiting_.data() + sent_, waiting_.size() - sent_, MSG_NOSIGNAL);
    if (count >= 0)
      sent_ += static_cast<std::size_t>(count);
    else if (errno != EINTR)
      return errno == EAGAIN || errno == EWOULDBLOCK;
  }
  waiting_.clear();
  sent_ = 0;
  return true;
}

}  // namespace corvane::realm
