/*
 * Turns the rows of a path into nodes and groups them into phases. Each node holds the values of
 * all three ranks, and ColumnForRank gives the index to read them with.
 */
#include "gamedata/PathNode.h"

#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"

namespace corvane {

using Defaults = QxPathOfTheAncients_Constants;

PathNode::PathNode(const Row& row)
    : PhaseID(row.GetOr("phaseID", "")),
      NodeID(row.GetOr("nodeID", std::string(Defaults::DEFAULT_NODE_ID))),
      PhaseType(convertToEnum<QxPathOfTheAncients_PhaseType>(row.GetOr("phaseType", "standard"))),
      SubPhaseID(row.GetOr("subPhaseID", std::string(Defaults::DEFAULT_SUBPHASE_ID))),
      NodeTitleStringID(row.GetOr("nodeTitleStringID", "")),
      NodeMissionFilename(row.GetOr("nodeMissionFilename", "")) {
  // The first rank has no suffix, so the columns are "cost", "costRank2" and "costRank3", and
  // likewise for the others.
  constexpr const char* ranks[] = {"", "Rank2", "Rank3"};
  for (std::size_t i = 0; i < std::size(ranks); ++i) {
    const auto read = [&](std::string column, auto& field) { row.Read(column + ranks[i], field); };
    read("cost", CostForRank[i]);
    read("nodeLevel", NodeLevelForRank[i]);
    read("rewards", RewardsForRank[i]);
  }
}

std::vector<PathNode> PathNode::NodesOf(const GameData& data, std::string_view pathID) {
  std::vector<PathNode> nodes;
  for (const Row row : data.pathOfTheAncientsData.Find(pathID)) nodes.emplace_back(row);
  return nodes;
}

bool IsThirdPathRankOpen() { return IsTimespanFromGameDefPresent("pota_rank3_timespan", false); }

std::int32_t TopPathRank(const GameData& data, bool isThirdOpen) {
  return data.gameDefs.GetOr(isThirdOpen ? "new_pota_max_rank" : "conquest_max_rank", 1);
}

std::size_t PathNode::ColumnForRank(std::int32_t rank, bool isThirdOpen) {
  // Ranks outside the range use the nearest column. Rank 3 uses index 2 while the third rank is
  // open, otherwise index 1.
  if (rank <= 1) return 0;
  return rank > 2 && isThirdOpen ? 2 : 1;
}

std::vector<PathPhase> PathPhase::PhasesOf(const GameData& data, std::string_view pathID) {
  std::vector<PathPhase> phases;
  for (PathNode& node : PathNode::NodesOf(data, pathID)) {
    // Only neighbours are grouped: the phase IDs A, A, B, A give three phases. The type is that of
    // the first node. The ID must be compared and copied before the node is moved.
    if (phases.empty() || phases.back().PhaseID != node.PhaseID) phases.push_back({node.PhaseID, node.PhaseType, {}});
    phases.back().nodes.push_back(std::move(node));
  }
  return phases;
}

}  // namespace corvane
