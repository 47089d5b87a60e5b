#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace corvane::realm {

struct HttpRequest {
  std::string method;
  std::string path;  ///< decoded, without the query
  std::vector<std::pair<std::string, std::string>> headers;
  std::string body;
  std::string caller;  ///< the address from which it came

  /// Reads the lines above the body; throws FormatError for what is no request.
  static HttpRequest FromHead(std::string_view head);
  std::size_t BodySize() const;

  /// Empty when absent; the name in any letter case.
  std::string_view Header(std::string_view name) const;
  /// The fields of a form that was posted.
  std::vector<std::pair<std::string, std::string>> Form() const;
};

struct HttpReply {
  int status = 200;
  std::string body = {};
  std::vector<std::pair<std::string, std::string>> headers = {};

  /// Leaves of a whole body what a GET asked for: "bytes=5-", "bytes=5-9" or "bytes=-5".
  void CutRange(std::string_view asked);
  std::string Head() const;

  // Faults to try a client with.
  double delaySeconds = 0;
  std::optional<std::size_t> cutAfter = {};  ///< hangs up after so many bytes of the body
};

}  // namespace corvane::realm
