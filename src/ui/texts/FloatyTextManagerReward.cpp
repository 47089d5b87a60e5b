/*
 * Brings currencies, heroes and equipment into one common form and queues them, so that a single
 * routine can show them with pauses in between. Add starts the routine if none is running, and the
 * routine ends once it finds the queue empty after a pause. Tell bypasses the queue and shows its
 * message at once or not at all. Instance and Tell depend on the reference that OnCreated sets:
 * before that, one returns null and the other does nothing.
 */
#include "ui/texts/FloatyTextManagerReward.h"

#include "account/items/Equipment.h"
#include "battle/units/Character.h"
#include "engine/ui/Canvas.h"
#include "foundation/Localized.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "protocol/currency.h"
#include "ui/currency/CurrencyItem.h"

namespace corvane {
namespace {

engine::Ref<FloatyTextManagerReward> floatyRewards;

}  // namespace

FloatyTextManagerReward* FloatyTextManagerReward::Instance() { return floatyRewards.Get(); }

void FloatyTextManagerReward::Tell(const std::string& message) {
  if (floatyRewards && !floatyRewards->Shows())
    floatyRewards->factory(FloatyTextType::Normal, message, 0, floatyRewards->Object());
}

void FloatyTextManagerReward::OnCreated() { floatyRewards = this; }

void FloatyTextManagerReward::factoryCurrency(const CurrencyItem& currency, engine::SceneObject* container) {
  const CurrencyData* data = GameData::Current().currencyData.Find(currency.scrollCurrencyKey);
  // A key without currency data shows nothing.
  if (!data) return;
  Add({data->FloatyType == FloatyTextType::RewardSpecial ? FloatyTextType::RewardSpecial : FloatyTextType::Reward,
       Localized("rewardVis_item_with_quantity", {Localized(data->TitleSingularKey), currency.quantity}), "atlas-items",
       data->Icon, 0, container});
}

void FloatyTextManagerReward::factoryCurrency(std::span<const QxCurrency_Pair> currencies,
                                              std::span<const std::string> keys, engine::SceneObject* container) {
  // Sums keep the order in which their keys first appear. Amounts of 5, 0 and 7 for one listed key
  // give a single text with 12.
  std::vector<QxCurrency_Pair> sums;
  for (const QxCurrency_Pair& pair : currencies) {
    if (pair.currencyAmount <= 0 || std::ranges::find(keys, pair.currencyKey) == keys.end()) continue;
    const auto sum = std::ranges::find(sums, pair.currencyKey, &QxCurrency_Pair::currencyKey);
    if (sum == sums.end())
      sums.push_back(pair);
    else
      sum->currencyAmount = SaturatingAdd(sum->currencyAmount, pair.currencyAmount);
  }
  for (const QxCurrency_Pair& sum : sums) factoryCurrency(CurrencyItem(sum), container);
}

void FloatyTextManagerReward::factoryHero(const Character& hero, engine::SceneObject* container) {
  Add({FloatyTextType::RewardSpecial, hero.LocalizedName(), "atlas-avatars", hero.Bundle(), hero.Stars, container});
}

void FloatyTextManagerReward::factoryEquipment(const Equipment& piece, engine::SceneObject* container) {
  Add({FloatyTextType::RewardSpecial, piece.GetNameWithoutLevel(), "atlas-equipment", piece.GetImageName(), piece.stars,
       container});
}

void FloatyTextManagerReward::Add(FloatyReward reward) {
  if (!reward.container) reward.container = &Object();
  queue_.push_back(std::move(reward));
  if (!loop_.Running()) loop_ = Run(ShowOneAfterAnother());
}

engine::Routine FloatyTextManagerReward::ShowOneAfterAnother() {
  while (!queue_.empty()) {
    const FloatyReward reward = std::move(queue_.front());
    queue_.pop_front();
    // The container can have become null while the reward was queued. The reward is then dropped,
    // but the pause still follows.
    if (reward.container) {
      FloatyTextPrefab& text = factory(reward.type, reward.text, 0, *reward.container, 30);
      // Image and stars have to be set after factory, which clears both.
      text.setImage(reward.bundle, reward.sprite);
      text.SetStars(reward.stars);
    }
    // Counts what is left after this reward: none gives a pause of 1 s, two give 0.6 s, and four
    // or more give 0.2 s. Rewards added during a pause do not shorten it.
    const auto waiting = static_cast<double>(std::min<std::size_t>(queue_.size(), 4));
    co_await engine::Seconds(1 - 0.2 * waiting);  // faster if many are waiting
  }
}

}  // namespace corvane
