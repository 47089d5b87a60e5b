#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "features/worldmap/regions/NodeData.h"
#include "foundation/QxGukey.h"
#include "protocol/mine.h"

namespace corvane {

class QxBattleTask;
class QxTimedTask;

/// A node stored by the server. Nodes of the story and of temples are rows in tables instead.
class RiftNode {
 public:
  template <class Node>
  static std::shared_ptr<Node> Make(const typename Node::Record& record) {
    auto node = std::make_shared<Node>();
    node->FromNetMessage(record);
    return node;
  }
  virtual ~RiftNode() = default;
  using Record = QxWorldMap_ServerNode;
  void FromNetMessage(const Record& record);

  std::string nodeKey;
  std::int32_t nodeLevel = 0;  ///< row in the table of levels, starting at 0
  QxGukey nodeID;
  QxGukey ownerRegionID;
  std::string missionFileName;
  QxWorldMap_ServerNodeState nodeState{};
  std::shared_ptr<QxBattleTask> nodeTask;  ///< current battle, or null

  std::int32_t RegionMapLocation() const { return regionMapLocation_; }  ///< -1 if it has no place yet
  void SetRegionMapLocation(std::int32_t location);                      ///< can only be set once

  NodeTypeData NodeType() const { return NodeTypeData::Of(nodeKey); }
  virtual std::int32_t TargetPowerScore() const;

  virtual void GetOccupiedItemIDs(std::vector<QxGukey>& ids) const;
  bool IsItemOccupied(const QxGukey& id) const;
  virtual bool HasOccupiedItems() const;

 private:
  std::int32_t regionMapLocation_ = -1;
};

/// The node of the gem mine, which players can conquer.
class MineNode final : public RiftNode {
 public:
  using Record = QxWorldMap_ServerMineNode;
  /// Reads the complete node.
  void FromNetMessage(const Record& record);
  /// Reads only owner, date and defenders, which the server sends after the mine was won or lost.
  void UpdateHolder(const Record& record);

  QxWorldMap_ServerMineNodeState mineState{};
  std::vector<QxGukey> defenderIDs;  ///< heroes and their airship
  std::shared_ptr<QxTimedTask> raidedTask;
  /// The mine only yields during this time, which belongs to its region. Null if it has not started.
  std::shared_ptr<QxTimedTask> activeTime;

  void CollectRewards(DateTime lastCollectionTime) { lastCollectionTime_ = lastCollectionTime; }

  std::int32_t YieldTime() const;  ///< in seconds
  std::int64_t SecondsSinceLastCollection() const;
  std::int64_t NumberOfYields() const;
  std::string NextYieldTimeString() const;  ///< empty while another player owns the mine

  std::int32_t TargetPowerScore() const override;
  void GetOccupiedItemIDs(std::vector<QxGukey>& ids) const override;
  bool HasOccupiedItems() const override { return !defenderIDs.empty(); }

  /// Returns the strength of a defence from 0 to 1.
  static float DefenseRatingForPowerScore(float teamRating, float targetRating);

 private:
  Row MineData() const;
  DateTime GetLastTimeOwnedDate() const;  ///< end of the time for which it yields; 1970 if it does not

  DateTime captureTime_, lastCollectionTime_;
};

}  // namespace corvane
