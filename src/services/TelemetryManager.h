#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/Driver.h"
#include "foundation/EventManager.h"
#include "foundation/Json.h"
#include "foundation/QxGukey.h"
#include "foundation/Services.h"

namespace corvane {

class ReliableRequestProcessor;

/// Completes events with what their row of the table wants, at once, and sees to it that each reaches the telemetry
/// service once, also after a crash or a day without network. Everybody but the login uses `Telemetry::Track`.
class TelemetryManager final : public IService {
 public:
  static constexpr const char* NEEDS_TO_REPORT_NEW_ATTR_DATA_KEY = "report_new_attr_data";

  /// The service's address is a setting; without one nothing is sent.
  explicit TelemetryManager(const std::string& endpoint);
  ~TelemetryManager() override;
  static TelemetryManager& Instance() { return Services::Get<TelemetryManager>(); }

  void TrackEvent(std::string_view eventName, const JsonObject& properties = {});

  // --- the way into the game ---
  /// Those of the installation are told once for each device.
  void TrackFirstEverAppOpen();
  void TrackInstallEvent();
  void TrackDownloadRequested();
  void StartingNewLoginAttempt();
  void TrackLoginProgressEvent(std::string_view loginStatus);
  void WillLoginToServer();

  void TrackDidReceiveMemoryWarning(bool sendEvent);
  /// Where the player came from: it is told as soon as it is known who that is.
  void AdSDKNetworkAttributionChanged();

  // --- what the fields read ---
  bool FirstEverAppOpen() const { return firstEverAppOpen_; }
  std::int32_t MemoryWarningsReceivedSinceAppLaunch() const { return memoryWarnings_; }
  std::int32_t NextOrdinal() { return ++lastOrdinal_; }
  /// Another one after each time in the background.
  const QxGukey& SessionID() const { return sessionID_; }

  static std::string GetStreamForEvent(std::string_view eventName);
  /// Nothing, which is reported, for an event without a row.
  static std::optional<JsonObject> PopulateEventPropertiesForEventName(std::string_view eventName,
                                                                       const JsonObject& properties);

 private:
  void TrackInstallStep(const char* step);
  void ReportAttribution();

  std::unique_ptr<ReliableRequestProcessor> upload_;
  QxGukey sessionID_ = QxGukey::NewRandom();
  bool newSessionIDOnNextConnect_ = false;
  bool firstEverAppOpen_ = false;
  std::int32_t lastOrdinal_ = 0;
  std::int32_t memoryWarnings_ = 0;
  double loginStartTime_;
  engine::StepHold focus_;
  Subscription debugWins_;
};

}  // namespace corvane
