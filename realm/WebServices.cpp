#include "realm/WebServices.h"

#include "engine/files/Files.h"
#include "foundation/TimeTools.h"
#include "realm/Ports.h"

namespace corvane::realm {
namespace {

constexpr std::size_t maxPosted = 10'000;

std::string FieldOf(const HttpRequest& request, std::string_view name) {
  for (const auto& [key, value] : request.Form())
    if (key == name) return value;
  return {};
}

/// Reads the device from {"identity":[{"channel":"tmp","id":"..."}]}.
std::string DeviceOf(const HttpRequest& request) {
  const JsonObject user = JsonObject::Parse(FieldOf(request, "userInfo"));
  return user.At("identity").AsArray()->At(0).AsObject()->Get<std::string>("id");
}

/// Files with news that the client shows, in one text for all languages.
constexpr std::pair<std::string_view, const char*> news[] = {
    {"devnotes_version.txt", "1"},
    {"devnotes.txt",
     "<b>Welcome!</b>\nThis realm is yours alone: try everything.\n\n"
     "<b>Willkommen!</b>\nDiese Welt gehört dir allein: Probier alles aus."}};

/// Clients ask for platform/version/bundle. Here, all platforms and versions have the same content. The name of the
/// platform stands for the list of bundles.
std::string_view ContentFile(std::string_view path) {
  const auto next = [&path] {
    const std::string_view part = path.substr(0, path.find('/'));
    path.remove_prefix(std::min(part.size() + 1, path.size()));
    return part;
  };
  const std::string_view platform = next();
  next();
  return path == platform ? "AssetBundleManifest" : path;
}

}  // namespace

WebServices::WebServices(Loop& loop, Players& players, std::string address, std::uint16_t port,
                         std::filesystem::path content, std::filesystem::path replays)
    : players_(players), address_(std::move(address)), replays_(std::move(replays)), server_(loop, address_, port) {
  server_.Handle("/", [this](const HttpRequest& request) {
    if (request.method != "POST") return HttpReply{404};
    if (posted.size() == maxPosted) posted.erase(posted.begin(), posted.begin() + maxPosted / 2);
    // The tracking service has a single page. A header names the function.
    posted.emplace_back(request.path + std::string(request.Header("server-method")), request.body);
    return HttpReply{200, "{\"response\":\"ok\"}"};
  });
  const auto handle = [this](const char* path, std::function<HttpReply(const HttpRequest&)> answer) {
    server_.Handle(path, [this, answer = std::move(answer)](const HttpRequest& request) {
      HttpReply reply = answer(request);
      if (request.path.find(late.path) != std::string::npos) reply.delaySeconds = late.seconds;
      return reply;
    });
  };
  handle("/launch/", [this](const HttpRequest& request) {
    return HttpReply{200, Launch(request).ToJson(), {{"Content-Type", "application/json"}}};
  });
  server_.Handle("/address", [](const HttpRequest& request) { return HttpReply{200, request.caller}; });
  server_.Handle("/pages/", [](const HttpRequest&) {
    return HttpReply{200,
                     "<h1>Corvane</h1>The game has its pages for players here. This realm has none.",
                     {{"Content-Type", "text/html"}}};
  });
  server_.Handle("/replays/", [this](const HttpRequest& request) { return Replay(request); });
  handle("/content/", [content = std::move(content)](const HttpRequest& request) {
    const std::string_view file = ContentFile(std::string_view(request.path).substr(9));
    for (const auto& [name, text] : news)
      if (file == name) return HttpReply{200, text};
    return content.empty() ? HttpReply{404} : HttpServer::File(content, file);
  });
}

JsonObject WebServices::Launch(const HttpRequest& request) {
  Player& player = players_.OfDevice(DeviceOf(request), FieldOf(request, "systemLanguage"));
  const std::string token = FieldOf(request, "accessToken");
  if (token.empty() || token != player.accessToken) player.accessToken = QxGukey::NewRandom().ToString();
  if (player.chatPassword.empty()) player.chatPassword = QxGukey::NewRandom().ToString();

  const std::string build = FieldOf(request, "clientVersion");
  const JsonObject variables{
      {build + ":manifestVersion", "current"},
      {build + ":assetBundleVersion", 1},
      {"gameServerLatencyProbeEnabled", true},
      {"fpsLoggingFeatureEnabled", true},
      {"enetEnabled", true},
      {"dovrinTrackerURL", Root() + "/tracker/"},
      {"replayUploadURL", Root() + "/replays/"},
      {"replayDownloadURL", Root() + "/replays/"},
      {"accountRegistryEnabled", true},
      {"supportUrl", Root() + "/pages/support"},
      {"forumUrl", Root() + "/pages/forum"},
      {"googlePlayAppStoreId", Root() + "/pages/rating"},
      {"GuildWarBoostsEnabled", true},
      {"allowFriendGifting", true},
      {"heroVaultEnabled", true},
      {"asyncCoopEnabled", true},
      {"UseCachedCharacterStats", true},
      {"chatChannelCount:en_us", 2},
  };
  JsonObject reply{
      {"success", true},
      {"playerGukey", player.id.ToString()},
      {"playerAccessToken", player.accessToken},
      {"registeredEmail", player.email},
      {"playerDateCreated", TimeTools::GetUnixTimeStampUTC(player.created)},
      {"gameServerHost", address_},
      {"gameServerPort", GamePort},
      {"gameServerHosts", JsonArray{address_}},
      {"assetPath", Root() + "/content/"},
      {"geoipAddr", "127.0.0.1"},
      {"country", "US"},
      {"isp", "loopback"},
      {"chatHost", address_},
      {"chatUsername", player.id.ToString()},
      {"chatPassword", player.chatPassword},
      {"chatResource", "client"},
      {"chatGlobal", "global.realm"},
      {"chatGuild", "guild.realm"},
      {"chatWars", "wars.realm"},
      {"chatTown", "town.realm"},
      {"clientvars", variables},
  };
  if (editLaunch) editLaunch(reply);
  return reply;
}

HttpReply WebServices::Replay(const HttpRequest& request) {
  if (replayFaults > 0) return --replayFaults, HttpReply{500};
  const std::string name = request.path.substr(std::string_view("/replays/").size());
  if (request.method != "PUT") return HttpServer::File(replays_, name);
  engine::Files::Write(engine::Files::Inside(replays_, name), request.body);
  return {201};
}

}  // namespace corvane::realm
