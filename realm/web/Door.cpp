#include "realm/web/Door.h"

#include <poll.h>
#include <sys/socket.h>

#include "realm/web/Loop.h"

namespace corvane::realm {
namespace {

constexpr double patienceSeconds = 5;  // time given to a client to disconnect

}  // namespace

void Door::Caller::Say(std::string_view bytes) {
  if (leaving_) return;
  stream_.Send(bytes);
  Flush();
}

/// Closing a socket with unread data can destroy data that the other side has not received yet. So only the sending
/// side is closed first, and the rest after the client has disconnected.
void Door::Caller::SeeOut() {
  if (std::exchange(leaving_, true)) return;
  Flush();
  door_.loop_.After(patienceSeconds, [weak = weak_from_this()] {
    if (const auto self = weak.lock()) self->door_.Drop(self);
  });
}

void Door::Caller::Flush() {
  gone_ = gone_ || !stream_.Flush();
  if (leaving_ && !stream_.Waiting()) shutdown(stream_.Handle(), SHUT_WR);
  const short events = static_cast<short>(POLLIN | (stream_.Waiting() ? POLLOUT : 0));
  door_.loop_.Watch(stream_.Handle(), events, [self = shared_from_this()](short) { self->Serve(); });
}

void Door::Caller::Serve() {
  std::string bytes;
  gone_ = !stream_.Receive(bytes) || gone_;
  const bool goesOn = leaving_ || bytes.empty() || Hear(bytes);
  if (gone_ || !goesOn)
    door_.Drop(shared_from_this());
  else
    Flush();
}

Door::Door(Loop& loop, const std::string& address, std::uint16_t port, Welcome welcome)
    : loop_(loop), listener_(ListenTcp(address, port)), welcome_(std::move(welcome)) {}

Door::~Door() {
  loop_.Forget(listener_.Handle());
  for (const auto& caller : callers_) loop_.Forget(caller->stream_.Handle());
}

void Door::Open() {
  loop_.Watch(listener_.Handle(), POLLIN, [this](short) {
    while (Socket socket = Accept(listener_)) {
      const auto caller = welcome_(*this, std::move(socket));
      callers_.insert(caller);
      caller->Flush();
    }
  });
}

void Door::SeeAllOut() {
  for (const auto& caller : callers_) caller->SeeOut();
}

void Door::Drop(const std::shared_ptr<Caller>& caller) {
  loop_.Forget(caller->stream_.Handle());
  if (callers_.erase(caller) > 0) caller->Left();
}

}  // namespace corvane::realm
