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
  std::string address;  ///< https; plain http only towards this machine itself
  std::vector<std::pair<std::string, std::string>> headers;
  std::vector<std::pair<std::string, std::string>> form;  ///< sent as a form when not empty
  std::string body;
  double timeoutSeconds = 30;  ///< for the whole request; 0: as long as something arrives
  std::uint64_t resumeFrom =
      0;                       ///< ask only for the bytes from here on; a server that cannot sends all, with status 200
  std::int32_t redirects = 5;  ///< followed at most, and never to plain http
  std::uint64_t largestBody = 4u << 20;  ///< a longer reply is refused
};

struct WebReply {
  int status = 0;     ///< of HTTP; 0 when no whole answer came
  std::string error;  ///< why none came: no connection, time-out, aborted; names neither address nor data
  std::string body;   ///< also the part that had arrived when a download broke off
  std::vector<std::pair<std::string, std::string>> headers;

  bool NetworkError() const { return status == 0; }
  bool Succeeded() const { return status >= 200 && status < 300; }
};

/// A request under way. Copies share it; it goes on when all have gone.
class WebCall {
 public:
  const Answer<WebReply>& Reply() const { return reply_; }  ///< `co_await call.Reply().Arrived()`
  float Progress() const;                                   ///< of the download, 0 to 1
  std::uint64_t BytesReceived() const;
  void Abort();

  struct State;

 private:
  friend class Web;
  std::shared_ptr<State> state_;
  Answer<WebReply> reply_;
};

/// Web requests on a worker thread; replies arrive on the main thread. Certificates are checked. Bodies and addresses
/// are never logged.
class Web {
 public:
  static WebCall Send(WebRequest request);
  static WebCall Send(WebRequest request, std::function<void(const WebReply&)> whenDone);
};

/// A text as a part of an address: "a b" is "a%20b".
std::string Escaped(std::string_view text);

}  // namespace engine
