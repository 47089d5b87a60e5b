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

/// A node that the server keeps by itself, unlike those of the story and of temples, which are rows of tables.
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
  std::int32_t nodeLevel = 0;  ///< a row of the table of levels, from 0
  QxGukey nodeID;
  QxGukey ownerRegionID;
  std::string missionFileName;
  QxWorldMap_ServerNodeState nodeState{};
  std::shared_ptr<QxBattleTask> nodeTask;  ///< the battle on it; null: none

  std::int32_t RegionMapLocation() const { return regionMapLocation_; }  ///< -1: not placed yet
  void SetRegionMapLocation(std::int32_t location);                      ///< once

  // --- its battle; these do nothing in a state where they make no sense ---
  virtual bool BeginNodeTask(std::vector<QxGukey> participants);
  virtual void CompleteNodeTask(bool success);

  NodeTypeData NodeType() const { return NodeTypeData::Of(nodeKey); }
  virtual std::string NodeTitle() const;
  virtual std::int32_t TargetPowerScore() const;
  virtual bool IsRaidable() const { return NodeType().Type != "treasure"; }
  void SetNodeLevel(std::int32_t level);  ///< those of the story and treasures keep theirs

  virtual void GetOccupiedItemIDs(std::vector<QxGukey>& ids) const;
  bool IsItemOccupied(const QxGukey& id) const;
  virtual bool HasOccupiedItems() const;

 private:
  std::int32_t regionMapLocation_ = -1;
};

/// The node of the gem mine, which players take from each other.
class MineNode final : public RiftNode {
 public:
  using Record = QxWorldMap_ServerMineNode;
  /// The whole node.
  void FromNetMessage(const Record& record);
  /// Only who holds it, since when, and who defends it: what the server tells when the mine was won or lost.
  void UpdateHolder(const Record& record);

  QxWorldMap_ServerMineNodeState mineState{};
  std::vector<QxGukey> defenderIDs;  ///< heroes and their airship
  std::shared_ptr<QxTimedTask> raidedTask;
  /// The mine yields only within this time, which belongs to its region; null: not yet.
  std::shared_ptr<QxTimedTask> activeTime;

  bool BeginNodeTask(std::vector<QxGukey> participants) override;
  void CompleteNodeTask(bool success) override;
  void CollectRewards(DateTime lastCollectionTime) { lastCollectionTime_ = lastCollectionTime; }

  std::int32_t YieldTime() const;  ///< in seconds
  std::int64_t SecondsSinceLastCollection() const;
  std::int64_t NumberOfYields() const;
  std::string NextYieldTimeString() const;  ///< empty while others hold the mine

  std::string NodeTitle() const override;
  std::int32_t TargetPowerScore() const override;
  bool IsRaidable() const override { return false; }
  void GetOccupiedItemIDs(std::vector<QxGukey>& ids) const override;
  bool HasOccupiedItems() const override { return !defenderIDs.empty(); }

  /// How safe a team keeps the mine, from 0 to 1.
  static float DefenseRatingForPowerScore(float teamRating, float targetRating);

 private:
  Row MineData() const;
  std::string TimeToNextYield() const;
  DateTime GetLastTimeOwnedDate() const;  ///< until when its yield counts; 1970: not at all

  DateTime captureTime_, lastCollectionTime_;
};

}  // namespace corvane
