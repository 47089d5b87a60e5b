#pragma once

#include <span>

#include "foundation/Json.h"
#include "protocol/item.h"

namespace corvane {

/// A possible reward.
class LootTableItem {
 public:
  /// Throws FormatError or KeyError if the drop chance is missing.
  explicit LootTableItem(JsonObject properties);

  float dropChance() const { return dropChance_; }
  /// Returns the text of a property, if it exists.
  std::optional<std::string> getKeyValue(std::string_view keyName) const;
  std::string ToString() const;

  QxItem_ItemDefinition itemDefinition;

 private:
  JsonObject properties_;
  float dropChance_;
};

/// Rewards with their drop chances, and a chance of no reward.
class LootTable {
 public:
  /// Throws FormatError or KeyError if there are no rewards or a chance is invalid.
  explicit LootTable(const JsonObject& data);

  using Texts = std::span<const std::string>;
  /// Returns null if the roll gives no reward.
  const LootTableItem* rollLootTableOrNil() const { return rollLootTableOrNilWithOmissions({}, {}); }
  /// Excludes rewards whose property has one of the omitted values. Boosted rewards become more likely.
  const LootTableItem* rollLootTableOrNilWithOmissions(Texts omitted, std::string_view keyName) const {
    return rollLootTableOrNilWithOmissions(omitted, {}, 1, keyName);
  }
  const LootTableItem* rollLootTableOrNilWithOmissions(Texts omitted, Texts boosted, float boost,
                                                       std::string_view keyName) const;
  /// Includes only rewards whose property has an allowed value or is missing.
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
