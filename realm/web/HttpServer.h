#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace corvane::realm {

class Loop;

struct HttpRequest {
  std::string method;
  std::string path;  ///< decoded, without the query
  std::string query;
  std::vector<std::pair<std::string, std::string>> headers;
  std::string body;

  /// Empty when absent; the name in any letter case.
  std::string_view Header(std::string_view name) const;
  /// The fields of a form that was posted.
  std::vector<std::pair<std::string, std::string>> Form() const;
};

struct HttpReply {
  int status = 200;
  std::string body = {};
  std::vector<std::pair<std::string, std::string>> headers = {};

  // Faults to try a client with.
  double delaySeconds = 0;
  std::optional<std::size_t> cutAfter = {};  ///< hangs up after so many bytes of the body
};

/// A small web server on the loopback interface, for the realm and for tests of whatever uses the web.
/// GET answers ranges; connections are kept alive. Handlers run on the server's own thread.
class HttpServer {
 public:
  using Handler = std::function<HttpReply(const HttpRequest&)>;

  /// Port 0 takes a free one. Throws when the address is not this machine's own or the port is taken.
  explicit HttpServer(const std::string& address = "127.0.0.1", std::uint16_t port = 0);
  HttpServer(Loop& loop, const std::string& address, std::uint16_t port);
  ~HttpServer();

  /// "http://127.0.0.1:4321", without a slash at the end.
  const std::string& Root() const { return root_; }

  /// Answers every path that begins so; the longest beginning wins. What nobody handles is 404.
  void Handle(std::string path, Handler handler);
  /// Serves the files of a folder.
  void Serve(std::string path, std::filesystem::path folder);
  /// A file of a folder; 404 when there is none of that name inside it.
  static HttpReply File(const std::filesystem::path& folder, std::string_view name);

 private:
  struct State;
  std::unique_ptr<Loop> ownLoop_;
  std::shared_ptr<State> state_;
  std::string root_;
};

}  // namespace corvane::realm
