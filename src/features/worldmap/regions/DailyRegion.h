#pragma once

#include <optional>

#include "features/worldmap/regions/BaseRiftRegion.h"
#include "features/worldmap/regions/NodeData.h"
#include "foundation/DateTime.h"

namespace corvane {

/// A temple, dungeon or guild temple. Tables define its nodes and its opening times.
class DailyRegion : public BaseRiftRegion {
 public:
  using Record = QxWorldMap_ServerDailyRegion;
  void UpdateRegion(const Record& record);

  /// Returns the closing time known at the last update, or `Never` while it is closed.
  DateTime EndDate() const { return endDate_; }
  virtual bool IsAlwaysActive() const { return Cell(Schedule(), "alwaysActive", false); }
  std::optional<std::int32_t> selectedNode;  ///< index of the node that the player last selected; updates keep it
  /// Returns the currency for its battles if it is not the usual one.
  std::string GetCurrencyOverride() const { return Cell(Schedule(), "currency_override"); }

  // --- nodes; updates replace them ---
  using Node = std::shared_ptr<const DailyNodeData>;
  const std::vector<Node>& NodesData() const { return nodes_; }
  std::int32_t GetNodeCount() const override { return static_cast<std::int32_t>(nodes_.size()); }
  std::int32_t NodeLevelForNodeKey(std::string_view nodeKey) const override {
    const Node node = GetNodeDataForKey(nodeKey);
    return node ? node->nodeLevel : regionLevel;
  }
  Node GetNodeDataForKey(std::string_view nodeKey) const { return GetNodeDataAtIndex(GetIndexForKey(nodeKey)); }
  Node GetNodeDataAtIndex(std::int32_t index) const;            ///< null if it does not exist
  std::int32_t GetIndexForKey(std::string_view nodeKey) const;  ///< -1 if it does not exist
  bool HasNextNode(std::string_view nodeKey) const;
  std::string NextNode(std::string_view nodeKey) const;  ///< empty after the last one
  /// True if the player has unlocked the node.
  virtual bool IsNodePlayable(std::string_view nodeKey) const;

  // --- requirements ---
  std::string GetHeroRequirementsStringForRegion() const { return Cell(Schedule(), "requiredHeroes"); }
  std::string GetHeroRequirementsStringForNodeKey(std::string_view nodeKey) const;

 protected:
  /// Returns the number of nodes in the tables.
  virtual std::int32_t GetMaxNodes() const;

 private:
  Row Schedule() const;
  std::string RequirementsOfNode(std::int32_t number) const;  ///< numbers start at 1
  void BuildNodesData();

  std::vector<Node> nodes_;
  DateTime endDate_;
};

/// A hero event or hero vault, which only differ in their keys. The last node gives a hero.
class HeroEventRegion final : public DailyRegion {
 public:
  static constexpr std::string_view HERO_VAULT_STR = "hero_vault";
  using Record = QxWorldMap_HeroEventRegion;
  void UpdateRegion(const Record& record);

  std::int32_t highestNode = 0;             ///< index of the last unlocked node
  std::int32_t lastAttemptedNodeIndex = 0;  ///< set when a node is launched

  static bool isVaultEvent(std::string_view regionKey) { return regionKey.starts_with(HERO_VAULT_STR); }
  bool isVaultEvent() const { return isVaultEvent(regionKey); }

 private:
  std::int32_t GetMaxNodes() const override { return Cell(RegionTypeData(), "maxNodes", 0); }
};

}  // namespace corvane
