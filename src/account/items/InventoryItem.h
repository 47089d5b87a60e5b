#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "account/AccountCurrencyData.h"
#include "foundation/QxGukey.h"

namespace corvane {

class JsonObject;
class QxItem_InventoryItem;
enum class QxItem_InventoryType : std::uint8_t;

/// Base of everything a player can own: heroes, equipment, jewels, airships, vouchers and buildings.
class InventoryItem {
 public:
  /// Creates an item with a new key.
  explicit InventoryItem(QxItem_InventoryType type) : InventoryItem(type, QxGukey::NewRandom()) {}
  InventoryItem(QxItem_InventoryType type, const QxGukey& uniqueID) : uniqueID(uniqueID), type(type) {}
  explicit InventoryItem(const QxItem_InventoryItem& record);
  virtual ~InventoryItem() = default;

  QxGukey uniqueID;
  std::int32_t quantity = 1;
  const QxItem_InventoryType type;

  /// Empty if the item cannot be sold.
  virtual AccountCurrencyData getSellPrice() const { return {}; }
  std::string GetSellPriceString() const { return getSellPrice().ToPriceString(); }

  /// Creates the item for a record. Returns null for unknown types and heroes.
  static std::shared_ptr<InventoryItem> factory(const QxItem_InventoryItem& record);
  /// Reads the record from JSON. Throws an error if it is invalid.
  static std::shared_ptr<InventoryItem> factory(const JsonObject& json);

  /// Registers items that features own:
  ///   InventoryItem::AddKind(QxItem_InventoryType::Voucher, Voucher::fromInventoryItem);
  template <class Record, class Item>
  static void AddKind(QxItem_InventoryType type, std::shared_ptr<Item> (*make)(const Record&)) {
    Kinds()[type] = KindOf(make);
  }

  /// Returns this many star sprites as text.
  static std::string starsFromInt(std::int32_t stars);

 private:
  struct Kind {
    std::function<std::unique_ptr<QxItem_InventoryItem>()> newRecord;
    std::function<std::shared_ptr<InventoryItem>(const QxItem_InventoryItem&)> make;
  };
  template <class Record, class Item>
  static Kind KindOf(std::shared_ptr<Item> (*make)(const Record&)) {
    return {[] { return std::make_unique<Record>(); },
            [make](const QxItem_InventoryItem& record) { return make(dynamic_cast<const Record&>(record)); }};
  }
  static std::map<QxItem_InventoryType, Kind>& Kinds();
};

}  // namespace corvane
