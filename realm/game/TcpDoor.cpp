#include "realm/game/TcpDoor.h"

#include <poll.h>
#include <sys/socket.h>

#include "realm/web/Loop.h"

namespace corvane::realm {
namespace {

constexpr double patienceSeconds = 5;  // with a client that does not leave

}  // namespace

struct TcpDoor::TcpLink final : Link, std::enable_shared_from_this<TcpLink> {
  TcpLink(TcpDoor& door, Socket socket) : door(door), stream(std::move(socket)) {}

  void Send(std::span<const std::uint8_t> frame) override {
    if (ending) return;
    stream.Send({reinterpret_cast<const char*>(frame.data()), frame.size()});
    Flush();
  }

  /// Whoever closes a socket with unread bytes in it may take from the other side what was sent last. So only the way
  /// out is closed at first, and the rest when the client has left too.
  void HangUp() override {
    if (std::exchange(ending, true)) return;
    Flush();
    door.loop_.After(patienceSeconds, [weak = weak_from_this()] {
      if (const auto self = weak.lock()) self->door.Drop(self);
    });
  }

  void Flush() {
    gone = gone || !stream.Flush();
    if (ending && !stream.Waiting()) shutdown(stream.Handle(), SHUT_WR);
    const short events = static_cast<short>(POLLIN | (stream.Waiting() ? POLLOUT : 0));
    door.loop_.Watch(stream.Handle(), events, [self = shared_from_this()](short) { self->Serve(); });
  }

  void Serve() {
    std::string bytes;
    gone = !stream.Receive(bytes) || gone;
    const auto self = shared_from_this();
    if (!ending) {
      cutter.Append({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()});
      while (const auto message = ending ? nullptr : cutter.Next()) door.receiver_(self, *message);
    }
    if (gone || cutter.Lost())
      door.Drop(self);
    else
      Flush();
  }

  TcpDoor& door;
  Stream stream;
  bool ending = false;
  bool gone = false;
};

TcpDoor::TcpDoor(Loop& loop, const std::string& address, std::uint16_t port, Receiver receiver)
    : loop_(loop), listener_(ListenTcp(address, port)), receiver_(std::move(receiver)) {}

TcpDoor::~TcpDoor() {
  loop_.Forget(listener_.Handle());
  for (const auto& link : links_) loop_.Forget(link->stream.Handle());
}

void TcpDoor::Open() {
  loop_.Watch(listener_.Handle(), POLLIN, [this](short) {
    while (Socket socket = Accept(listener_)) {
      const auto link = std::make_shared<TcpLink>(*this, std::move(socket));
      links_.insert(link);
      link->Flush();
    }
  });
}

void TcpDoor::HangUp() {
  for (const auto& link : links_) link->HangUp();
}

void TcpDoor::Drop(const std::shared_ptr<TcpLink>& link) {
  loop_.Forget(link->stream.Handle());
  links_.erase(link);
}

}  // namespace corvane::realm
