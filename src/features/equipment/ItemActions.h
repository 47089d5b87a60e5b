#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/QxGukey.h"

namespace corvane {

class Character;
class Equipment;
class InventoryItem;
class Jewel;

// What players do with their equipment and jewels. Each of these asks the player what has to be asked, and the server
// once. By the time that `then` is called the items have changed, and the screen "Equipment" has heard of it.

/// Where the hero wears something else, the player chooses what becomes of that.
void EquipPiece(const std::shared_ptr<Character>& hero, const std::shared_ptr<Equipment>& piece);
/// For gold, and only while there is room for all of them.
void DoUnEquip(const std::vector<std::shared_ptr<Equipment>>& pieces, const QxGukey& heroID);
/// What a failed upgrade does: show the reason, or log the player out.
enum class UpgradeFailure : bool { TellReason, LogOut };
void UpgradePiece(const std::shared_ptr<Equipment>& piece, UpgradeFailure failure, std::function<void()> then);

/// Sets it into that socket; the player chooses what becomes of a jewel that sits there.
void EquipJewel(const std::shared_ptr<Jewel>& jewel, const std::shared_ptr<Equipment>& piece, std::int32_t slotNum);
void UnequipJewel(const std::shared_ptr<Jewel>& jewel);
void UpgradeJewel(const std::shared_ptr<Jewel>& jewel, UpgradeFailure failure, std::function<void()> then);

void SellItems(std::vector<QxGukey> items, std::function<void()> then);
/// Asks first, and warns of what is rare.
void SellSingleItem(const InventoryItem& item, std::int32_t stars, bool isLegendary, std::function<void()> then);

/// The store for that currency, or why there is none.
void OfferCurrencyForUpgrade(const std::string& currency);

}  // namespace corvane
