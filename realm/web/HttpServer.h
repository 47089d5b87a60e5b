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

/// A small web server on the loopback interface, for the realm and for tests. It supports ranges and persistent
/// connections. Handlers run on the server's thread.
class HttpServer {
 public:
  using Handler = std::function<HttpReply(const HttpRequest&)>;

  /// Port 0 selects a free port. Throws if the address is not a loopback address or the port is in use.
  explicit HttpServer(const std::string& address = "127.0.0.1", std::uint16_t port = 0);
  HttpServer(Loop& loop, const std::string& address, std::uint16_t port);
  ~HttpServer();

  /// For example "http://127.0.0.1:4321", without a slash at the end.
  const std::string& Root() const { return root_; }

  /// Handles all paths that start with `path`. The longest match wins. Other paths return 404.
  void Handle(std::string path, Handler handler);
  /// Serves the files of a folder.
  void Serve(std::string path, std::filesystem::path folder);
  /// Returns a file of the folder, or 404.
  static HttpReply File(const std::filesystem::path& folder, std::string_view name);

 private:
  struct State;
  std::unique_ptr<Loop> ownLoop_;
  std::shared_ptr<State> state_;
  std::string root_;
};

}  // namespace corvane::realm
