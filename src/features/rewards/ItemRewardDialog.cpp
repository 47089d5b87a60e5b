#include "features/rewards/ItemRewardDialog.h"

#include <algorithm>

#include "account/ItemManager.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "engine/ui/Graphic.h"
#include "features/rewards/RewardItemPanel.h"
#include "features/rewards/RewardItems.h"
#include "gamedata/GameData.h"
#include "protocol/currency.h"
#include "protocol/hero.h"
#include "protocol/item.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/texts/FloatyTextManagerReward.h"

namespace corvane {
namespace {

/// Heroes that are given early in the story. They float up as texts, like small rewards.
constexpr std::string_view dontFloatyHeroes[] = {"paladin_fire", "monk_fire", "pistoleer_water", "minotaur_nature"};

bool Floats(const QxCurrency_Pair& pair) {
  const CurrencyData* currency = GameData::Current().currencyData.Find(pair.currencyKey);
  return currency && currency->FloatyType != FloatyTextType::Normal;
}

bool IsSmall(const QxReward_RewardDefinition& rewards) {
  return rewards.equipmentRewards.empty() && rewards.jewelRewards.empty() &&
         std::ranges::all_of(rewards.currencyAwarded,
                             [](const auto& pair) { return pair.currencyAmount <= 0 || Floats(pair); });
}

bool IsUsableInCombat(const QxItem_HeroItem& record) {
  const auto hero = std::dynamic_pointer_cast<Character>(InventoryItem::factory(record));
  return hero && hero->IsUsableInCombat();
}

bool VouchersFloat(const QxReward_RewardDefinition& rewards) {
  if (IsSmall(rewards) && std::ranges::none_of(rewards.heroRewards, IsUsableInCombat)) return true;
  const auto& currencies = rewards.currencyAwarded;
  return !currencies.empty() && ItemManager::IsCurrencyFragmentItem(currencies.front().currencyKey);
}

}  // namespace

void ItemRewardDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("rewardItemPanels", rewardItemPanels_);
}

void ItemRewardDialog::BeginScreen() {
  ScreenDialogController::BeginScreen();
  for (const auto& panel : rewardItemPanels_) panel->Object().SetActive(false);
}

void ItemRewardDialog::show(const QxReward_RewardDefinition& rewards, ItemRewardDialogStyle style,
                            bool disableAutoConfirmOnZeroRewards) {
  Presentation how{.floaty = IsSmall(rewards), .disableAutoConfirmOnZeroRewards = disableAutoConfirmOnZeroRewards};
  switch (style) {
    case ItemRewardDialogStyle::Voucher:
      how.floaty = VouchersFloat(rewards);
      break;
    case ItemRewardDialogStyle::Mission:
    case ItemRewardDialogStyle::Story:
      how.floaty &= std::ranges::all_of(rewards.heroRewards, [](const QxItem_HeroItem& hero) {
        return std::ranges::find(dontFloatyHeroes, hero.heroKey) != std::end(dontFloatyHeroes);
      });
      break;
    case ItemRewardDialogStyle::Combat:
      how.floaty &= rewards.heroRewards.empty();
      how.canSell = true;
      how.postDelay = 1;
      break;
    case ItemRewardDialogStyle::NeverFloaty:
      how.floaty = false;
      how.canSell = true;
      break;
    case ItemRewardDialogStyle::AllFloaty:
      how.floaty = true;
      break;
    case ItemRewardDialogStyle::Default:
      break;
  }
  show(rewards, how);
}

void ItemRewardDialog::show(const QxReward_RewardDefinition& rewards, const Presentation& how) {
  canSell_ = how.canSell;
  std::size_t shown = 0;
  for (auto& item : RewardedItems(rewards)) addReward(std::move(item), shown++, !how.floaty);
  const auto addCurrency = [&](const QxCurrency_Pair& pair) {
    if (pair.currencyAmount >= 1)
      addReward(std::make_shared<CurrencyItem>(pair, BonusOf(rewards, pair.currencyKey)), shown++, !how.floaty);
  };
  std::ranges::for_each(rewards.currencyAwarded, addCurrency);
  if (how.floaty) {
    QxCurrency_Pair experience;
    experience.currencyKey = "account_xp";
    experience.currencyAmount = rewards.accountXPReward;
    addCurrency(experience);
  }
  for (std::size_t i = shown; i < rewardItemPanels_.size(); ++i) rewardItemPanels_[i]->Object().SetActive(false);

  if (shown == 0 && !how.disableAutoConfirmOnZeroRewards) return DialogDidConfirm();
  if (!how.floaty) return;
  if (auto* background = Object().Get<engine::Graphic>()) background->SetEnabled(false);
  for (engine::SceneObject* child : Object().Children()) child->SetActive(false);
  if (how.postDelay < 0) return DialogDidConfirm();
  Run([](ItemRewardDialog& self, float seconds) -> engine::Routine {
    co_await engine::Seconds(seconds);
    self.DialogDidConfirm();
  }(*this, static_cast<float>(shown) * FloatyTextManagerReward::FLOATY_REWARD_DELAY + how.postDelay));
}

void ItemRewardDialog::addReward(std::shared_ptr<InventoryItem> item, std::size_t index, bool useRewardPanel) {
  if (useRewardPanel && index < rewardItemPanels_.size()) {
    rewardItemPanels_[index]->Object().SetActive(true);
    rewardItemPanels_[index]->setItem(std::move(item), canSell_);
    return;
  }
  FloatyTextManagerReward* texts = FloatyTextManagerReward::Instance();
  if (!texts) return;
  if (const auto* currency = dynamic_cast<const CurrencyItem*>(item.get()))
    texts->factoryCurrency(*currency);
  else if (const auto* hero = dynamic_cast<const Character*>(item.get()))
    texts->factoryHero(*hero);
  else if (const auto* piece = dynamic_cast<const Equipment*>(item.get()))
    texts->factoryEquipment(*piece);
  else
    Logger::Warning("Attempting to add FloatyReward that is not recognized", Logger::LocalOnly,
                    {{"itemType", std::to_string(static_cast<int>(item->type))}});
}

QxWorldMap_RaidItemSellInfoRecord ItemRewardDialog::GetSellInfo() const {
  const auto sells = [&](QxItem_InventoryType type) {
    return std::ranges::any_of(rewardItemPanels_, [type](const auto& panel) { return panel->GetSell(type); });
  };
  QxWorldMap_RaidItemSellInfoRecord info;
  info.sellEquipment = sells(QxItem_InventoryType::Equipment);
  info.sellJewel = sells(QxItem_InventoryType::Jewel);
  return info;
}

void ItemRewardDialog::DialogDidConfirm() {
  if (std::exchange(confirmed_, true)) return;
  if (sellOnConfirm) SellMarkedItems(rewardItemPanels_);
  const std::string talk = std::exchange(postScreenQuestConvoKey_, {});
  ScreenDialogController::DialogDidConfirm();
  if (!talk.empty()) EventManager::Fire(QuestConvoRequested(talk));
}

}  // namespace corvane
