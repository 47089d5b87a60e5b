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

/// How much the player can store. Heroes are counted apart as HeroRegular, HeroShadowEthereal, and both in reserve;
/// besides, equipment and jewels have a capacity. Asking for plain heroes throws ArgumentError.
class InventoryData {
 public:
  static constexpr std::int32_t UNLIMITED = -1;

  explicit InventoryData(const ClientAccountData& account) : account_(account) {}
  /// Until the server has said what the limits are, there are none.
  void Set(const QxInventory_InventoryData& record);

  /// Decides for everybody whether more items fit.
  bool HasSufficientInventoryCapacity(QxItem_InventoryType type, std::int32_t numNewItems) const {
    return RoomFor(type, numNewItems) == Room::Enough;
  }
  enum class Room { Enough, CanBeBought, Full };
  Room RoomFor(QxItem_InventoryType type, std::int32_t numNewItems) const;

  /// What counts; -1 for items that have no capacity.
  std::int32_t GetCurrentNumItems(QxItem_InventoryType type) const;
  /// With the steps bought and with perks, or UNLIMITED.
  std::int32_t GetInventoryLimit(QxItem_InventoryType type) const;
  std::int32_t GetInventoryHardLimit(QxItem_InventoryType type) const;  ///< no step goes beyond
  std::int32_t GetInventoryLevel(QxItem_InventoryType type) const;      ///< how many steps were bought

  /// What the next step would add; 0 when there is none.
  std::int32_t GetInventoryAddedCapacity(QxItem_InventoryType type) const;
  bool CanAddInventoryCapacity(QxItem_InventoryType type) const { return GetInventoryAddedCapacity(type) > 0; }
  /// Ids of the store's offers that sell the next step.
  std::vector<std::string> GetInventoryUpgradeOffers(QxItem_InventoryType type) const;

  /// Keys of what the player reads when nothing more fits; empty for items without a capacity.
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
