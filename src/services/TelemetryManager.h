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

/// Adds the fields listed in the table to events and sends each event exactly once, even after a crash or without
/// network. Other code uses `Telemetry::Track`.
class TelemetryManager final : public IService {
 public:
  static constexpr const char* NEEDS_TO_REPORT_NEW_ATTR_DATA_KEY = "report_new_attr_data";

  /// Takes the service's address. If it is empty, nothing is sent.
  explicit TelemetryManager(const std::string& endpoint);
  ~TelemetryManager() override;
  static TelemetryManager& Instance() { return Services::Get<TelemetryManager>(); }

  void TrackEvent(std::string_view eventName, const JsonObject& properties = {});

  // --- start and login ---
  /// Events of the installation are sent once per device.
  void TrackFirstEverAppOpen();
  void TrackInstallEvent();
  void TrackDownloadRequested();
  void StartingNewLoginAttempt();
  void TrackLoginProgressEvent(std::string_view loginStatus);
  void WillLoginToServer();

  void TrackDidReceiveMemoryWarning(bool sendEvent);
  /// Reports the source of the installation as soon as the player is known.
  void AdSDKNetworkAttributionChanged();

  // --- values of fields ---
  bool FirstEverAppOpen() const { return firstEverAppOpen_; }
  std::int32_t MemoryWarningsReceivedSinceAppLaunch() const { return memoryWarnings_; }
  std::int32_t NextOrdinal() { return ++lastOrdinal_; }
  /// Changes with the first login after each time in the background.
  const QxGukey& SessionID() const { return sessionID_; }

  static std::string GetStreamForEvent(std::string_view eventName);
  /// Reports events without a row and returns nothing.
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
