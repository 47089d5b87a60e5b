#pragma once

#include <span>

#include "account/items/InventoryItem.h"

namespace corvane {

class QxItem_BuildingItem;

/// A building of the player's outpost. At level 0 it is not built yet.
class Building final : public InventoryItem {
 public:
  explicit Building(const QxItem_BuildingItem& record);
  static std::shared_ptr<Building> fromInventoryItem(const QxItem_BuildingItem& record);
  void updateFromServerMessage(const QxItem_BuildingItem& record);

  const std::string& GetBuildingKey() const { return buildingKey_; }
  std::int32_t GetLevel() const { return level_; }
  /// Of its next level in the table of building levels.
  std::string GetUpgradeLevelKey() const;
  bool IsMaxLevel() const;
  /// Whether it may not be built yet. All of its conditions are tested, so that each that is malformed is reported.
  bool IsLocked() const;

  /// A condition for building it: its name and some words, such as "MinAccountLevel 10". Features add theirs.
  /// What it throws is reported, and counts as not met.
  struct Condition {
    std::string name;
    std::size_t words;  ///< the name included
    std::function<bool(std::span<const std::string_view> words)> isMet;
  };
  static void AddCondition(Condition condition);

 private:
  bool IsMet(std::string_view condition) const;

  std::string buildingKey_;
  std::int32_t level_ = 0;
};

}  // namespace corvane
