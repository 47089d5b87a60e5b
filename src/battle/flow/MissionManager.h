#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "battle/flow/MissionInstance.h"
#include "battle/flow/MissionType.h"
#include "engine/Driver.h"
#include "foundation/EventManager.h"
#include "foundation/Services.h"
#include "protocol/multiplayer.h"

namespace corvane {

class QxCorvaneRaid_RaidBoss;
class Row;

/// The input of a background battle. Without a ticket a new one is created.
struct MissionParams {
  std::vector<QxGukey> characterIDs = {};      ///< the player's heroes; the first one is the leader
  std::vector<QxMultiplayer_Team> teams = {};  ///< teams of co-op partners
  QxGukey ticketID = {};
  QxGukey nodeID = {};
  QxGukey regionID = {};
  std::string nodeKey = {};
  std::string missionFilename = {};
  std::string missionXMLString = {};
  std::int32_t nodeLevel = -1;  ///< -1 uses the node's level
  MissionType missionType = MissionType::Battle;
};

/// Options for the simulation and its recording.
struct SimulationOptions {
  std::vector<std::vector<std::int32_t>> lastStageAttackOrder = {};
  MissionInstance::MissionResultCallback resultCallback = {};
  bool forceReplaySave = false;
  bool limitsReplaySize = true;
};

/// Runs all battles: at most one on the screen and any number in the background. Each frame updates one of them in
/// turn. After its `ShutdownMissionEvent` a battle is removed and freed in the next frame.
class MissionManager final : public IService {
 public:
  using Battle = std::shared_ptr<MissionInstance>;

  MissionManager();
  ~MissionManager() override;

  // --- background battles ---
  static std::shared_ptr<MissionInfo> CreateMissionInfo(const MissionParams& params);
  Battle SimulateCombat(std::shared_ptr<MissionInfo> info, SimulationOptions options);
  Battle SimulateCombat(const MissionParams& params, SimulationOptions options) {
    return SimulateCombat(CreateMissionInfo(params), std::move(options));
  }
  Battle SimulateCorvaneRaid(const MissionParams& params, const QxCorvaneRaid_RaidBoss& boss, const Row& floor,
                             SimulationOptions options);

  // --- battles on the screen ---
  struct ShownOptions {
    std::string missionDescription = {};
    std::vector<std::vector<std::int32_t>> lastStageAttackOrder = {};
    MissionInstance::HealthFractions characterHealthFractions = {};
    std::vector<float> enemyHealthFractions = {};
  };
  /// Returns null if another battle is on the screen.
  Battle BeginVisualizedCombat(std::shared_ptr<MissionInfo> info, ShownOptions options);
  const Battle& currentVisibleInstance() const { return visible_; }

  // --- initial settings of visible battles ---
  static inline AutoplaySpeedSettings defaultAutoplaySpeed = AutoplaySpeedSettings::Normal;
  static inline bool actionCamEnabled = true;
  AutoplayState DefaultAutoplayState = AutoplayState::Off;

  /// True if the connection was given up during a visible battle. The player must then send its result.
  bool NeedsReconnectToSendMissionResults = false;
  void LoginManagerDidAbandonReconnecting() { NeedsReconnectToSendMissionResults = true; }
  void DidReconnectManually() { NeedsReconnectToSendMissionResults = false; }

  const std::vector<Battle>& instances() const { return instances_; }
  void OnUpdate();
  /// Ends all battles without results.
  void Stop();
  void OnLogout() override;
  void OnDestroy() override { OnLogout(); }

 private:
  void Begin(const Battle& battle, SimulationOptions options);
  void Retire(const MissionInfo& info);

  std::vector<Battle> instances_;
  std::vector<Battle> retired_;  // one of them may still be running its tick
  Battle visible_;
  std::size_t next_ = 0;
  engine::StepHold step_;
  std::vector<Subscription> subscriptions_;
};

}  // namespace corvane
