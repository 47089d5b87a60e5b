#include "net/Sockets.h"

#include <fcntl.h>
#include <netdb.h>
#include <poll.h>

#include <condition_variable>
#include <mutex>
#include <system_error>
#include <thread>

#include "foundation/Errors.h"

namespace corvane {
namespace {

using std::chrono::milliseconds;

constexpr milliseconds Slice{50};  // longest time until a wait notices a stop request

std::string Reason(int error) { return std::generic_category().message(error); }

milliseconds Until(Deadline deadline) {
  return std::max(milliseconds(0), std::chrono::ceil<milliseconds>(deadline - std::chrono::steady_clock::now()));
}

struct Names {
  std::vector<SocketAddress> addresses;
  int error = 0;
};

Names Ask(const std::string& host, std::int32_t port, int family, int flags) {
  addrinfo hints{};
  hints.ai_family = family;
  hints.ai_socktype = SOCK_STREAM;
  hints.ai_flags = flags;
  addrinfo* found = nullptr;
  Names names;
  names.error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found);
  if (names.error) return names;
  for (const addrinfo* each = found; each; each = each->ai_next) {
    SocketAddress& address = names.addresses.emplace_back();
    std::memcpy(&address.storage, each->ai_addr, each->ai_addrlen);
    address.size = each->ai_addrlen;
  }
  freeaddrinfo(found);
  return names;
}

/// Returns 0 if connected, otherwise the error number.
int TryAddress(const SocketAddress& address, const Socket& socket, Deadline deadline, const std::stop_token& stop) {
  if (connect(socket.Handle(), reinterpret_cast<const sockaddr*>(&address.storage), address.size) == 0) return 0;
  if (errno != EINPROGRESS) return errno;
  while (!stop.stop_requested()) {
    pollfd ready{socket.Handle(), POLLOUT, 0};
    if (poll(&ready, 1, static_cast<int>(std::min(Slice, Until(deadline)).count())) > 0) {
      int error = 0;
      socklen_t size = sizeof error;
      getsockopt(socket.Handle(), SOL_SOCKET, SO_ERROR, &error, &size);
      return error;
    }
    if (Until(deadline) == milliseconds(0)) return ETIMEDOUT;
  }
  return ECANCELED;
}

}  // namespace

std::vector<SocketAddress> LookUp(const std::string& host, std::int32_t port, int family, Deadline deadline,
                                  std::stop_token stop) {
  Names names = Ask(host, port, family, AI_NUMERICHOST | AI_NUMERICSERV);
  if (names.error) {
    // The system's look-up cannot be interrupted. It runs in its own thread, which is abandoned if it hangs.
    struct Search {
      std::mutex lock;
      std::condition_variable_any done;
      std::optional<Names> names;
    };
    auto search = std::make_shared<Search>();
    std::thread([search, host, port, family] {
      Names found = Ask(host, port, family, AI_NUMERICSERV);
      const std::scoped_lock lock(search->lock);
      search->names = std::move(found);
      search->done.notify_all();
    }).detach();
    std::unique_lock lock(search->lock);
    if (!search->done.wait_until(lock, stop, deadline, [&] { return search->names.has_value(); }))
      throw Error("Timed out looking up " + host);
    names = std::move(*search->names);
  }
  if (names.error) throw Error(host + ": " + gai_strerror(names.error));
  return std::move(names.addresses);
}

Socket ConnectTo(const std::string& host, std::int32_t port, Deadline deadline, std::stop_token stop) {
  const auto addresses = LookUp(host, port, AF_UNSPEC, deadline, stop);
  int error = 0;
  for (std::size_t i = 0; i < addresses.size(); ++i) {
    Socket socket(::socket(addresses[i].storage.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    if (!socket) {
      error = errno;
      continue;
    }
    // Divide the remaining time, so that one silent address does not use it all.
    const Deadline share = In(Until(deadline) / (addresses.size() - i));
    error = TryAddress(addresses[i], socket, share, stop);
    if (!error) return socket;
  }
  throw Error(Reason(error));
}

}  // namespace corvane
