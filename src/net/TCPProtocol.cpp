#include "net/TCPProtocol.h"

#include <netinet/tcp.h>
#include <poll.h>

#include <system_error>

#include "foundation/Errors.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

constexpr std::chrono::seconds SendTime{5};  // without any progress, after which the other side counts as gone

void Set(const Socket& socket, int level, int option, int value = 1) {
  setsockopt(socket.Handle(), level, option, &value, sizeof value);
}

/// Where packets vanish silently, only the system can tell that nobody confirms them.
void WatchOverLine(const Socket& socket) {
  Set(socket, SOL_SOCKET, SO_KEEPALIVE);
  Set(socket, IPPROTO_TCP, TCP_KEEPIDLE, 10);  // seconds
  Set(socket, IPPROTO_TCP, TCP_KEEPINTVL, 5);
  Set(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, 20'000);  // milliseconds
}

bool WouldBlock() { return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR; }

LogData LastError() { return {{"exception", std::generic_category().message(errno)}}; }

}  // namespace

void TCPProtocol::Run(std::stop_token stop) {
  Socket socket;
  try {
    socket = ConnectTo(options_.Host, options_.Port, In(ConnectTime), stop);
  } catch (const Error& error) {
    if (!stop.stop_requested()) Logger::Warning(std::string("Unable to connect socket synchronously: ") + error.what());
    return;
  }
  WatchOverLine(socket);
  if (options_.NoDelay) Set(socket, IPPROTO_TCP, TCP_NODELAY);
  Connected();

  Deadline stuck = In(SendTime);
  while (!stop.stop_requested()) {
    const bool pending = Pending();
    pollfd ready[] = {{socket.Handle(), static_cast<short>(pending ? POLLIN | POLLOUT : POLLIN), 0},
                      {wakeUp_.Handle(), POLLIN, 0}};
    poll(ready, std::size(ready), pending ? 1000 : -1);
    if (ready[1].revents) wakeUp_.Clear();
    if ((ready[0].revents & ~POLLOUT) && !Receive(socket)) return;
    if (!pending || (ready[0].revents & POLLOUT)) stuck = In(SendTime);
    if (std::chrono::steady_clock::now() > stuck)
      errno = ETIMEDOUT;
    else if (!(ready[0].revents & POLLOUT) || Write(socket))
      continue;

    Logger::Error("Failed to write to socket.", Logger::LocalAndRemote, LastError());
    return ReceiveRest(socket);
  }

  // The last words.
  const Deadline end = In(ClosingTime);
  while (Pending() && std::chrono::steady_clock::now() < end) {
    pollfd ready{socket.Handle(), POLLOUT, 0};
    if (poll(&ready, 1, 50) > 0 && !Write(socket)) return;
  }
}

bool TCPProtocol::Pending() {
  if (written_ < outgoing_.bytes.size()) return true;
  outgoing_.Clear();
  written_ = 0;
  TakeOutgoing(outgoing_);
  return !outgoing_.bytes.empty();
}

bool TCPProtocol::Write(const Socket& socket) {
  const auto written =
      send(socket.Handle(), outgoing_.bytes.data() + written_, outgoing_.bytes.size() - written_, MSG_NOSIGNAL);
  if (written < 0) return WouldBlock();
  written_ += static_cast<std::size_t>(written);
  return true;
}

bool TCPProtocol::Receive(const Socket& socket) {
  const auto size = recv(socket.Handle(), incoming_.data(), incoming_.size(), 0);
  if (size < 0 && WouldBlock()) return true;
  if (size <= 0) {
    Logger::Log("Disconnecting from NetSocket OnReceivedBytes - Empty Data Received", Logger::LocalOnly,
                size < 0 ? LastError() : LogData());
    return false;
  }
  cutter_.Append(std::span(incoming_).first(static_cast<std::size_t>(size)));
  while (auto message = cutter_.Next()) Received(std::move(message));
  return !cutter_.Lost();
}

// What the other side said before it went still counts: often it is the reason.
void TCPProtocol::ReceiveRest(const Socket& socket) {
  pollfd ready{socket.Handle(), POLLIN, 0};
  while (poll(&ready, 1, 0) > 0 && Receive(socket)) {
  }
}

}  // namespace corvane
