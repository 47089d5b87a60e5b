#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/pathoftheancients.h"

namespace corvane {

class GameData;
class Row;

/// The third rank can be walked at certain times only: whether it can now, by the client's clock.
bool IsThirdPathRankOpen();
/// The highest that can be walked now.
std::int32_t TopPathRank(const GameData& data, bool isThirdOpen);

/// A node of a path of the ancients. What it costs, how strong it is and what it gives goes by the player's rank.
struct PathNode {
  explicit PathNode(const Row& row);

  std::string PhaseID;
  std::string NodeID;
  QxPathOfTheAncients_PhaseType PhaseType;
  std::string SubPhaseID;  ///< the group of a split phase in which it is shown
  std::string NodeTitleStringID;
  std::string NodeMissionFilename;  ///< also names its help
  std::array<std::string, 3> CostForRank;
  std::array<std::int32_t, 3> NodeLevelForRank{};
  std::array<std::string, 3> RewardsForRank;

  /// By which the server and events name it.
  std::string GlobalID() const { return PhaseID + '|' + NodeID; }

  /// Of a path, in its order; none for an unknown one.
  static std::vector<PathNode> NodesOf(const GameData& data, std::string_view pathID);
  /// Which of the three holds for the player.
  static std::size_t ColumnForRank(std::int32_t rank, bool isThirdOpen = IsThirdPathRankOpen());
};

/// A run of nodes that belong together.
struct PathPhase {
  std::string PhaseID;
  QxPathOfTheAncients_PhaseType PhaseType;
  std::vector<PathNode> nodes;

  /// Of a path, in its order.
  static std::vector<PathPhase> PhasesOf(const GameData& data, std::string_view pathID);
};

}  // namespace corvane
