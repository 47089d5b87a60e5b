#include "features/pathoftheancients/PotaData.h"

#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"

namespace corvane {

using Defaults = QxPathOfTheAncients_Constants;

PotaData::PotaData(const Row& row)
    : PhaseID(row.GetOr("phaseID", "")),
      NodeID(row.GetOr("nodeID", std::string(Defaults::DEFAULT_NODE_ID))),
      PhaseType(convertToEnum<QxPathOfTheAncients_PhaseType>(row.GetOr("phaseType", "standard"))),
      SubPhaseID(row.GetOr("subPhaseID", std::string(Defaults::DEFAULT_SUBPHASE_ID))),
      NodeTitleStringID(row.GetOr("nodeTitleStringID", "")),
      NodeMissionFilename(row.GetOr("nodeMissionFilename", "")) {
  constexpr const char* ranks[] = {"", "Rank2", "Rank3"};
  for (std::size_t i = 0; i < std::size(ranks); ++i) {
    const auto read = [&](std::string column, auto& field) { row.Read(column + ranks[i], field); };
    read("cost", CostForRank[i]);
    read("nodeLevel", NodeLevelForRank[i]);
    read("rewards", RewardsForRank[i]);
  }
}

std::vector<PotaData> PotaData::NodesOf(std::string_view pathID) {
  std::vector<PotaData> nodes;
  for (const Row row : GameData::Current().pathOfTheAncientsData.Find(pathID)) nodes.emplace_back(row);
  return nodes;
}

std::size_t PotaData::ColumnForRank(std::int32_t rank) {
  if (rank <= 1) return 0;
  return rank > 2 && IsTimespanFromGameDefPresent("pota_rank3_timespan", false) ? 2 : 1;
}

std::vector<PotaPhase> PotaPhase::PhasesOf(std::string_view pathID) {
  std::vector<PotaPhase> phases;
  for (PotaData& node : PotaData::NodesOf(pathID)) {
    if (phases.empty() || phases.back().PhaseID != node.PhaseID) phases.push_back({node.PhaseID, node.PhaseType, {}});
    phases.back().nodes.push_back(std::move(node));
  }
  return phases;
}

}  // namespace corvane
