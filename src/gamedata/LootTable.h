#pragma once

#include <span>

#include "foundation/Json.h"
#include "protocol/item.h"

namespace corvane {

/// One possible reward.
class LootTableItem {
 public:
  /// Throws FormatError or KeyError for a reward without a drop chance.
  explicit LootTableItem(JsonObject properties);

  float dropChance() const { return dropChance_; }
  /// The text under a key of the reward, if it has one.
  std::optional<std::string> getKeyValue(std::string_view keyName) const;
  std::string ToString() const;

  QxItem_ItemDefinition itemDefinition;

 private:
  JsonObject properties_;
  float dropChance_;
};

/// Rewards, each as likely as its drop chance says, and a chance of none.
class LootTable {
 public:
  /// Throws FormatError or KeyError when there are no rewards, or one cannot be weighed.
  explicit LootTable(const JsonObject& data);

  using Texts = std::span<const std::string>;
  /// Null when the roll gives nothing.
  const LootTableItem* rollLootTableOrNil() const { return rollLootTableOrNilWithOmissions({}, {}); }
  /// Without the rewards whose value under the key is omitted; those that are boosted become likelier.
  const LootTableItem* rollLootTableOrNilWithOmissions(Texts omitted, std::string_view keyName) const {
    return rollLootTableOrNilWithOmissions(omitted, {}, 1, keyName);
  }
  const LootTableItem* rollLootTableOrNilWithOmissions(Texts omitted, Texts boosted, float boost,
                                                       std::string_view keyName) const;
  /// Only rewards whose value under the key is allowed, or that have none.
  const LootTableItem* rollLootTableOrNilWithinKeySet(Texts allowed, std::string_view keyName) const;

  float failureChance() const { return failureChance_; }
  const std::vector<LootTableItem>& rewards() const { return rewards_; }

 private:
  const LootTableItem* Roll(std::span<const std::int64_t> weights) const;

  std::vector<LootTableItem> rewards_;
  std::vector<std::int64_t> weights_;
  float failureChance_;
};

}  // namespace corvane
