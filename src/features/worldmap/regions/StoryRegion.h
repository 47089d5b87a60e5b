#pragma once

#include "features/worldmap/regions/BaseRiftRegion.h"
#include "features/worldmap/regions/NodeData.h"
#include "gamedata/ElementType.h"

namespace corvane {

/// A difficulty of the story.
struct Difficulty {
  std::string key;
  std::string displayString;
  bool unlocked = false;
  std::string opensAfter;  ///< name of the difficulty that must be completed first
};

/// A region of the story. Its nodes are numbered through all difficulties and open one after another.
class StoryRegion final : public BaseRiftRegion {
 public:
  using Record = QxWorldMap_ServerStoryRegion;
  void UpdateRegion(const Record& record);

  std::string currentDifficulty;
  std::vector<std::string> completedDifficulties;
  std::int32_t highestNodeIndex = 0;  ///< index of the last unlocked node
  bool HasCompleted(std::string_view difficultyKey) const {
    return std::ranges::count(completedDifficulties, difficultyKey) > 0;
  }

  // --- nodes; updates replace them ---
  using Node = std::shared_ptr<const NodeData>;
  std::vector<Node> NodesForDifficulty(std::string_view difficultyKey) const;
  /// Returns null if the node does not exist. `node` starts at 1 in each difficulty.
  Node NodeForDifficultyAndLevel(std::string_view difficultyKey, std::int32_t node) const;
  Node NodeForDifficultyAndKey(std::string_view difficultyKey, std::string_view nodeKey) const;
  bool IsNodeUnlocked(std::string_view difficultyKey, std::int32_t node) const;
  /// Returns the next node of the same difficulty, or null after the last one.
  Node NextNode(std::string_view nodeKey) const;
  /// True if the node was won.
  bool IsNodeRaidable(std::string_view nodeKey) const;

  std::vector<Difficulty> GetDifficulties() const;
  /// True if battles require free storage for ordinary heroes.
  bool ChecksMortalInventory() const { return Cell(RegionTypeData(), "checkMortalInventory", true); }
  bool ChecksSpiritInventory() const { return Cell(RegionTypeData(), "checkSpiritInventory", true); }
  bool AwardsXPToElement(ElementType element) const;

  Row RegionTypeData() const override;
  std::int32_t GetNodeCount() const override;
  std::int32_t NodeLevelForNodeKey(std::string_view nodeKey) const override;  ///< 1 for unknown keys
  std::int32_t CurrencyCostForNodeKey(std::string_view nodeKey) const override;
  bool ShowExtraButtons(std::string_view nodeKey) const override;

 private:
  using Nodes = std::vector<Node>;
  Nodes::const_iterator FindNode(std::string_view nodeKey) const;

  Nodes nodes_;  // of all difficulties, in the order of their numbers
};

}  // namespace corvane
