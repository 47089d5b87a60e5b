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

/// Whatever a player can own: heroes, equipment, jewels, airships, vouchers and buildings.
class InventoryItem {
 public:
  /// A new one, with a key of its own.
  explicit InventoryItem(QxItem_InventoryType type) : InventoryItem(type, QxGukey::NewRandom()) {}
  InventoryItem(QxItem_InventoryType type, const QxGukey& uniqueID) : uniqueID(uniqueID), type(type) {}
  explicit InventoryItem(const QxItem_InventoryItem& record);
  virtual ~InventoryItem() = default;

  QxGukey uniqueID;
  std::int32_t quantity = 1;
  const QxItem_InventoryType type;

  /// What the player gets for it; nothing for what cannot be sold.
  virtual AccountCurrencyData getSellPrice() const { return {}; }
  std::string GetSellPriceString() const { return getSellPrice().ToPriceString(); }

  /// The item of the record's kind; null for a record that is none.
  static std::shared_ptr<InventoryItem> factory(const QxItem_InventoryItem& record);
  /// The same of a record in its JSON form. Throws when it cannot be read.
  static std::shared_ptr<InventoryItem> factory(const JsonObject& json);

  /// Kinds of items that features own:
  ///   InventoryItem::AddKind(QxItem_InventoryType::Voucher, Voucher::fromInventoryItem);
  template <class Record, class Item>
  static void AddKind(QxItem_InventoryType type, std::shared_ptr<Item> (*make)(const Record&)) {
    Kinds()[type] = KindOf(make);
  }

  /// So many of the sprites that stand for stars in texts.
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
