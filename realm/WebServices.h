#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/Json.h"
#include "realm/game/Players.h"
#include "realm/web/HttpServer.h"

namespace corvane::realm {

/// Web services of the realm: game launch, content bundles, replays, and a target for logs, telemetry and tracking.
/// Only for the loop's thread, except for the constructor.
class WebServices {
 public:
  WebServices(Loop& loop, Players& players, std::string address, std::uint16_t port, std::filesystem::path content,
              std::filesystem::path replays);

  const std::string& Root() const { return server_.Root(); }

  /// Can change every launch reply.
  std::function<void(JsonObject& reply)> editLaunch;
  /// Launches and content whose path contains this text are late.
  struct {
    std::string path;
    double seconds = 0;
  } late;
  /// Paths and bodies of posted data, oldest first.
  std::vector<std::pair<std::string, std::string>> posted;
  /// The number of next replay requests that fail.
  int replayFaults = 0;

 private:
  JsonObject Launch(const HttpRequest& request);
  HttpReply Replay(const HttpRequest& request);

  Players& players_;
  std::string address_;
  std::filesystem::path replays_;  // a folder
  HttpServer server_;
};

}  // namespace corvane::realm
