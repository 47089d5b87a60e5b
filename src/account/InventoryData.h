#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace corvane {

class ClientAccountData;
class QxInventory_InventoryData;
enum class QxItem_InventoryType : std::uint8_t;

/// The player's storage limits. Regular heroes and shadow or ethereal ones have separate limits, in the barracks and in
/// reserve. Equipment and jewels have limits too. The types Hero and HeroInactive throw ArgumentError.
class InventoryData {
 public:
  static constexpr std::int32_t UNLIMITED = -1;

  explicit InventoryData(const ClientAccountData& account) : account_(account) {}
  /// Before this call, storage is unlimited.
  void Set(const QxInventory_InventoryData& record);

  /// Must be used for all checks of free storage.
  bool HasSufficientInventoryCapacity(QxItem_InventoryType type, std::int32_t numNewItems) const {
    return RoomFor(type, numNewItems) == Room::Enough;
  }
  enum class Room { Enough, CanBeBought, Full };
  Room RoomFor(QxItem_InventoryType type, std::int32_t numNewItems) const;

  /// Returns -1 for items without a limit.
  std::int32_t GetCurrentNumItems(QxItem_InventoryType type) const;
  /// Includes purchased steps and perks. Can be UNLIMITED.
  std::int32_t GetInventoryLimit(QxItem_InventoryType type) const;
  std::int32_t GetInventoryHardLimit(QxItem_InventoryType type) const;  ///< the limit after all steps
  std::int32_t GetInventoryLevel(QxItem_InventoryType type) const;      ///< number of purchased steps

  /// Returns the storage that the next step adds, or 0 if there is none.
  std::int32_t GetInventoryAddedCapacity(QxItem_InventoryType type) const;
  bool CanAddInventoryCapacity(QxItem_InventoryType type) const { return GetInventoryAddedCapacity(type) > 0; }
  /// Returns the ids of store offers for the next step.
  std::vector<std::string> GetInventoryUpgradeOffers(QxItem_InventoryType type) const;

  /// Return text keys for full storage. Empty for items without a limit.
  static std::string_view GetInventoryFullTitleStringID(QxItem_InventoryType type);
  static std::string_view GetInventoryFullMessageStringID(QxItem_InventoryType type);

 private:
  struct Limits {
    std::int32_t level = UNLIMITED;
    std::int32_t hardLimit = UNLIMITED;
  };
  const Limits& LimitsOf(QxItem_InventoryType type) const;

  const ClientAccountData& account_;
  std::map<QxItem_InventoryType, Limits> limits_;
};

}  // namespace corvane
