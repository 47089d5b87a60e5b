#include "net/QxPlatformRequest.h"

#include <unicode/locid.h>

#include "engine/device/Device.h"
#include "engine/web/Web.h"
#include "foundation/Clock.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

constexpr int OK = 200;

engine::WebRequest Ask(const GameLaunch& launch) {
  const engine::Device& device = engine::Device::Current();
  const JsonObject identity{{"channel", "tmp"}, {"id", launch.uniqueIdentity}};
  engine::WebRequest request;
  request.method = engine::WebRequest::Method::Post;
  request.address = launch.rootUrl + launch.channel + "/" + launch.fileName + ".json";
  if (!launch.accessToken.empty()) request.form.emplace_back("accessToken", launch.accessToken);
  request.form.insert(request.form.end(), {{"userInfo", JsonObject{{"identity", JsonArray{identity}}}.ToJson()},
                                           {"clientVersion", device.buildNumber},
                                           {"sessionID", launch.sessionId},
                                           {"deviceType", device.model},
                                           {"deviceClass", device.model},
                                           {"systemLanguage", QxPlatformRequest::SystemLanguage()},
                                           {"osVersion", device.osVersion}});
  return request;
}

// Replies contain tokens and passwords, so only their size may be logged.
std::optional<JsonObject> Read(const engine::WebReply& reply, const std::string& url) {
  LogData data{
      {"url", url}, {"errorCode", std::to_string(reply.status)}, {"length", std::to_string(reply.body.size())}};
  if (!reply.error.empty()) data.emplace_back("error", reply.error);

  std::string fault = "Got an empty response from platform for the request";
  if (!reply.NetworkError() && !reply.body.empty()) {
    try {
      JsonObject result = JsonObject::Parse(QxPlatformRequest::SanitizeResponseJson(reply.body));
      if (reply.status == OK) return result;
      fault = "Bad response from platform";
    } catch (const Error&) {
      fault = "Exception processing HTTP request: " + url;
    }
  }
  Logger::Error(fault, Logger::LocalAndRemote, data);
  return std::nullopt;
}

}  // namespace

engine::RoutineOf<std::optional<JsonObject>> QxPlatformRequest::GameLaunchRequest(GameLaunch launch, double timeout) {
  Logger::Log("Starting game launch request");
  engine::WebRequest request = Ask(launch);
  request.timeoutSeconds = timeout;
  constexpr double patience = 10, pause = 2;
  const double end = Clock::Seconds() + patience;
  while (true) {
    const engine::WebCall call = engine::Web::Send(request);
    const engine::WebReply reply = co_await call.Reply().Arrived();
    const bool isRepeated = launch.awaitsNetwork && reply.NetworkError() && Clock::Seconds() + pause < end;
    if (!isRepeated) co_return Read(reply, request.address);
    co_await engine::RealSeconds(pause);
  }
}

std::string QxPlatformRequest::SanitizeResponseJson(std::string text) {
  if (text.size() < 2 || text.front() != '"' || text.back() != '"') return text;
  std::string object;
  for (std::size_t i = 1; i + 1 < text.size(); ++i)
    if (text[i] != '\\' || text[i + 1] != '"' || i + 2 == text.size()) object += text[i];
  return object;
}

std::string QxPlatformRequest::SystemLanguage() {
  icu::UnicodeString name;
  icu::Locale(engine::Device::Current().locale.c_str()).getDisplayLanguage(icu::Locale::getEnglish(), name);
  std::string text;
  return name.toUTF8String(text);
}

}  // namespace corvane
