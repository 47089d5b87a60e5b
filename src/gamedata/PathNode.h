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

/// The third rank is only open at certain times, by the client's clock.
bool IsThirdPathRankOpen();
/// Returns the highest rank that is currently open.
std::int32_t TopPathRank(const GameData& data, bool isThirdOpen);

/// A node of a path of the ancients. Cost, strength and rewards depend on the player's rank.
struct PathNode {
  explicit PathNode(const Row& row);

  std::string PhaseID;
  std::string NodeID;
  QxPathOfTheAncients_PhaseType PhaseType;
  std::string SubPhaseID;  ///< the group of a split phase
  std::string NodeTitleStringID;
  std::string NodeMissionFilename;  ///< also used for its help text
  std::array<std::string, 3> CostForRank;
  std::array<std::int32_t, 3> NodeLevelForRank{};
  std::array<std::string, 3> RewardsForRank;

  /// The name used by the server and by events.
  std::string GlobalID() const { return PhaseID + '|' + NodeID; }

  /// Returns the nodes of a path in order, or none for an unknown path.
  static std::vector<PathNode> NodesOf(const GameData& data, std::string_view pathID);
  /// Chooses one of the three columns for the player's rank.
  static std::size_t ColumnForRank(std::int32_t rank, bool isThirdOpen = IsThirdPathRankOpen());
};

/// A group of consecutive nodes.
struct PathPhase {
  std::string PhaseID;
  QxPathOfTheAncients_PhaseType PhaseType;
  std::vector<PathNode> nodes;

  /// Returns the phases of a path in order.
  static std::vector<PathPhase> PhasesOf(const GameData& data, std::string_view pathID);
};

}  // namespace corvane
