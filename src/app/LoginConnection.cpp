/*
 * Brings the login from the launch data to a player whom the server has accepted.
 * ConnectToGameServer goes first: it shakes hands over the default protocol, moves to ENet if that
 * is enabled and offered, and returns to the first way if ENet fails. LogPlayerIn then uses the
 * open connection to send the credentials and a description of the device, and synchronises the
 * clock. Both report failure by throwing LoginFailure.
 */
#include "app/LoginConnection.h"

#include <cstdio>

#include "app/LoginFailure.h"
#include "engine/Driver.h"
#include "engine/device/Device.h"
#include "engine/drawing/Display.h"
#include "foundation/Clock.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "net/QxPlatformRequest.h"
#include "protocol/account.h"
#include "services/AdSDKManager.h"
#include "services/PerformanceTelemetry.h"
#include "services/TelemetryManager.h"
#include "session/BuildConfig.h"
#include "session/GameLaunchData.h"

namespace corvane {
namespace {

/// The server's answer to the handshake.
struct Greeting {
  // Empty if the connection stands.
  std::optional<LoginFailure> failure;
  std::string udpHost;
  std::int32_t udpPort = 0;
};

// Holds the protocol of the last attempt, not of the last success, as Connect sets it before it
// tries.
ProtocolType lastProtocol = ProtocolType::TCP;

engine::RoutineOf<Greeting> Connect(ProtocolOptions options) {
  lastProtocol = options.ProtocolType;
  CommsManager& comms = CommsManager::Instance();
  if (!comms.CanConnect()) comms.Disconnect(true);  // what the player tapped waits for the new connection
  engine::Answer<Greeting> greeting;
  comms.Connect(options, [greeting](bool success, QxLogin_LoginStatus status, const std::string& reason,
                                    QxLogin_ConnectStatusResponse* response) mutable {
    Greeting heard;
    if (!success) heard.failure.emplace(status, reason);
    // Without a response the port stays 0, which ConnectToGameServer takes to mean that ENet is
    // not offered.
    if (response) heard.udpHost = response->serverHost, heard.udpPort = response->serverUdpPort;
    greeting.Set(heard);
  });
  const Greeting heard = co_await greeting.Arrived();
  Services::Get<PerformanceTelemetry>().OnConnectedToServer();
  co_return heard;
}

QxLogin_ClientInfo ThisDevice(const GameLaunchData& launch) {
  const engine::Device& device = engine::Device::Current();
  const engine::Vec2 screen = engine::Driver::Current().GetDisplay().Size();
  QxLogin_ClientInfo info;
  info.deviceType = info.deviceClass = device.model;
  // Drops fractions of a pixel: a size of 1170.0 by 2532.0 gives 1170x2532.
  info.screenResolution = std::to_string(static_cast<int>(screen.x)) + 'x' + std::to_string(static_cast<int>(screen.y));
  info.os = device.channel;
  info.clientBuildVersion = device.buildNumber;
  info.systemLanguage = QxPlatformRequest::SystemLanguage();
  info.clientBundleID = device.packageId;
  info.enabledNotifications = device.notificationsAllowed;
  info.osVersion = device.osVersion;
  info.ipAddress = launch.GeoipAddr;
  info.countryCode = launch.CountryCode;
  info.isp = launch.Isp;
  info.connectTimestamp = TimeTools::GetUnixTimeStampUTC(Clock::UtcNow());
  info.timeZoneOffset = TimeZoneText(device.utcOffsetMinutes);
  info.sessionID = TelemetryManager::Instance().SessionID();
  info.testBucket = launch.TestBucket;
  return info;
}

}  // namespace

ProtocolType LastProtocol() { return lastProtocol; }

// hostWithoutUdp belongs to the caller and is read and written between waits, so it must live
// until the routine ends. Passing the same string to later calls spares them an ENet attempt that
// has already failed for that host.
engine::Routine ConnectToGameServer(const GameLaunchData& launch, std::string& hostWithoutUdp) {
  ProtocolOptions options;
  options.Host = launch.GameServerAddress;
  options.Port = launch.GameServerPort;
  options.NoDelay = launch.TcpNoDelay;
  const Greeting greeting = co_await Connect(options);
  if (greeting.failure) throw LoginFailure(*greeting.failure);
  // ENet needs the consent of the launch data and both a host and a port from the greeting;
  // otherwise the first connection stays in use.
  if (!launch.EnetEnabled || greeting.udpPort <= 0 || greeting.udpHost.empty()) co_return;
  if (greeting.udpHost == hostWithoutUdp) co_return;

  ProtocolOptions enet = options;
  enet.ProtocolType = ProtocolType::ENet;
  enet.Host = greeting.udpHost;
  enet.Port = greeting.udpPort;
  // Connect first closes the existing connection if it stands in the way of a new one.
  const Greeting second = co_await Connect(enet);
  if (!second.failure) co_return;
  // Many networks block UDP.
  hostWithoutUdp = greeting.udpHost;
  Logger::Warning("Cannot reach the server over ENet", Logger::LocalAndRemote, {{"reason", second.failure->what()}});
  // The first connection cannot be counted on after the ENet attempt, so it is made again with the
  // original options. This time a failure is final.
  const Greeting third = co_await Connect(options);
  if (third.failure) throw LoginFailure(*third.failure);
}

engine::RoutineOf<std::string> LogPlayerIn(const GameLaunchData& launch, QxGukey abandonedAccount,
                                           TapShieldType shield) {
  CommsManager& comms = CommsManager::Instance();
  TelemetryManager::Instance().WillLoginToServer();
  QxLogin_LoginPlayerRequest login;
  login.userName = launch.KesplayerGukey;
  login.accessToken = launch.PlayerAccessToken;
  login.abandonedKesPlayerGukey = abandonedAccount;
  login.clientInfo.push_back(ThisDevice(launch));
  AdSDKManager::Instance().CurrentSessionClientInfo = login.clientInfo.front();
  comms.KeepUnheardMessages();  // the account that needs them does not exist yet
  const auto reply = co_await comms.Request(
      login, {.shield = shield, .timeout = BuildConfig::LOGIN_REQUEST_TIMEOUT, .belongsToLogin = true});
  Services::Get<PerformanceTelemetry>().OnLoggedIn();
  if (!reply) throw LoginFailure("error_cannotconnect");
  if (!reply->success) {
    const std::string& reason = reply->failReasonStr;
    // These two reasons mean that the game is too old, which gets a status of its own; any other
    // reason counts as a general error.
    const bool outdated = reason == "player_has_logged_in_with_newer_version" || reason == "unsupported_client_version";
    throw LoginFailure(outdated ? QxLogin_LoginStatus::STATUS_LOGIN_FAILED_INCOMPATIBLE_VERSION
                                : QxLogin_LoginStatus::STATUS_LOGIN_FAILED_GENERAL_ERROR,
                       reason);
  }
  engine::Answer<bool> synchronised;
  ClientTime::SyncClientTime([synchronised](bool success) mutable { synchronised.Set(success); }, true);
  // The login counts only once the clock is synchronised, so a failure here ends it although the
  // server has accepted the player.
  if (!co_await synchronised.Arrived()) throw LoginFailure("error_cannotconnect");
  co_return reply->serverRegion;
}

std::string TimeZoneText(int offsetMinutes) {
  // Works on the distance from UTC, since dividing a negative offset would put a sign into both
  // parts: -210 becomes 210, then 3 hours and 30 minutes.
  const int distance = std::abs(offsetMinutes);
  char text[32];
  std::snprintf(text, sizeof text, "UTC%s%02d:%02d:00",
                offsetMinutes > 0   ? "+"
                : offsetMinutes < 0 ? "-"
                                    : "",
                distance / 60, distance % 60);
  // Nine characters leave out the seconds: UTC-03:30:00 becomes UTC-03:30.
  return std::string(text).substr(0, 9);
}

}  // namespace corvane
