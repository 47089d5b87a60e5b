#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "realm/web/Http.h"

namespace corvane::realm {

class Loop;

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
