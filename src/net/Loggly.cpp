#include "net/Loggly.h"

#include <cstdio>

#include "engine/device/Device.h"
#include "foundation/Clock.h"
#include "foundation/Json.h"
#include "foundation/LocalLog.h"

namespace corvane {
namespace {

constexpr const char* reachabilityNames[] = {"NotReachable", "ReachableViaCarrierDataNetwork",
                                             "ReachableViaLocalAreaNetwork"};

/// Returns a text such as "2024-05-01T09:03:07.1234567Z".
std::string IsoText(DateTime date) {
  char text[40];
  std::snprintf(text, sizeof text, "%04d-%02d-%02dT%02d:%02d:%02d.%07dZ", date.Year(), date.Month(), date.Day(),
                date.Hour(), date.Minute(), date.Second(), static_cast<int>(date.ticks % TimeSpan::TicksPerSecond));
  return text;
}

}  // namespace

Loggly::Loggly(const std::string& service, const std::string& customerToken)
    : ReliableRequestProcessor({.folder = "logs"}), url_(service + customerToken + "/tag/cv-client/") {
  // Other threads may report while this object is destroyed, so the sink uses only the queue.
  Logger::SetRemoteSink([this, incoming = GetIncoming()](Logger::RemoteRecord record) {
    incoming->Add([this, record = std::move(record)] { return ToRequestData(record); });
  });
}

Loggly::~Loggly() {
  Logger::SetRemoteSink(nullptr);
  StoreIncoming();
}

engine::WebRequest Loggly::MakeRequest(const std::string& data) const {
  return {.method = engine::WebRequest::Method::Post,
          .address = url_,
          .headers = {{"Content-Type", "text/plain"}},
          .form = {},
          .body = data,
          .timeoutSeconds = 30,
          .redirects = 0};
}

std::string Loggly::ToRequestData(const Logger::RemoteRecord& record) const {
  const engine::Device& device = engine::Device::Current();
  JsonObject object;
  for (const auto& [name, value] : record.data) object.Put(name, value);
  const std::pair<const char*, std::string> ours[] = {
      {"type", NameOf(record.kind)},
      {"message", record.message},
      {"stack", record.stack.empty() ? "n/a" : record.stack},
      {"timestamp", IsoText(Clock::UtcNow())},
      {"version", device.buildNumber},
      {"clientType", device.clientType},
      {"deviceType", device.model},
      {"clientIP", engine::Device::IpAddress()},
      {"networkProtocol", "TCP"},
      {"InternetReachability", reachabilityNames[static_cast<std::size_t>(engine::Device::Connection())]},
      {"osVersion", device.osVersion}};
  for (const auto& [name, value] : ours) object.Put(name, value);
  if (addAdditionalLogglyData) addAdditionalLogglyData(object);
  return object.ToJson();
}

}  // namespace corvane
