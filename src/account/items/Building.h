#pragma once

#include <span>

#include "account/items/InventoryItem.h"

namespace corvane {

class QxItem_BuildingItem;

/// A building of the player's outpost. Level 0 means that it is not built yet.
class Building final : public InventoryItem {
 public:
  explicit Building(const QxItem_BuildingItem& record);
  static std::shared_ptr<Building> fromInventoryItem(const QxItem_BuildingItem& record);
  void updateFromServerMessage(const QxItem_BuildingItem& record);

  const std::string& GetBuildingKey() const { return buildingKey_; }
  std::int32_t GetLevel() const { return level_; }
  /// Returns the key of the next level in the table of building levels.
  std::string GetUpgradeLevelKey() const;
  bool IsMaxLevel() const;
  /// True if the player cannot build it yet. Checks all conditions, so that every invalid one is reported.
  bool IsLocked() const;

  /// A condition for a building, with its name and arguments, such as "MinAccountLevel 10". Features add their own.
  /// Errors are reported and count as not met.
  struct Condition {
    std::string name;
    std::size_t words;  ///< including the name
    std::function<bool(std::span<const std::string_view> words)> isMet;
  };
  static void AddCondition(Condition condition);

 private:
  bool IsMet(std::string_view condition) const;

  std::string buildingKey_;
  std::int32_t level_ = 0;
};

}  // namespace corvane
