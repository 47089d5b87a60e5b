/*
 * Reads rewards with their chances and picks one at random. Chances become integer weights, stored
 * in the same order as the rewards. Each kind of roll changes a copy of these weights, and Roll
 * then chooses by position, so the table itself stays unchanged and can be rolled repeatedly.
 */
#include "gamedata/LootTable.h"

#include <numeric>

#include "foundation/Numbers.h"
#include "foundation/Random.h"

namespace corvane {
namespace {

// Whole numbers make the sums exact: a chance of 0.25 weighs 250000. A chance far below one
// millionth rounds to 0.
constexpr float DROP_CHANCE_WEIGHT_MULTIPLIER = 1'000'000;

std::int32_t Weight(float chance) { return RoundToInt32(chance * DROP_CHANCE_WEIGHT_MULTIPLIER); }
std::int64_t Sum(std::span<const std::int64_t> weights) {
  return std::accumulate(weights.begin(), weights.end(), std::int64_t{0});
}
bool Contains(LootTable::Texts texts, const std::string& text) { return std::ranges::find(texts, text) != texts.end(); }

}  // namespace

// The chance is read from the member because the parameter has already been moved from. This
// relies on `properties_` being declared before `dropChance_`.
LootTableItem::LootTableItem(JsonObject properties)
    : properties_(std::move(properties)), dropChance_(properties_.Get<float>("drop_chance")) {
  itemDefinition.heroKey = properties_.Get<std::string>("hero_key", {});
  itemDefinition.jewelKey = properties_.Get<std::string>("jewel_key", {});
  itemDefinition.equipmentKey = properties_.Get<std::string>("equipment_key", {});
  itemDefinition.currencyKey = properties_.Get<std::string>("currency_key", {});
  itemDefinition.quantity = properties_.Get<std::int32_t>("currency_amount", 1);
}

std::optional<std::string> LootTableItem::getKeyValue(std::string_view keyName) const {
  const JsonValue* value = properties_.Find(keyName);
  return value && !value->IsNull() ? std::optional(value->To<std::string>(keyName)) : std::nullopt;
}

std::string LootTableItem::ToString() const {
  std::string text = "LootTableItem ";
  for (const auto& [name, value] : properties_) text += ' ' + name + '(' + value.ToOr<std::string>({}) + ')';
  return text;
}

LootTable::LootTable(const JsonObject& data) : failureChance_(data.Get<float>("failureChance", 0)) {
  for (const JsonValue& reward : data.GetArray("rewards")) {
    const JsonObject* properties = reward.AsObject();
    if (!properties) throw FormatError("A reward in the loot table is not an object.");
    // Both lists grow together, because Roll uses the position of a weight to find its reward.
    weights_.push_back(Weight(rewards_.emplace_back(*properties).dropChance()));
  }
}

const LootTableItem* LootTable::rollLootTableOrNilWithOmissions(Texts omitted, Texts boosted, float boost,
                                                                std::string_view keyName) const {
  std::vector<std::int64_t> weights = weights_;
  std::vector<std::size_t> raised;
  for (std::size_t i = 0; i < rewards_.size(); ++i) {
    const auto value = rewards_[i].getKeyValue(keyName);
    if (!value) continue;
    // Omission takes precedence over a boost. Rewards without the property keep their weight.
    if (Contains(omitted, *value))
      weights[i] = 0;
    else if (Contains(boosted, *value))
      raised.push_back(i);
  }
  const float share = (boost + 1) * boost / static_cast<float>(raised.size());
  for (const std::size_t i : raised) weights[i] += RoundToInt32(share * static_cast<float>(Sum(weights_)));
  return Roll(weights);
}

const LootTableItem* LootTable::rollLootTableOrNilWithinKeySet(Texts allowed, std::string_view keyName) const {
  std::vector<std::int64_t> weights = weights_;
  for (std::size_t i = 0; i < rewards_.size(); ++i) {
    const auto value = rewards_[i].getKeyValue(keyName);
    // The weight is cleared instead of removed, so that positions still match the rewards.
    if (value && !Contains(allowed, *value)) weights[i] = 0;
  }
  return Roll(weights);
}

const LootTableItem* LootTable::Roll(std::span<const std::int64_t> weights) const {
  const std::int64_t total = Sum(weights);
  // Nothing is left to choose from, for example because all rewards were omitted.
  if (total <= 0) return nullptr;
  std::int64_t left = Random::Between(0, total - 1) - Weight(failureChance_);
  if (left <= 0) return nullptr;
  // `left` is at least 1 here, so a reward with weight 0 cannot be chosen. With weights 300000 and
  // 700000, a value of 300000 gives the first reward and 300001 the second.
  for (std::size_t i = 0; i < weights.size(); ++i)
    if ((left -= weights[i]) < 1) return &rewards_[i];
  return nullptr;
}

}  // namespace corvane
