#pragma once

#include <functional>
#include <unordered_map>

#include "account/FeatureManager.h"
#include "gamedata/PathNode.h"
#include "net/TapShieldType.h"

namespace corvane {

/// A node's state for the player.
enum class PathNodeState : std::uint8_t { Locked, Open, Passed };

/// The player's progress on the path of the ancients, where heroes keep their wounds between battles. Updated by the
/// server.
class PathOfTheAncientsData final : public FeatureManager {
 public:
  /// Fired when the state has changed.
  struct Updated : EventManagerEvent {};

  explicit PathOfTheAncientsData(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;
  void setPlayerData(QxPathOfTheAncients_PlayerData playerData);
  /// Always calls back. After success, the state is already updated.
  void RequestState(TapShieldType shield, std::function<void(bool success)> callback = nullptr);

  /// False until the server has sent the first state.
  bool IsKnown() const { return isKnown_; }
  const std::string& GetCurrentPathID() const { return playerData_.currentPathID; }    ///< empty without a path
  const std::string& GetCurrentPhaseID() const { return playerData_.currentPhaseID; }  ///< "complete" at the end
  QxPathOfTheAncients_PhaseType GetCurrentPhaseType() const { return playerData_.currentPhaseType; }
  /// Returns the nodes that were played in this phase.
  const std::vector<QxPathOfTheAncients_NodeData>& GetNodeData() const { return playerData_.nodeData; }
  std::int32_t GetCurrentRank() const { return playerData_.currentRank; }
  std::int32_t GetCompletedCheckpoints() const { return completedCheckpoints_; }
  std::int32_t GetNumCheckpoints() const { return numCheckpoints_; }
  /// True if the player is on a path that is currently open.
  bool IsActive() const;
  bool HasPassedAllCheckpoints() const { return completedCheckpoints_ == numCheckpoints_; }
  /// True if the path can be repeated with a higher difficulty.
  bool HasNextRank() const;

  PathNodeState StateOf(const PathNode& node) const;
  /// Returns the camp directly before this phase, to which the player can return, or null.
  const PathNode* LastCheckpoint() const;
  const PathNode* NextCheckpoint() const;
  /// Returns the health of wounded heroes from 0 to 1. All others are healthy.
  std::unordered_map<QxGukey, float> HealthFractions() const;

  /// Returns the rewards of camps since the last call.
  std::vector<QxReward_RewardDefinition> TakeRewards() { return std::exchange(rewards_, {}); }

  // Heroes who fell in a survival phase or fought in a split phase cannot fight there again.
  BusyContext OccupiesItemsIn() const override { return BusyContext::PathOfTheAncients; }
  bool IsItemOccupied(const QxGukey& id) const override;
  void AddOccupiedItems(std::vector<QxGukey>& ids) const override;

 private:
  /// Returns the number of phases if the phase is unknown.
  std::size_t PhaseIndex(std::string_view phaseID) const;

  QxPathOfTheAncients_PlayerData playerData_;
  std::vector<PathPhase> phases_;  // of the current path
  std::vector<QxReward_RewardDefinition> rewards_;
  bool isKnown_ = false;
  std::int32_t completedCheckpoints_ = 0;
  std::int32_t numCheckpoints_ = 0;
};

/// The local player's path.
PathOfTheAncientsData& Path();

}  // namespace corvane
