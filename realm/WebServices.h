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

/// What the realm answers over the web: the game launch, content bundles, replays, and a place to post to for logs,
/// telemetry and tracking. On the loop only, but for making it.
class WebServices {
 public:
  WebServices(Loop& loop, Players& players, std::string address, std::uint16_t port, std::filesystem::path content,
              std::filesystem::path replays);

  const std::string& Root() const { return server_.Root(); }

  /// The last word on every launch reply.
  std::function<void(JsonObject& reply)> editLaunch;
  /// Paths and bodies of what was posted, oldest first.
  std::vector<std::pair<std::string, std::string>> posted;
  /// How many of the next requests for replays fail.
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
