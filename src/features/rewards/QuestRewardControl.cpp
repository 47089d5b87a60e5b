/*
 * Fills a row of slots with the rewards of a quest. The static method hands out the slots in a
 * fixed order and hides those left over. Each slot shows a picture, a quantity and a tooltip, and
 * keeps its key in itemName_, which a later long press reads.
 */
#include "features/rewards/QuestRewardControl.h"

#include "account/AccountCurrencyData.h"
#include "account/ItemManager.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/ui/Text.h"
#include "features/quests/QuestInfo.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "ui/controls/LongPressEventTrigger.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

struct Words {
  std::string title, more;
};

// Empty for a single item, so the tooltip mentions an amount from 2 upwards.
std::string AmountOf(const QuestRewardItem& item) {
  return item.amount > 1 ? Localized("questui_tooltip_reward_amount", {item.amount}) : "";
}

// The first matching kind wins. Heroes get no words, because a long press opens their summary
// instead. For a currency, a hint takes the place of the amount. Unknown keys give empty words.
Words WordsFor(const QuestRewardItem& item) {
  const GameData& data = GameData::Current();
  if (ItemManager::IsHeroItem(item.name)) return {};
  if (data.currencyData.Has(item.name)) {
    const std::string hint = AccountCurrencyData::GetCurrencyHintForKey(item.name);
    return {Localized(AccountCurrencyData::GetCurrencyTitleForKeyAndAmount(item.name, item.amount)),
            hint.empty() ? AmountOf(item) : Localized(hint)};
  }
  if (const Row emblem = data.emblemsData.Find(item.name))
    return {Localized(emblem.GetOr("titleTextId", "")), AmountOf(item)};
  if (ItemManager::IsStoreEquipmentItem(item.name) || ItemManager::IsStoreJewelItem(item.name))
    return {ItemManager::GetItemLocalizedName(item.name), {}};
  if (ItemManager::IsConsumableItem(item.name)) return {Localized(item.name + "_desc"), {}};
  return {};
}

}  // namespace

void QuestRewardControl::OnCreated() {
  Object().GetOrAdd<LongPressEventTrigger>().onLongPress.Add([this] { OnLongPress(); });
}

void QuestRewardControl::ConfigureQuestRewardControlsForRewards(std::span<const engine::Ref<QuestRewardControl>> places,
                                                                std::span<const QuestRewardItem> items,
                                                                std::int32_t accountXp, bool airship) {
  if (places.size() < items.size()) Logger::Warning("Too many quest rewards for a quest");
  auto place = places.begin();
  if (accountXp >= 1 && place != places.end()) (*place++)->ConfigureForAccountXp(accountXp);
  if (airship && place != places.end()) (*place++)->ConfigureForAirship();
  // With 4 slots, experience, an airship and 1 item, the slots show these three in turn and the
  // last one is hidden. The loop ends with the slots, so surplus items are dropped.
  for (auto item = items.begin(); place != places.end(); ++place) {
    if (item == items.end())
      (*place)->HideQuestRewards();
    else
      (*place)->SetQuestRewardItem(*item++);
  }
}

void QuestRewardControl::ConfigureForAccountXp(std::int32_t amount) {
  // Clears the key of an earlier reward, or a long press could still open the summary of a hero
  // that this slot showed before.
  itemName_.clear();
  ShowSprite("account_xp");
  NullSafeSetTextFromLoc(rewardQuantity_, "questui_reward_amount", {amount});
  SafeRequest(toolTip_, {});
}

void QuestRewardControl::ConfigureForAirship() {
  itemName_ = ItemManager::GetAirshipItemName();
  ShowSprite(itemName_);
  NullSafeSetTextFromLoc(rewardQuantity_, "label_number", {1});
  SafeRequest(toolTip_, Localized("TotalAirshipsIncrease", {1}));
}

void QuestRewardControl::SetQuestRewardItem(const QuestRewardItem& item) {
  itemName_ = item.name;
  Object().SetActive(true);
  // The star level -1 makes SetRewardByKey look the stars up by key. It also requests a tooltip of
  // its own, so the request with the quest's words has to follow it.
  SetRewardByKey(item.name, -1, item.amount);
  const Words words = WordsFor(item);
  SafeRequest(toolTip_, words.title, words.more);
}

void QuestRewardControl::HideQuestRewards() { Object().SetActive(false); }

void QuestRewardControl::ShowSprite(const std::string& sprite) {
  Object().SetActive(true);
  SafeSetActive(rewardIcon_, true);
  SafeSetSpriteAsync(rewardIcon_, "atlas-items", sprite);
  // A slot may have shown an item before, so its stars and fragment mark have to go.
  HideStarWidgets();
  HideFragmentIcon();
}

void QuestRewardControl::OnLongPress() const {
  if (ItemManager::IsHeroItem(itemName_)) PresentCharacterSummaryDialogForCharacter(Character::FromHeroKey(itemName_));
}

}  // namespace corvane
