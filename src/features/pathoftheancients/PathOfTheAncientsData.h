#pragma once

#include "account/FeatureManager.h"
#include "features/pathoftheancients/PathNode.h"

namespace corvane {

/// How far the player has got on the path of the ancients, where heroes carry their wounds from battle to battle.
/// Follows the server; who asks it for the state hands the answer to `setPlayerData`.
class PathOfTheAncientsData final : public FeatureManager {
 public:
  explicit PathOfTheAncientsData(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;
  void setPlayerData(QxPathOfTheAncients_PlayerData playerData);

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

  // Heroes that fell in a survival phase, and those that fought in a split one, cannot fight there again.
  BusyContext OccupiesItemsIn() const override { return BusyContext::PathOfTheAncients; }
  bool IsItemOccupied(const QxGukey& id) const override;
  void AddOccupiedItems(std::vector<QxGukey>& ids) const override;

 private:
  QxPathOfTheAncients_PlayerData playerData_;
  bool isKnown_ = false;
  std::int32_t completedCheckpoints_ = 0;
  std::int32_t numCheckpoints_ = 0;
};

}  // namespace corvane
