#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/QxGukey.h"
#include "ui/screens/LoadedCallback.h"

namespace corvane {

class BasicDialogController;
class Character;
class Equipment;
class InventoryItem;
class Jewel;

// Actions with equipment and jewels. Each asks the player if necessary, then sends the request. `then` is called after
// the items have changed and the screen "Equipment" was notified.

/// If the hero already wears a piece in this slot, the player decides what happens to it.
void EquipPiece(const std::shared_ptr<Character>& hero, const std::shared_ptr<Equipment>& piece);
/// Costs gold. Requires enough space for all pieces.
void DoUnEquip(const std::vector<std::shared_ptr<Equipment>>& pieces, const QxGukey& heroID);
void UpgradePiece(const std::shared_ptr<Equipment>& piece, std::function<void()> then);

/// Puts the jewel into this socket. If there already is one, the player decides what happens to it.
void EquipJewel(const std::shared_ptr<Jewel>& jewel, const std::shared_ptr<Equipment>& piece, std::int32_t slotNum);
void UnequipJewel(const std::shared_ptr<Jewel>& jewel);
void UpgradeJewel(const std::shared_ptr<Jewel>& jewel, std::function<void()> then);

/// Returns true if jewels are set in this item. They are sold or destroyed with it.
bool HasJewels(const InventoryItem& item);
void SellItems(std::vector<QxGukey> items, std::function<void()> then);
/// Calls `sell`. If there are rare items or pieces with jewels among them, the player must confirm it first. `onAsked`
/// receives the question.
void ConfirmSale(const std::vector<std::shared_ptr<InventoryItem>>& items, std::function<void()> sell,
                 LoadedCallback<BasicDialogController> onAsked = {});
/// The same for items that the player owns.
void ConfirmSale(const std::vector<QxGukey>& items, std::function<void()> sell);
/// Asks for confirmation, with a warning for rare items and pieces with jewels.
void SellSingleItem(const InventoryItem& item, std::int32_t stars, bool isLegendary, std::function<void()> then);

/// Opens the store for this currency, or tells the player that there is no offer.
void OfferCurrencyForUpgrade(const std::string& currency);

}  // namespace corvane
