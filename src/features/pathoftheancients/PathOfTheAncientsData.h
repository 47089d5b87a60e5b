#pragma once

#include <functional>
#include <unordered_map>

#include "account/FeatureManager.h"
#include "gamedata/PathNode.h"
#include "net/TapShieldType.h"

namespace corvane {

/// How the player stands to a node.
enum class PathNodeState : std::uint8_t { Locked, Open, Passed };

/// How far the player has got on the path of the ancients, where heroes carry their wounds from battle to battle. It
/// follows the server.
class PathOfTheAncientsData final : public FeatureManager {
 public:
  /// The state has changed.
  struct Updated : EventManagerEvent {};

  explicit PathOfTheAncientsData(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;
  void setPlayerData(QxPathOfTheAncients_PlayerData playerData);
  /// Calls back in any case, after the state was taken over.
  void RequestState(TapShieldType shield, std::function<void(bool success)> callback = nullptr);

  /// Nothing is known before the server has told it for the first time.
  bool IsKnown() const { return isKnown_; }
  const std::string& GetCurrentPathID() const { return playerData_.currentPathID; }    ///< empty: on no path
  const std::string& GetCurrentPhaseID() const { return playerData_.currentPhaseID; }  ///< "complete" at the end
  QxPathOfTheAncients_PhaseType GetCurrentPhaseType() const { return playerData_.currentPhaseType; }
  /// Of the nodes played in this phase.
  const std::vector<QxPathOfTheAncients_NodeData>& GetNodeData() const { return playerData_.nodeData; }
  std::int32_t GetCurrentRank() const { return playerData_.currentRank; }
  std::int32_t GetCompletedCheckpoints() const { return completedCheckpoints_; }
  std::int32_t GetNumCheckpoints() const { return numCheckpoints_; }
  /// Whether the player is on a path that is open now.
  bool IsActive() const;
  bool HasPassedAllCheckpoints() const { return completedCheckpoints_ == numCheckpoints_; }
  /// Whether the path can be begun again, harder than before.
  bool HasNextRank() const;

  PathNodeState StateOf(const PathNode& node) const;
  /// The camp right before this phase, to which the player can fall back; null when there is none.
  const PathNode* LastCheckpoint() const;
  const PathNode* NextCheckpoint() const;
  /// What heroes have left, from 0 to 1. Those who are not in it are unhurt.
  std::unordered_map<QxGukey, float> HealthFractions() const;

  /// What camps have given since this was last asked.
  std::vector<QxReward_RewardDefinition> TakeRewards() { return std::exchange(rewards_, {}); }

  // Heroes that fell in a survival phase, and those that fought in a split one, cannot fight there again.
  BusyContext OccupiesItemsIn() const override { return BusyContext::PathOfTheAncients; }
  bool IsItemOccupied(const QxGukey& id) const override;
  void AddOccupiedItems(std::vector<QxGukey>& ids) const override;

 private:
  /// Of the phase; as many as there are phases behind the last one.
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
