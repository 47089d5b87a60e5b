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
  std::string caller;  ///< address of the client

  /// Parses everything before the body. Throws FormatError if it is invalid.
  static HttpRequest FromHead(std::string_view head);
  std::size_t BodySize() const;

  /// Returns an empty text if the header is missing. Ignores letter case.
  std::string_view Header(std::string_view name) const;
  /// Returns the fields of a posted form.
  std::vector<std::pair<std::string, std::string>> Form() const;
};

struct HttpReply {
  int status = 200;
  std::string body = {};
  std::vector<std::pair<std::string, std::string>> headers = {};

  /// Reduces the body to the requested range: "bytes=5-", "bytes=5-9" or "bytes=-5".
  void CutRange(std::string_view asked);
  std::string Head() const;

  // Faults for tests of clients.
  double delaySeconds = 0;
  std::optional<std::size_t> cutAfter = {};  ///< closes the connection after this number of bytes of the body
};

}  // namespace corvane::realm
