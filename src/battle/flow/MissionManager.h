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

/// What a battle in the background is made of. Without a ticket it gets a new one.
struct MissionParams {
  std::vector<QxGukey> characterIDs = {};      ///< the player's heroes, their leader first
  std::vector<QxMultiplayer_Team> teams = {};  ///< of co-op partners
  QxGukey ticketID = {};
  QxGukey nodeID = {};
  QxGukey regionID = {};
  std::string nodeKey = {};
  std::string missionFilename = {};
  std::string missionXMLString = {};
  std::int32_t nodeLevel = -1;  ///< -1: that of the node
  MissionType missionType = MissionType::Battle;
};

/// How it is fought and recorded.
struct SimulationOptions {
  std::vector<std::vector<std::int32_t>> lastStageAttackOrder = {};
  MissionInstance::MissionResultCallback resultCallback = {};
  bool forceReplaySave = false;
  bool limitsReplaySize = true;
};

/// Runs all battles: at most one that is shown, and any number in the background. Each frame goes to one of them, in
/// turn. A battle leaves with its `ShutdownMissionEvent` and is freed in the next frame.
class MissionManager final : public IService {
 public:
  using Battle = std::shared_ptr<MissionInstance>;

  MissionManager();
  ~MissionManager() override;

  // --- in the background ---
  static std::shared_ptr<MissionInfo> CreateMissionInfo(const MissionParams& params);
  Battle SimulateCombat(std::shared_ptr<MissionInfo> info, SimulationOptions options);
  Battle SimulateCombat(const MissionParams& params, SimulationOptions options) {
    return SimulateCombat(CreateMissionInfo(params), std::move(options));
  }
  Battle SimulateCorvaneRaid(const MissionParams& params, const QxCorvaneRaid_RaidBoss& boss, const Row& floor,
                             SimulationOptions options);

  // --- on the screen ---
  struct ShownOptions {
    std::string missionDescription = {};
    std::vector<std::vector<std::int32_t>> lastStageAttackOrder = {};
    MissionInstance::HealthFractions characterHealthFractions = {};
    std::vector<float> enemyHealthFractions = {};
  };
  /// Null when one is shown already.
  Battle BeginVisualizedCombat(std::shared_ptr<MissionInfo> info, ShownOptions options);
  const Battle& currentVisibleInstance() const { return visible_; }

  // --- what shown battles begin with ---
  static inline AutoplaySpeedSettings defaultAutoplaySpeed = AutoplaySpeedSettings::Normal;
  static inline bool actionCamEnabled = true;
  AutoplayState DefaultAutoplayState = AutoplayState::Off;

  /// The login gave up reconnecting while a battle was shown: its result waits for the player.
  bool NeedsReconnectToSendMissionResults = false;
  void LoginManagerDidAbandonReconnecting() { NeedsReconnectToSendMissionResults = true; }
  void DidReconnectManually() { NeedsReconnectToSendMissionResults = false; }

  const std::vector<Battle>& instances() const { return instances_; }
  void OnUpdate();
  /// Ends all battles without a result.
  void Stop();
  void OnLogout() override;
  void OnDestroy() override { OnLogout(); }

 private:
  void Begin(const Battle& battle, SimulationOptions options);
  void Retire(const MissionInfo& info);

  std::vector<Battle> instances_;
  std::vector<Battle> retired_;  // one of them may be in the middle of its tick
  Battle visible_;
  std::size_t next_ = 0;
  engine::StepHold step_;
  std::vector<Subscription> subscriptions_;
};

}  // namespace corvane
