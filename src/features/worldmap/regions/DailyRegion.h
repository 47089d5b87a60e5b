#pragma once

#include "features/worldmap/regions/BaseRiftRegion.h"
#include "features/worldmap/regions/NodeData.h"
#include "foundation/DateTime.h"

namespace corvane {

/// A temple, a dungeon or a guild's temple: the game's tables fix its nodes, and timespans when it is open.
class DailyRegion : public BaseRiftRegion {
 public:
  using Record = QxWorldMap_ServerDailyRegion;
  void UpdateRegion(const Record& record);

  /// Until when it is open, as seen at the last update; never while it is closed.
  DateTime EndDate() const { return endDate_; }
  virtual bool IsAlwaysActive() const { return Cell(Schedule(), "alwaysActive", false); }
  /// What its battles cost, where it is not the usual currency.
  std::string GetCurrencyOverride() const { return Cell(Schedule(), "currency_override"); }

  // --- its nodes: an update makes new ones ---
  using Node = std::shared_ptr<const DailyNodeData>;
  const std::vector<Node>& NodesData() const { return nodes_; }
  std::int32_t GetNodeCount() const override { return static_cast<std::int32_t>(nodes_.size()); }
  std::int32_t NodeLevelForNodeKey(std::string_view nodeKey) const override {
    const Node node = GetNodeDataForKey(nodeKey);
    return node ? node->nodeLevel : regionLevel;
  }
  Node GetNodeDataForKey(std::string_view nodeKey) const { return GetNodeDataAtIndex(GetIndexForKey(nodeKey)); }
  Node GetNodeDataAtIndex(std::int32_t index) const;            ///< null when there is none
  std::int32_t GetIndexForKey(std::string_view nodeKey) const;  ///< -1 when there is none
  bool HasNextNode(std::string_view nodeKey) const;
  std::string NextNode(std::string_view nodeKey) const;  ///< empty behind the last one
  /// The player has come that far.
  virtual bool IsNodePlayable(std::string_view nodeKey) const;

  // --- who is let in ---
  std::string GetHeroRequirementsStringForRegion() const { return Cell(Schedule(), "requiredHeroes"); }
  std::string GetHeroRequirementsStringForNodeKey(std::string_view nodeKey) const;

 protected:
  /// How many nodes the tables give it.
  virtual std::int32_t GetMaxNodes() const;

 private:
  Row Schedule() const;
  std::string RequirementsOfNode(std::int32_t number) const;  ///< from 1
  void BuildNodesData();

  std::vector<Node> nodes_;
  DateTime endDate_;
};

/// A hero event, or a hero vault, which is the same but for its key: a ladder of nodes that ends with a hero.
class HeroEventRegion final : public DailyRegion {
 public:
  static constexpr std::string_view HERO_VAULT_STR = "hero_vault";
  using Record = QxWorldMap_HeroEventRegion;
  void UpdateRegion(const Record& record);

  std::int32_t highestNode = 0;             ///< the last node that is open, from 0
  std::int32_t lastAttemptedNodeIndex = 0;  ///< set by who launches one

  static bool isVaultEvent(std::string_view regionKey) { return regionKey.starts_with(HERO_VAULT_STR); }
  bool isVaultEvent() const { return isVaultEvent(regionKey); }

 private:
  std::int32_t GetMaxNodes() const override { return Cell(RegionTypeData(), "maxNodes", 0); }
};

}  // namespace corvane
