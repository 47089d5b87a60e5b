/*
 * Looks up node types by key in the game data that is current at the time of the call. The row's
 * cells are copied into a new struct, so later changes of the table do not reach it.
 */
#include "features/worldmap/regions/NodeData.h"

#include "gamedata/GameData.h"

namespace corvane {

NodeTypeData::NodeTypeData(const Row& row) {
  row.Read("title", TitleKey);
  row.Read("type", Type);
  row.Read("itemDropsType", ItemDropsType);
  row.Read("missionFixed", MissionFileName);
  row.Read("currencyCostMult", CurrencyCostMult);
  row.Read("allowContinue", AllowContinue);
  row.Read("showExtraButtons", ShowExtraButtons);
}

NodeTypeData NodeTypeData::Of(std::string_view nodeKey) {
  const Row row = GameData::Current().nodeTypesData.Find(nodeKey);
  return row ? NodeTypeData(row) : NodeTypeData();
}

bool NodeTypeData::Has(std::string_view nodeKey) { return GameData::Current().nodeTypesData.Has(nodeKey); }

}  // namespace corvane
