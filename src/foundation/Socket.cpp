/*
 * Closes handles on destruction, keeps wake-up signals in an event counter, and rewrites IP
 * addresses in their usual form.
 */
#include "foundation/Socket.h"

#include <arpa/inet.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <system_error>

namespace corvane {

Socket::~Socket() {
  if (handle_ >= 0) close(handle_);
}

WakeUp::WakeUp() : event_(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {
  if (!event_) throw std::system_error(errno, std::generic_category(), "Too many open handles");
}

void WakeUp::Signal() const { eventfd_write(event_.Handle(), 1); }

// One read resets the counter, however many signals came before. Without a signal it returns at
// once, because the handle does not block.
void WakeUp::Clear() const {
  eventfd_t count;
  eventfd_read(event_.Handle(), &count);
}

// "0:0:0:0:0:0:0:1" gives "::1"; a host name gives an empty result.
std::optional<std::string> AsIpAddress(const std::string& text) {
  for (const int family : {AF_INET, AF_INET6}) {
    unsigned char bytes[16];
    char usual[INET6_ADDRSTRLEN];
    if (inet_pton(family, text.c_str(), bytes) == 1) return inet_ntop(family, bytes, usual, sizeof usual);
  }
  return std::nullopt;
}

}  // namespace corvane
