#pragma once

#include "features/worldmap/regions/BaseRiftRegion.h"
#include "features/worldmap/regions/NodeData.h"
#include "gamedata/ElementType.h"

namespace corvane {

/// A grade of the story, as the player chooses between them.
struct Difficulty {
  std::string key;
  std::string displayString;
  bool unlocked = false;
  std::string opensAfter;  ///< the name of the one to be completed first
};

/// A region of the story. Its nodes are numbered through all difficulties, and open one by one.
class StoryRegion final : public BaseRiftRegion {
 public:
  using Record = QxWorldMap_ServerStoryRegion;
  void UpdateRegion(const Record& record);

  std::string currentDifficulty;
  std::vector<std::string> completedDifficulties;
  std::int32_t highestNodeIndex = 0;  ///< the last node that is open, from 0
  bool HasCompleted(std::string_view difficultyKey) const {
    return std::ranges::count(completedDifficulties, difficultyKey) > 0;
  }

  // --- its nodes: an update makes new ones ---
  using Node = std::shared_ptr<const NodeData>;
  std::vector<Node> NodesForDifficulty(std::string_view difficultyKey) const;
  /// Null when there is none. The nodes of a difficulty count from 1.
  Node NodeForDifficultyAndLevel(std::string_view difficultyKey, std::int32_t node) const;
  Node NodeForDifficultyAndKey(std::string_view difficultyKey, std::string_view nodeKey) const;
  bool IsNodeUnlocked(std::string_view difficultyKey, std::int32_t node) const;
  /// The one after it in the same difficulty; null behind the last one.
  Node NextNode(std::string_view nodeKey) const;
  /// It has been won.
  bool IsNodeRaidable(std::string_view nodeKey) const;

  std::vector<Difficulty> GetDifficulties() const;
  /// Whether battles here need room for such heroes.
  bool ChecksMortalInventory() const { return Cell(RegionTypeData(), "checkMortalInventory", true); }
  bool ChecksSpiritInventory() const { return Cell(RegionTypeData(), "checkSpiritInventory", true); }
  bool AwardsXPToElement(ElementType element) const;

  Row RegionTypeData() const override;
  std::int32_t GetNodeCount() const override;
  std::int32_t NodeLevelForNodeKey(std::string_view nodeKey) const override;  ///< 1 for an unknown one
  std::int32_t CurrencyCostForNodeKey(std::string_view nodeKey) const override;
  bool ShowExtraButtons(std::string_view nodeKey) const override;

 private:
  using Nodes = std::vector<Node>;
  Nodes::const_iterator FindNode(std::string_view nodeKey) const;

  Nodes nodes_;  // of all difficulties, as they are numbered
};

}  // namespace corvane
