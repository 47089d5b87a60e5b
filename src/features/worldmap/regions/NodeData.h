#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "account/HeroRequirements.h"
#include "foundation/Table.h"

namespace corvane {

/// The type of a node, a row of the table of node types.
struct NodeTypeData {
  NodeTypeData() = default;
  explicit NodeTypeData(const Row& row);
  /// Unknown keys give the default values.
  static NodeTypeData Of(std::string_view nodeKey);
  static bool Has(std::string_view nodeKey);

  std::string TitleKey;
  std::string Type;           // story, mine, treasure and others
  std::string ItemDropsType;  // row in the table of drops
  std::string MissionFileName;
  float CurrencyCostMult = 1;
  bool AllowContinue = false;
  bool ShowExtraButtons = false;
};

/// A battle of the story.
struct NodeData {
  std::string nodeKey;
  std::string difficulty;
  std::int32_t nodeLevel = 0;
  bool unlocked = false;
  bool showExtraButtons = true;
  HeroRequirements reqHeroes;
};

/// A battle of a temple, dungeon or hero event.
struct DailyNodeData {
  std::string nodeKey;
  std::int32_t nodeLevel = 0;
  std::int32_t currencyRequired = 0;
  std::string missionFileName;
  HeroRequirements reqHeroes;
};

}  // namespace corvane
