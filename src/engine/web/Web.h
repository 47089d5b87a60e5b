#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/Routine.h"

namespace engine {

struct WebRequest {
  enum class Method : std::uint8_t { Get, Post, Put };
  Method method = Method::Get;
  std::string address;  ///< must use https, except for this machine
  std::vector<std::pair<std::string, std::string>> headers;
  std::vector<std::pair<std::string, std::string>> form;  ///< sent as a form if not empty
  std::string body;
  double timeoutSeconds = 30;    ///< for the whole request; 0 has no limit while data arrives
  std::uint64_t resumeFrom = 0;  ///< first byte to request; servers without support send everything with status 200
  std::int32_t redirects = 5;    ///< limit; never to plain http
  std::uint64_t largestBody = 4u << 20;  ///< larger replies are errors
};

struct WebReply {
  int status = 0;     ///< HTTP status; 0 if the answer is incomplete
  std::string error;  ///< reason for a missing answer, without address or data
  std::string body;   ///< also contains the received part of an interrupted download
  std::vector<std::pair<std::string, std::string>> headers;

  bool NetworkError() const { return status == 0; }
  bool Succeeded() const { return status >= 200 && status < 300; }
};

/// A running request. Copies share it. It continues without them.
class WebCall {
 public:
  const Answer<WebReply>& Reply() const { return reply_; }  ///< `co_await call.Reply().Arrived()`
  float Progress() const;                                   ///< progress of the download from 0 to 1
  std::uint64_t BytesReceived() const;
  void Abort();

  struct State;

 private:
  friend class Web;
  std::shared_ptr<State> state_;
  Answer<WebReply> reply_;
};

/// Web requests on a worker thread. Replies arrive on the main thread. Certificates are checked. Bodies and addresses
/// are never logged.
class Web {
 public:
  static WebCall Send(WebRequest request);
  static WebCall Send(WebRequest request, std::function<void(const WebReply&)> whenDone);
};

/// Escapes a text for an address: "a b" becomes "a%20b".
std::string Escaped(std::string_view text);

}  // namespace engine
