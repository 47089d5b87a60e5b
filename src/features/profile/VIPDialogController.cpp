#include "features/profile/VIPDialogController.h"

#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/rewards/RewardItemPanel.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/RewardTexts.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using enum engine::Need;
using Items = std::vector<std::shared_ptr<InventoryItem>>;

constexpr std::int32_t mostTiles = 10;  // limit for items that need a tile each

void AddItems(Items& items, const std::string& key, std::int32_t quantity) {
  const GameData& data = GameData::Current();
  if (data.currencyData.Has(key)) return items.push_back(std::make_shared<CurrencyItem>(key, quantity, 0));
  for (std::int32_t i = 0; i < std::min(quantity, mostTiles); ++i)
    if (data.heroData.Has(key))
      items.push_back(Character::FromHeroKey(key));
    else if (data.equipmentData.Has(key))
      items.push_back(Equipment::FromEquipmentKey(key, 1));
    else if (data.jewelData.Has(key))
      items.push_back(Jewel::FromJewelKey(key, 1));
}

}  // namespace

Items VIPLevelScrollViewContentCell::GenerateInventoryItemsFromString(const std::string& itemList) {
  Items items;
  if (Trim(itemList).empty()) return items;
  for (const std::string_view entry : SplitAll(Trim(itemList), ',')) {
    const auto parts = SplitAll(Trim(entry), ' ');
    const auto quantity = parts.size() == 2 ? ParseInteger<std::int32_t>(parts[0]) : std::nullopt;
    if (quantity)
      AddItems(items, std::string(parts[1]), *quantity);
    else
      Logger::Error("Malformed vip levelup rewards list: " + itemList, Logger::LocalAndRemote);
  }
  return items;
}

void VIPLevelScrollViewContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("lockedIcon", lockedIcon_, Optional);
  bind("unlockedIcon", unlockedIcon_, Optional);
  bind("levelText", levelText_);
  bind("vipPointsText", vipPointsText_);
  bind("bonusesText", bonusesTexts_);
  bind("rewardItemsGroup", rewardItemsGroup_);
  bind("rewardPrefab", rewardPrefab_);
}

void VIPLevelScrollViewContentCell::SetLevel(const Table& levels, std::int32_t level, bool isReached,
                                             const std::string& prefix) {
  SetSelectable(false);
  const Row row = levels[static_cast<std::size_t>(level) - 1];
  SafeSetActive(lockedIcon_, !isReached);
  SafeSetActive(unlockedIcon_, isReached);
  NullSafeSetTextFromLoc(levelText_, prefix + "level", {level});
  NullSafeSetTextFromLoc(vipPointsText_, prefix + "exp", {row.GetOr("xpRequired", std::int64_t{0})});
  constexpr std::size_t linesPerText = 4;
  const std::vector<std::string> bonuses = VIPBonusesFromString(row.GetOr("perks", ""));
  for (std::size_t i = 0; i < bonusesTexts_.size(); ++i) {
    std::string lines;
    for (std::size_t k = i * linesPerText; k < std::min((i + 1) * linesPerText, bonuses.size()); ++k)
      lines += (lines.empty() ? "<sprite name=bullet>" : "\n<sprite name=bullet>") + bonuses[k];
    SafeSetActive(bonusesTexts_[i], !lines.empty());
    NullSafeSetText(bonusesTexts_[i], lines);
  }
  for (engine::SceneObject* tile : std::vector(rewardItemsGroup_->Children())) tile->Destroy();
  for (auto& item : GenerateInventoryItemsFromString(row.GetOr("levelUpReward", ""))) {
    RewardItemPanel& tile = rewardPrefab_.Copy(rewardItemsGroup_.Get());
    tile.Object().SetActive(true);
    tile.setItem(std::move(item), false);
  }
}

void VIPDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind.Value("isCorvaneRaid", isCorvaneRaid_);
  bind("vipLevelText", vipLevelText_);
  bind("vipExpText", vipExpText_);
  bind("vipProgressSlider", vipProgressSlider_);
  bind.List("levels", levels_).Cells<VIPLevelScrollViewContentCell>(this);
}

const Table& VIPDialogController::Levels() const {
  return isCorvaneRaid_ ? GameData::Current().corvaneRaidVIPLevelsData : GameData::Current().vipLevelsData;
}

void VIPDialogController::BeginScreen() {
  const ClientAccountData& player = LocalPlayer();
  vipLevel_ = isCorvaneRaid_ ? player.CorvaneRaidVIPLevel() : player.AccountVIPLevel();
  const std::int64_t xp = isCorvaneRaid_ ? player.CorvaneRaidVIPXP() : player.AccountVIPXP();
  NullSafeSetTextFromLoc(vipLevelText_, Prefix() + "level", {vipLevel_});
  const bool isHighest = vipLevel_ >= NumberOfCellsInTable();
  if (isHighest)
    NullSafeSetTextFromLoc(vipExpText_, Prefix() + "exp_maxed");
  else
    NullSafeSetTextFromLoc(vipExpText_, Prefix() + "exp_progress",
                           {xp, Levels()[static_cast<std::size_t>(vipLevel_)].GetOr("xpRequired", 0)});
  vipProgressSlider_->SetValue(isHighest        ? 1
                               : isCorvaneRaid_ ? player.PercentTowardsNextCorvaneRaidVIPLevel()
                                                : player.PercentTowardsNextVIPLevel());
}

int VIPDialogController::NumberOfCellsInTable() { return static_cast<int>(Levels().Size()); }

void VIPDialogController::ConfigureCellForIndex(VIPLevelScrollViewContentCell& cell, int index) {
  cell.SetLevel(Levels(), index + 1, vipLevel_ > index, Prefix());
}

}  // namespace corvane
