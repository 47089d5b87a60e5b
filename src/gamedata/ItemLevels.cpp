/*
 * Looks up the level rows of equipment and jewels, and derives level limits, upgrade costs and
 * unequip costs from them. Rows are found by a key of stars and level, with a prefix for crowns.
 * The public functions choose the table, prefix and price column, and the helpers above them do
 * the shared calculation. Each function takes the game data as a parameter.
 */
#include "gamedata/ItemLevels.h"

#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "protocol/EnumNames.h"

namespace corvane {
namespace {

// 5 stars at level 12 give "5_12"; for a crown the callers put "crown_" in front.
std::string LevelKey(std::int32_t stars, std::int32_t level) {
  return std::to_string(stars) + '_' + std::to_string(level);
}

/// Each level is rounded separately, because levels can be bought one by one.
std::int32_t UpgradeCost(const CSVRowByKey& levels, const std::string& prefix, std::int32_t stars, std::int32_t level,
                         std::int32_t targetLevel, const Column& price, float decrease) {
  std::int32_t cost = 0;
  // The row of a level holds the price of reaching it, so going from 3 to 5 adds rows 4 and 5 but
  // not 3. If the target is not above the level, the cost is 0.
  while (level < targetLevel) {
    const Row next = levels.At(prefix + LevelKey(stars, ++level));
    // With a decrease of 0.1, two levels at 14 cost 13 each, so 26; rounding the sum of 25.2 would
    // give 25. The saturating addition keeps a large total from overflowing.
    cost = SaturatingAdd(cost, RoundToInt32(static_cast<float>(next.GetOr(price, 0)) * (1 - decrease)));
  }
  return cost;
}

std::int32_t UnequipCost(const Row& row, float decrease) {
  const auto price = static_cast<float>(row.Get<std::int32_t>("unequipPrice"));
  // This truncates where upgrades round: 99 with a decrease of 0.5 costs 49. A decrease of 1 or
  // more gives 0, so the price cannot become negative.
  return decrease >= 1 ? 0 : TruncateToInt32(price * (1 - decrease));
}

/// Returns the limit from the game definitions for a slot or jewel type, or the highest level in the table.
std::int32_t MaxLevel(std::string_view kind, std::int32_t stars, const std::map<std::int32_t, std::int32_t>& inTable,
                      const GameData& data) {
  // The list has one limit per number of stars, starting with 1, so 5 stars use the fifth entry. A
  // list that is too short for the stars is passed over in favour of the table.
  const auto* limits = data.equipmentMaxLevelOverride.Find(kind);
  if (limits && stars > 0 && limits->size() >= static_cast<std::size_t>(stars))
    return (*limits)[static_cast<std::size_t>(stars - 1)];
  const auto found = inTable.find(stars);
  if (found != inTable.end()) return found->second;
  throw KeyError("No item has " + std::to_string(stars) + " stars.");
}

}  // namespace

Row FindEquipmentLevel(std::int32_t stars, std::int32_t level, bool isCrown, const GameData& data) {
  return data.equipmentLevelsData.Find((isCrown ? "crown_" : "") + LevelKey(stars, level));
}

Row FindJewelLevel(std::int32_t stars, std::int32_t level, const GameData& data) {
  return data.jewelLevelsData.Find(LevelKey(stars, level));
}

// The slot matters only for the limits in the game definitions; the fallback table is shared by
// all slots.
std::int32_t getMaxLevelForEquipmentOfStars(std::int32_t stars, QxEquipment_SlotType slot, const GameData& data) {
  return MaxLevel(convertToString(slot), stars, data.equipmentMaxLevelForStarsData, data);
}

std::int32_t getMaxLevelForJewelOfStars(std::int32_t stars, QxEquipment_JewelType type, const GameData& data) {
  return MaxLevel(convertToString(type), stars, data.jewelMaxLevelForStarsData, data);
}

std::int32_t getUpgradeCostForEquipment(std::int32_t stars, std::int32_t level, std::int32_t targetLevel,
                                        bool isArtifact, bool isCrown, float decrease, const GameData& data) {
  // Items other than crowns are looked up under the slot none, so their limit here does not depend
  // on where they are worn.
  const auto slot = isCrown ? QxEquipment_SlotType::crown : QxEquipment_SlotType::none;
  // The target is cut to the highest level, so levels beyond it add no cost. The crown flag is
  // checked before the artifact flag and wins if both are set.
  return UpgradeCost(data.equipmentLevelsData, isCrown ? "crown_" : "", stars, level,
                     std::min(targetLevel, getMaxLevelForEquipmentOfStars(stars, slot, data)),
                     isCrown      ? "crown_currency_required"
                     : isArtifact ? "artifact_xp_required"
                                  : "soft_currencyRequired",
                     decrease);
}

std::int32_t getUpgradeCostForJewel(std::int32_t stars, std::int32_t level, std::int32_t targetLevel,
                                    QxEquipment_JewelType type, float decrease, const GameData& data) {
  const bool isAbility = type == QxEquipment_JewelType::Ability;
  // The jewel type affects both the highest level and the price column: ability jewels use the
  // crown currency column.
  return UpgradeCost(data.jewelLevelsData, "", stars, level,
                     std::min(targetLevel, getMaxLevelForJewelOfStars(stars, type, data)),
                     isAbility ? "crown_currency_required" : "soft_currencyRequired", decrease);
}

std::int32_t getUnequipCostForEquipment(std::int32_t stars, std::int32_t level, bool isCrown, float decrease,
                                        const GameData& data) {
  // Uses the row of the item's present level, while an upgrade starts with the row after it.
  return UnequipCost(data.equipmentLevelsData.At((isCrown ? "crown_" : "") + LevelKey(stars, level)), decrease);
}

std::int32_t getUnequipCostForJewel(std::int32_t stars, std::int32_t level, float decrease, const GameData& data) {
  return UnequipCost(data.jewelLevelsData.At(LevelKey(stars, level)), decrease);
}

}  // namespace corvane
