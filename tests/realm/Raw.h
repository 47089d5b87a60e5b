#pragma once

#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/time.h>

#include "net/Frames.h"
#include "protocol/base.h"
#include "realm/web/Sockets.h"

namespace corvane::realm {

inline Socket ConnectTo(const std::string& address, std::uint16_t port) {
  const sockaddr_in where = LoopbackAddress(address, port);
  Socket socket(::socket(AF_INET, SOCK_STREAM, 0));
  const timeval patience{5, 0};
  setsockopt(socket.Handle(), SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
  EXPECT_EQ(connect(socket.Handle(), reinterpret_cast<const sockaddr*>(&where), sizeof where), 0);
  return socket;
}

/// Sends the text at once and returns everything that the server sends until it hangs up.
inline std::string Talk(const std::string& address, std::uint16_t port, std::string_view text) {
  const Socket socket = ConnectTo(address, port);
  EXPECT_EQ(send(socket.Handle(), text.data(), text.size(), 0), static_cast<ssize_t>(text.size()));
  std::string answer;
  char part[4096];
  for (ssize_t count; (count = recv(socket.Handle(), part, sizeof part, 0)) > 0;)
    answer.append(part, static_cast<std::size_t>(count));
  return answer;
}

/// Speaks the game's protocol over TCP, one step at a time.
class RawClient {
 public:
  RawClient(const std::string& address, std::uint16_t port) : socket_(ConnectTo(address, port)) {}

  void Send(const QxNetMessageBase& message) {
    std::vector<std::uint8_t> frame;
    WriteFrame(message, frame);
    EXPECT_EQ(send(socket_.Handle(), frame.data(), frame.size(), MSG_NOSIGNAL), static_cast<ssize_t>(frame.size()));
  }

  /// Returns the next message, or null if the server hangs up or sends nothing for 5 seconds.
  std::unique_ptr<QxNetMessageBase> Next() {
    while (true) {
      if (auto message = cutter_.Next()) return message;
      std::uint8_t part[4096];
      const ssize_t count = recv(socket_.Handle(), part, sizeof part, 0);
      if (count <= 0) return nullptr;
      cutter_.Append({part, static_cast<std::size_t>(count)});
    }
  }

  /// Returns the next message of this class, or null. Messages before it are dropped.
  template <class Message>
  std::unique_ptr<Message> Await() {
    while (auto message = Next())
      if (auto* its = dynamic_cast<Message*>(message.get())) return std::unique_ptr<Message>((message.release(), its));
    return nullptr;
  }

  /// Sends a request and returns its answer. Messages before it are dropped.
  template <class Response = QxServerResponse>
  std::unique_ptr<Response> Ask(QxServerRequest& request) {
    request.requestId = ++lastId_;
    Send(request);
    while (auto message = Next()) {
      auto* response = dynamic_cast<Response*>(message.get());
      if (response && response->requestId == lastId_) return std::unique_ptr<Response>((message.release(), response));
    }
    return nullptr;
  }

 private:
  Socket socket_;
  FrameCutter cutter_{&MessageRegistry::ForClient};
  std::uint16_t lastId_ = 0;
};

}  // namespace corvane::realm
