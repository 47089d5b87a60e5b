#include "features/launch/ItemDropsDialogController.h"

#include <charconv>

#include "account/ItemManager.h"
#include "account/items/Equipment.h"
#include "account/items/ItemTexts.h"
#include "account/items/Jewel.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/ui/Text.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Lookups.h"
#include "ui/controls/LongPressEventTrigger.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/heroes/StarWidget.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

void ItemDropsItemCell::Bind(engine::Binding& bind) {
  bind("itemImage", itemImage_);
  bind("itemNameDescText", itemNameDescText_);
  bind("itemSetBonusText", itemSetBonusText_, Need::Optional);
  bind("starsWidget", starsWidget_, Need::Optional);
  bind("rewardFragmentIcon", rewardFragmentIcon_, Need::Optional);
}

void ItemDropsItemCell::OnCreated() {
  itemImage_->Object().GetOrAdd<LongPressEventTrigger>().onLongPress.Add(
      Bound(this, [this] { PresentCharacterSummaryDialogForCharacter(hero_); }));
}

void ItemDropsItemCell::SetItemByKey(const std::string& itemKey, int starLevel) {
  const GameData& data = GameData::Current();
  std::string bundle = ItemManager::GetItemAssetBundleName(itemKey), sprite = ItemManager::GetItemAssetName(itemKey);
  std::string name = ItemManager::GetItemLocalizedName(itemKey), setBonus;
  int stars = 0, rank = 1;
  hero_ = ItemManager::IsHeroItem(itemKey) ? Character::FromHeroKey(itemKey) : nullptr;
  if (hero_) {
    sprite = hero_->Bundle();
    name = hero_->LocalizedName();
  } else if (data.equipmentData.Find(itemKey)) {
    const auto piece = Equipment::FromEquipmentKey(itemKey, starLevel);
    stars = piece->stars, rank = piece->Rank();
    name = piece->GetNameWithoutLevel();
    setBonus = piece->setBonusDesc();
  } else if (data.jewelData.Find(itemKey)) {
    const auto jewel = Jewel::FromJewelKey(itemKey, starLevel);
    stars = jewel->stars, rank = jewel->Rank();
    sprite = "jewel" + std::string(convertToString(jewel->jewelType));
    name = jewel->name();
  } else if (const Row emblem = data.emblemsData.Find(itemKey)) {
    bundle = "atlas-avatars";
    sprite = emblemIDToPath(itemKey, false);
    name = Localized(emblem.GetOr("titleTextId", ""));
  }
  if (!sprite.empty())
    SafeSetSpriteAsync(itemImage_, bundle, sprite, {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  SafeSetActive(itemImage_, !sprite.empty());
  NullSafeSetText(itemNameDescText_, name);
  NullSafeSetText(itemSetBonusText_, setBonus);
  SafeSetActive(itemSetBonusText_, !setBonus.empty());
  SafeSetActive(rewardFragmentIcon_, ItemManager::IsCurrencyFragmentItem(itemKey));
  SafeSetActive(starsWidget_, hero_ || stars > 0);
  if (!starsWidget_) return;
  if (hero_)
    starsWidget_->SetEntity(*hero_);
  else
    starsWidget_->SetStars(stars, rank, StarRankWidgetColor::Normal);
}

void ItemDropsScrollViewCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("groupName", groupName_);
  bind("itemDropCellParent", itemDropCellParent_);
  bind("itemDropPrefab", itemDropPrefab_);
}

void ItemDropsScrollViewCell::Show(const ItemDropData::DropInfo& drops) {
  SetSelectable(false);
  const auto text = [](const std::string& key) { return key.empty() ? "" : Localized(key); };
  NullSafeSetText(groupName_, text(drops.titleA) + text(drops.titleB));
  std::size_t count = 0;
  for (const std::string_view entry : Split(drops.items, ',')) {
    const auto parts = Split(entry, ':');
    if (parts.empty()) continue;
    int stars = 0;
    if (parts.size() > 1) std::from_chars(parts[1].data(), parts[1].data() + parts[1].size(), stars);
    if (count == itemCells_.size()) itemCells_.emplace_back(&itemDropPrefab_.Copy(itemDropCellParent_.Get()));
    itemCells_[count]->Object().SetActive(true);
    itemCells_[count++]->SetItemByKey(std::string(parts[0]), stars);
  }
  for (; count < itemCells_.size(); ++count) itemCells_[count]->Object().SetActive(false);
}

void ItemDropsDialogController::Bind(engine::Binding& bind) {
  BasicDialogController::Bind(bind);
  bind.List("groups", groups_).Cells<ItemDropsScrollViewCell>(this);
}

void ItemDropsDialogController::SetRowKey(const std::string& key) {
  const ItemDropData* drops = GameData::Current().itemDropsData.Find(key);
  ShowItems(*groups_, drops ? drops->drops : std::vector<ItemDropData::DropInfo>());
}

}  // namespace corvane
