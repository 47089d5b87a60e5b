#pragma once

#include <cstdint>
#include <vector>

#include "engine/Driver.h"
#include "foundation/EventManager.h"
#include "foundation/Services.h"

namespace corvane {

/// Measures the phases of a login for the event "loginperformance", and battles for "missionperformance".
class PerformanceTelemetry final : public IService {
 public:
  PerformanceTelemetry();

  void StartLoginMetric();
  // Called at the end of a phase, even after a failure. A phase can have several parts.
  void OnGameResourcesFinished() { EndPhase("loading_game_resources_time_ms"); }
  void OnGameLaunchFinished() { EndPhase("game_launch_request_time_ms"); }
  void OnGameAssetsDownloaded() { EndPhase("asset_download_time_ms"); }
  void OnGameDataLoaded() { EndPhase("load_game_data_time_ms"); }
  void OnConnectedToServer() { EndPhase("connecting_time_ms"); }
  void OnLoggedIn() { EndPhase("request_time_ms"); }
  void OnLoginDataLoaded() { EndPhase("data_request_time_ms"); }
  /// Sends the event once for each `StartLoginMetric`.
  void OnLoginFinished(bool success);

 private:
  struct Phase {
    const char* name;
    double seconds;
  };
  void EndPhase(const char* name);

  bool trackingLogin_ = false;
  bool wasBackgrounded_ = false;
  double startTimeStamp_ = 0, lastTimeStamp_ = 0;
  std::vector<Phase> phases_;
  engine::StepHold focus_;
  Subscription battles_;
};

}  // namespace corvane
