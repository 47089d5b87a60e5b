#include "features/coop/CoopRegionCell.h"

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/abilities/AbilityUpgrade.h"
#include "battle/abilities/AbilityXML.h"
#include "engine/ui/Text.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Localized.h"
#include "foundation/Random.h"
#include "foundation/TextTools.h"
#include "gamedata/Definitions.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/UpdatingTimerText.h"

namespace corvane {

using engine::Need;

// --- crowns ---

void CoopRewardItemVis::Bind(engine::Binding& bind) {
  RewardItemVis::Bind(bind);
  bind.Value("subTextEnabled", subTextEnabled_, true);
  bind.Value("showAsMax", showAsMax_, true);
}

bool CoopRewardItemVis::SetRewardByKey(const std::string& itemKey, std::int32_t starLevel, std::int32_t quantity,
                                       const std::string& subText) {
  const auto ability = Definitions::Load<AbilityXML>(itemKey);
  if (!ability || !ability->Upgrades || ability->Upgrades->empty()) return false;
  shown_ = {itemKey, starLevel, quantity, subText, nullptr};
  const std::string name = Localized(ability->Name);
  std::string bonus = subText;
  if (bonus.empty())
    bonus = ability->DynamicDescription.empty()
                ? Localized(ability->Description)
                : Localized(ability->DynamicDescription, {ability->Upgrades->back()->dynamicAttribute});
  if (showAsMax_ && !bonus.empty()) bonus += ' ' + Localized("coop_dungeon_temple_max_crown");
  SafeSetActive(rewardIcon_, true);
  SafeSetSpriteAsync(rewardIcon_, "atlas-equipment", ability->Icon);
  NullSafeSetText(rewardName_, name);
  if (subTextEnabled_) {
    NullSafeSetText(rewardSubText_, bonus);
    SafeSetActive(rewardSubText_, !bonus.empty());
  }
  SafeRequest(toolTip_, name, bonus);
  HideStarWidgets();
  HideFragmentIcon();
  SafeSetActive(rewardQuantity_, false);
  return true;
}

// --- dungeon ---

void CoopRegionCell::Bind(engine::Binding& bind) {
  bind("headerText", headerText_, Need::Optional);
  bind("titleText", titleText_);
  bind("descriptionText", descriptionText_);
  bind("timespanText", timespanText_);
  bind("items", items_, Need::Required, 3);
  bind("regionImage", regionImage_, Need::Optional);
  bind("crownDesc", crownDesc_, Need::Optional);
}

void CoopRegionCell::SetView() {
  const auto data = CoopRegion::TryGetCurrentCoopDungeonData();
  SafeSetActive(crownDesc_, data.has_value());
  SafeSetActive(timespanText_, data.has_value());
  if (!data) {
    NullSafeSetTextFromLoc(titleText_, "title_coop_dungeon_001");
    NullSafeSetTextFromLoc(descriptionText_, "coop_dungeon_err_cant_find_region");
    for (const auto& item : items_) SafeSetActive(item, false);
    return;
  }
  NullSafeSetTextFromLoc(headerText_, data->row.GetOr("header", ""));
  NullSafeSetTextFromLoc(titleText_, data->row.GetOr("title", ""));
  NullSafeSetTextFromLoc(descriptionText_, data->row.GetOr("description", ""));
  if (const auto region = LocalPlayer().Get<WorldMap>().GetCoopRegionForKey(data->id))
    timespanText_->Object().GetOrAdd<UpdatingTimerText>().Init(timespanText_, region->EndDate(),
                                                               "worldmap_temple_closes_in");
  for (std::size_t i = 0; i < items_.size(); ++i) ShowItem(i, data->row.GetOr("item" + std::to_string(i + 1), ""));
  SafeSetSpriteAsync(regionImage_, "atlas-event-popups", data->row.GetOr("regionImage", ""));
}

/// Shows a random one of the candidates.
void CoopRegionCell::ShowItem(std::size_t place, const std::string& candidates) const {
  auto keys = Split(candidates, '|');
  bool isShown = false;
  while (!isShown && !keys.empty()) {
    const auto key = keys.begin() + static_cast<std::ptrdiff_t>(Random::Index(keys.size()));
    isShown = items_[place]->SetRewardByKey(std::string(*key));
    keys.erase(key);
  }
  SafeSetActive(items_[place], isShown);
}

}  // namespace corvane
