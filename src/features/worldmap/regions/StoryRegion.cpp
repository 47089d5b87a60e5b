/*
 * Builds the battles of a story region from its row in the game data and the progress sent by the
 * server, then answers questions about them. UpdateRegion must run first, because it fills the
 * node list that the lookups read. Two ways of counting meet here: highestNodeIndex starts at 0
 * and runs through all difficulties, while the node numbers passed to the lookups start at 1 in
 * each difficulty.
 */
#include "features/worldmap/regions/StoryRegion.h"

#include "foundation/Localized.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

/// Returns the row of a difficulty, or the first one for unknown keys.
Row DifficultyRow(std::string_view key) {
  const Table& rows = GameData::Current().storyDifficultyData;
  for (const Row row : rows)
    if (row.Key() == key) return row;
  // UpdateRegion relies on this when it passes an empty key to get the first difficulty. An empty
  // table gives an empty row.
  return rows.Size() > 0 ? rows[0] : Row();
}

}  // namespace

void StoryRegion::UpdateRegion(const Record& record) {
  BaseRiftRegion::UpdateRegion(record);
  // Updates can omit it.
  if (!record.currentDifficulty.empty()) currentDifficulty = record.currentDifficulty;
  // Without a difficulty from this or an earlier record, the first one in the table is used.
  if (currentDifficulty.empty())
    if (const Row first = DifficultyRow({})) currentDifficulty = first.Key();
  completedDifficulties = record.completedDifficulties;
  highestNodeIndex = record.highestNode;

  // Clearing comes before the check of the row, so a region without game data has no nodes instead
  // of outdated ones. Nodes handed out earlier stay alive through their shared pointers, but keep
  // their old state.
  nodes_.clear();
  const Row row = RegionTypeData();
  if (!row) return;
  // The first missing number ends the list: with node1, node2 and node4 only two nodes are read.
  for (std::int32_t number = 1; row.Has("node" + std::to_string(number)); ++number) {
    const std::string column = "node" + std::to_string(number);
    // Number 1 has index 0, so a highestNodeIndex of 4 unlocks node1 to node5, whatever their
    // difficulties are.
    nodes_.push_back(
        std::make_shared<NodeData>(NodeData{.nodeKey = row.GetOr(column, ""),
                                            .difficulty = row.GetOr(column + "Difficulty", ""),
                                            .nodeLevel = row.GetOr(column + "Level", 0),
                                            .unlocked = number - 1 <= highestNodeIndex,
                                            .showExtraButtons = row.GetOr(column + "ShowExtraButtons", true),
                                            .reqHeroes = HeroRequirements(row.GetOr(column + "ReqHeroes", ""))}));
  }
}

Row StoryRegion::RegionTypeData() const { return GameData::Current().storyRegionData[regionKey]; }

// --- nodes ---

std::vector<StoryRegion::Node> StoryRegion::NodesForDifficulty(std::string_view difficultyKey) const {
  // The order of nodes_ is kept, because NodeForDifficultyAndLevel uses the position in this list
  // as the node's number.
  std::vector<Node> nodes;
  std::ranges::copy_if(nodes_, std::back_inserter(nodes),
                       [&](const Node& node) { return node->difficulty == difficultyKey; });
  return nodes;
}

StoryRegion::Node StoryRegion::NodeForDifficultyAndLevel(std::string_view difficultyKey, std::int32_t node) const {
  const auto nodes = NodesForDifficulty(difficultyKey);
  // If the first difficulty fills node1 to node10, number 1 of the second one finds node11.
  return node >= 1 && static_cast<std::size_t>(node) <= nodes.size() ? nodes[static_cast<std::size_t>(node) - 1]
                                                                     : nullptr;
}

StoryRegion::Node StoryRegion::NodeForDifficultyAndKey(std::string_view difficultyKey, std::string_view nodeKey) const {
  for (const Node& node : nodes_)
    if (node->difficulty == difficultyKey && node->nodeKey == nodeKey) return node;
  return nullptr;
}

bool StoryRegion::IsNodeUnlocked(std::string_view difficultyKey, std::int32_t node) const {
  const Node found = NodeForDifficultyAndLevel(difficultyKey, node);
  return found && found->unlocked;
}

StoryRegion::Nodes::const_iterator StoryRegion::FindNode(std::string_view nodeKey) const {
  // The difficulty is ignored, so the first node wins if a key occurs in several of them.
  return std::ranges::find(nodes_, nodeKey, [](const Node& node) { return std::string_view(node->nodeKey); });
}

StoryRegion::Node StoryRegion::NextNode(std::string_view nodeKey) const {
  const auto node = FindNode(nodeKey);
  if (node == nodes_.end() || node + 1 == nodes_.end()) return nullptr;
  const Node& next = *(node + 1);
  return next->difficulty == (*node)->difficulty ? next : nullptr;
}

bool StoryRegion::IsNodeRaidable(std::string_view nodeKey) const {
  // The server sends no list of won nodes, so a win is concluded from the next node being open.
  // The last node of a difficulty has no next one and becomes raidable once the difficulty is
  // completed.
  if (HasCompleted(currentDifficulty)) return true;
  const Node next = NextNode(nodeKey);
  return next && next->difficulty == currentDifficulty && next->unlocked;
}

std::int32_t StoryRegion::NodeLevelForNodeKey(std::string_view nodeKey) const {
  const auto node = FindNode(nodeKey);
  return node == nodes_.end() ? 1 : (*node)->nodeLevel;
}

bool StoryRegion::ShowExtraButtons(std::string_view nodeKey) const {
  const auto node = FindNode(nodeKey);
  // Unknown keys show the buttons, just as a missing cell does.
  return node == nodes_.end() || (*node)->showExtraButtons;
}

std::int32_t StoryRegion::GetNodeCount() const { return static_cast<std::int32_t>(nodes_.size()); }

std::int32_t StoryRegion::CurrencyCostForNodeKey(std::string_view nodeKey) const {
  const Row difficulty = DifficultyRow(currentDifficulty);
  // Unknown types cost nothing. Without this check, Of would give them the default multiplier 1
  // and so the full cost.
  if (!difficulty || !NodeTypeData::Has(nodeKey)) return 0;
  // A cost of 5 with a multiplier of 1.5 gives 7.5, which is cut to 7.
  return TruncateToInt32(static_cast<float>(difficulty.GetOr("energyCost", 1)) *
                         NodeTypeData::Of(nodeKey).CurrencyCostMult);
}

// --- rules ---

std::vector<Difficulty> StoryRegion::GetDifficulties() const {
  std::vector<Difficulty> difficulties;
  for (const Row row : GameData::Current().storyDifficultyData) {
    // A difficulty without this key is open from the start. Otherwise the named one must be
    // completed in this same region.
    const std::string needed = row.GetOr("unlockedKey", "");
    difficulties.push_back({.key = std::string(row.Key()),
                            .displayString = Localized(row.GetOr("title", "")),
                            .unlocked = needed.empty() || HasCompleted(needed),
                            .opensAfter = needed.empty() ? "" : Localized(DifficultyRow(needed).GetOr("title", ""))});
  }
  return difficulties;
}

bool StoryRegion::AwardsXPToElement(ElementType element) const {
  // Elements other than Shadow and Ethereal share the last column. A missing cell awards the XP.
  return Cell(RegionTypeData(),
              element == ElementType::Shadow     ? "awardsShadowXP"
              : element == ElementType::Ethereal ? "awardsEtherealXP"
                                                 : "awardsNonShadowXP",
              true);
}

}  // namespace corvane
