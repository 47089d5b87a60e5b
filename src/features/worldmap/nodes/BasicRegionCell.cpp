#include "features/worldmap/nodes/BasicRegionCell.h"

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void BasicRegionCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("templeCell", templeCell);
  bind("templeImage", templeImage, engine::Need::Optional);
  bind("titleText", titleText);
  bind("statusText", statusText, engine::Need::Optional);
  bind("difficultiesLabel", difficultiesLabel, engine::Need::Optional);
  bind("nodesContainer", nodesContainer, engine::Need::Optional);
  bind("headerCell", headerCell, engine::Need::Optional);
  bind("headerText", headerText, engine::Need::Optional);
}

void BasicRegionCell::SetHeader(const std::string& header) {
  SafeSetActive(templeCell, false);
  SafeSetActive(headerCell, true);
  NullSafeSetText(headerText, header);
  unlocked_ = false;
  regionKey_.clear();
  templeRegion_ = nullptr;
}

void BasicRegionCell::SetTemple(const std::string& regionKey) {
  SafeSetActive(headerCell, false);
  const GameData& data = GameData::Current();
  if (!data.regionSchedulesData.Has(regionKey) || !data.regionTypesData.Has(regionKey))
    return Logger::Error("no data for region", Logger::LocalAndRemote, {{"region key", regionKey}});
  SafeSetActive(templeCell, true);
  regionKey_ = regionKey;
  SetView();
}

void BasicRegionCell::SetDifficultiesLabel(std::string_view textKey) {
  NullSafeSetTextFromLoc(difficultiesLabel, textKey);
}

void BasicRegionCell::PlayMission(std::string_view nodeKey) {
  if (!templeRegion_ || !unlocked_ || nodeKey.empty()) return;
  for (const auto& node : nodeVisList)
    if (node && node->Object().ActiveSelf() && node->GetNodeKey() == nodeKey) {
      if (node->onTapped) node->onTapped();  // selects the node
      return node->OnNodeClicked();
    }
}

}  // namespace corvane
