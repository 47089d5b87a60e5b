/*
 * Runs one TCP connection in a single poll loop. Serve asks Pending for outgoing bytes, waits for
 * the socket or a wake-up, hands received bytes to the user through Receive and sends with Write.
 * Pending fetches new data only after the old buffer is fully sent, so bytes keep their order. A
 * requested stop leads to a short final sending phase, a write failure to reading what has already
 * arrived.
 */
#include "net/TcpLine.h"

#include <netinet/tcp.h>
#include <poll.h>

#include <system_error>

#include "foundation/Logger.h"
#include "net/Sockets.h"

namespace corvane {
namespace {

constexpr std::chrono::seconds SendTime{5};  // connection counts as lost after this time without progress

void Set(const Socket& socket, int level, int option, int value = 1) {
  setsockopt(socket.Handle(), level, option, &value, sizeof value);
}

/// Lets the system detect a connection whose packets are silently lost.
void WatchOver(const Socket& socket) {
  Set(socket, SOL_SOCKET, SO_KEEPALIVE);
  Set(socket, IPPROTO_TCP, TCP_KEEPIDLE, 10);  // seconds
  Set(socket, IPPROTO_TCP, TCP_KEEPINTVL, 5);
  // Also decides when unanswered keepalive probes end the connection, so no probe count is set.
  Set(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, 20'000);  // milliseconds
}

bool WouldBlock() { return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR; }

LogData LastError() { return {{"exception", std::generic_category().message(errno)}}; }

}  // namespace

TcpLine::TcpLine(Socket socket, bool noDelay, User user) : socket_(std::move(socket)), user_(std::move(user)) {
  WatchOver(socket_);
  if (noDelay) Set(socket_, IPPROTO_TCP, TCP_NODELAY);
}

void TcpLine::Serve(const WakeUp& wakeUp, const std::stop_token& stop) {
  Deadline stuck = In(SendTime);
  while (!stop.stop_requested()) {
    const bool pending = Pending();
    pollfd ready[] = {{socket_.Handle(), static_cast<short>(pending ? POLLIN | POLLOUT : POLLIN), 0},
                      {wakeUp.Handle(), POLLIN, 0}};
    // With pending data the wait ends after a second, because a peer that accepts nothing causes
    // no event and the deadline must still be checked.
    poll(ready, std::size(ready), pending ? 1000 : -1);
    // Clearing comes before the next call of Pending, so data added meanwhile is either fetched
    // there or signals again.
    if (ready[1].revents) wakeUp.Clear();
    if ((ready[0].revents & ~POLLOUT) && !Receive()) return;
    if (!pending || (ready[0].revents & POLLOUT)) stuck = In(SendTime);
    if (std::chrono::steady_clock::now() > stuck)
      errno = ETIMEDOUT;
    else if (!(ready[0].revents & POLLOUT) || Write())
      continue;

    Logger::Error("Failed to write to socket.", Logger::LocalAndRemote, LastError());
    return ReceiveRest();
  }

  const Deadline end = In(ClosingTime);
  while (Pending() && std::chrono::steady_clock::now() < end) {
    pollfd ready{socket_.Handle(), POLLOUT, 0};
    if (poll(&ready, 1, 50) > 0 && !Write()) return;
  }
}

bool TcpLine::Pending() {
  if (written_ < outgoing_.size()) return true;
  outgoing_.clear();
  written_ = 0;
  user_.takeOutgoing(outgoing_);
  return !outgoing_.empty();
}

bool TcpLine::Write() {
  // May send only a part: if 60 of 100 bytes are sent, written_ becomes 60 and the next call sends
  // the other 40. MSG_NOSIGNAL turns a closed connection into an error instead of a signal that
  // ends the process.
  const auto written = send(socket_.Handle(), outgoing_.data() + written_, outgoing_.size() - written_, MSG_NOSIGNAL);
  if (written < 0) return WouldBlock();
  written_ += static_cast<std::size_t>(written);
  return true;
}

bool TcpLine::Receive() {
  const auto size = recv(socket_.Handle(), incoming_.data(), incoming_.size(), 0);
  if (size < 0 && WouldBlock()) return true;
  if (size <= 0) {
    Logger::Log("Disconnecting from NetSocket OnReceivedBytes - Empty Data Received", Logger::LocalOnly,
                size < 0 ? LastError() : LogData());
    return false;
  }
  return user_.receive(std::span(incoming_).first(static_cast<std::size_t>(size)));
}

// Data received before the other side closed is still valid and often contains the reason.
void TcpLine::ReceiveRest() {
  pollfd ready{socket_.Handle(), POLLIN, 0};
  while (poll(&ready, 1, 0) > 0 && Receive()) {
  }
}

}  // namespace corvane
