/*
 * Provides a TCP server that runs on the test's own thread, and a loop that waits for a condition
 * while something else is driven. A test connects a client to Port(), calls Accept, and then
 * exchanges messages until HangUp. Received bytes pass through a FrameCutter, so Receive returns
 * whole messages however they arrive. Waits are limited, so a missing message fails a test instead
 * of blocking it.
 */
#pragma once

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <poll.h>

#include <chrono>
#include <functional>
#include <memory>
#include <span>
#include <thread>

#include "engine/Driver.h"
#include "net/Frames.h"
#include "net/Sockets.h"

namespace corvane {

/// Runs `meanwhile` until the condition is true. Returns false after 5 seconds.
inline bool WaitUntil(
    const std::function<bool()>& condition, const std::function<void()>& meanwhile = [] {}) {
  const Deadline end = In(std::chrono::seconds(5));
  // The condition is checked before the time, so a result from the last round still counts.
  while (!condition()) {
    if (std::chrono::steady_clock::now() > end) return false;
    meanwhile();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return true;
}

/// A game server on the test's own thread that sends and receives only what the test wants.
class Peer {
 public:
  Peer() : listener_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    // The port in the address is zero, so the system picks a free one, which getsockname reads
    // back. Once the socket listens, clients can connect before Accept is called, as a single
    // thread needs.
    if (bind(listener_.Handle(), reinterpret_cast<sockaddr*>(&address), size) != 0 ||
        listen(listener_.Handle(), 4) != 0)
      throw std::runtime_error("No port for the test");
    getsockname(listener_.Handle(), reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
  }

  std::int32_t Port() const { return port_; }

  /// Accepts the next connection, which replaces the last one.
  void Accept() {
    ASSERT_TRUE(Readable(listener_));
    connection_ = Socket(accept(listener_.Handle(), nullptr, nullptr));
    // Drops the rest of a message that the last connection may have left unfinished.
    cutter_.Reset();
  }
  void HangUp() { connection_ = Socket(); }
  // Leaves an accepted connection open, and Port() keeps its value.
  void StopListening() { listener_ = Socket(); }

  void Send(std::span<const std::uint8_t> bytes) {
    // Without MSG_NOSIGNAL, sending to a closed connection would end the whole test program by a
    // signal.
    ASSERT_EQ(send(connection_.Handle(), bytes.data(), bytes.size(), MSG_NOSIGNAL), std::ssize(bytes));
  }
  void Send(const QxNetMessageBase& message) {
    std::vector<std::uint8_t> frame;
    WriteFrame(message, frame);
    Send(frame);
  }

  /// Returns the next message. Null if the connection has ended or nothing arrives.
  std::unique_ptr<QxNetMessageBase> Receive() {
    while (true) {
      // One recv can bring several messages, so those already here are returned before waiting for
      // more bytes.
      if (auto message = cutter_.Next()) return message;
      std::vector<std::uint8_t> bytes(64 << 10);
      if (!Readable(connection_)) return nullptr;
      const auto size = recv(connection_.Handle(), bytes.data(), bytes.size(), 0);
      // Zero means that the client has closed the connection, a negative value is an error.
      if (size <= 0) return nullptr;
      cutter_.Append(std::span(bytes).first(static_cast<std::size_t>(size)));
    }
  }
  template <class Message>
  Message Receive() {
    const auto message = Receive();
    // The message is used up even if it has the wrong class; the test then fails but continues
    // with a default one.
    if (const auto* wanted = dynamic_cast<const Message*>(message.get())) return *wanted;
    ADD_FAILURE() << "Expected " << Message().QualifiedName() << ", got "
                  << (message ? message->QualifiedName() : "nothing");
    return {};
  }

 private:
  static bool Readable(const Socket& socket) {
    pollfd ready{socket.Handle(), POLLIN, 0};
    return poll(&ready, 1, 2000) > 0;
  }

  Socket listener_, connection_;
  std::int32_t port_;
  // Knows the messages that a server receives, while the client's own cutter uses ForClient.
  FrameCutter cutter_{MessageRegistry::ForRealm};
};

}  // namespace corvane
