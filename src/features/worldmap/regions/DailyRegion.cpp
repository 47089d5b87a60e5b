#include "features/worldmap/regions/DailyRegion.h"

#include "account/ClientAccountData.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"

namespace corvane {

void DailyRegion::UpdateRegion(const Record& record) {
  BaseRiftRegion::UpdateRegion(record);
  endDate_ = GetCurrentTimespanEnd(ClientTime::CurrentTime(), record.activeTimeSpanKey);
  BuildNodesData();
}

Row DailyRegion::Schedule() const { return GameData::Current().regionSchedulesData[regionKey]; }

std::int32_t DailyRegion::GetMaxNodes() const {
  const Row row = Schedule();
  std::int32_t count = 0;
  while (row && row.Has("node" + std::to_string(count + 1))) ++count;
  return count;
}

void DailyRegion::BuildNodesData() {
  nodes_.clear();
  const Row row = Schedule();
  const std::int32_t count = GetMaxNodes();
  for (std::int32_t number = 1; number <= count; ++number) {
    const std::string column = "node" + std::to_string(number);
    const std::string key = Cell(row, column);
    if (!NodeTypeData::Has(key)) {
      Logger::Error("Failed to find node with type", Logger::LocalAndRemote, {{"nodeKey", key}});
      continue;
    }
    const NodeTypeData type = NodeTypeData::Of(key);
    nodes_.push_back(
        std::make_shared<DailyNodeData>(DailyNodeData{.nodeKey = key,
                                                      .nodeLevel = Cell(row, column + "Level", 0),
                                                      .currencyRequired = TruncateToInt32(type.CurrencyCostMult),
                                                      .missionFileName = type.MissionFileName,
                                                      .reqHeroes = HeroRequirements(RequirementsOfNode(number))}));
  }
}

// --- nodes ---

DailyRegion::Node DailyRegion::GetNodeDataAtIndex(std::int32_t index) const {
  return index >= 0 && index < GetNodeCount() ? nodes_[static_cast<std::size_t>(index)] : nullptr;
}

std::int32_t DailyRegion::GetIndexForKey(std::string_view nodeKey) const {
  const auto node = std::ranges::find(nodes_, nodeKey, [](const Node& n) { return std::string_view(n->nodeKey); });
  return node == nodes_.end() ? -1 : static_cast<std::int32_t>(node - nodes_.begin());
}

bool DailyRegion::HasNextNode(std::string_view nodeKey) const {
  return !nodeKey.empty() && !nodes_.empty() && nodes_.back()->nodeKey != nodeKey;
}

std::string DailyRegion::NextNode(std::string_view nodeKey) const {
  const std::int32_t index = GetIndexForKey(nodeKey);
  const Node next = index < 0 ? nullptr : GetNodeDataAtIndex(index + 1);
  return next ? next->nodeKey : std::string();
}

bool DailyRegion::IsNodePlayable(std::string_view nodeKey) const {
  const std::int32_t index = GetIndexForKey(nodeKey);
  return index >= 0 && LocalPlayer().Get<WorldMap>().GetTempleProgressCurrentNode(regionKey) >= index;
}

// --- requirements ---

std::string DailyRegion::RequirementsOfNode(std::int32_t number) const {
  const std::string own = Cell(Schedule(), "node" + std::to_string(number) + "requiredHeroesOverride");
  return own.empty() ? GetHeroRequirementsStringForRegion() : own;
}

std::string DailyRegion::GetHeroRequirementsStringForNodeKey(std::string_view nodeKey) const {
  return RequirementsOfNode(GetIndexForKey(nodeKey) + 1);
}

void HeroEventRegion::UpdateRegion(const Record& record) {
  DailyRegion::UpdateRegion(record);
  highestNode = record.highestNode;
  lastAttemptedNodeIndex = record.lastAttemptedNodeIndex;
}

}  // namespace corvane
