#include "features/equipment/ItemActions.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "features/equipment/ItemDialogs.h"
#include "features/equipment/events.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/Services.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "protocol/item.h"
#include "ui/RunningTutorials.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using Then = std::function<void()>;

void Refresh() { EventManager::Fire(RefreshEquipmentScreenEvent()); }

/// Calls `done` or `failed`. Without `failed`, tells the player the reason. Ignores lost connections, which the login
/// restores.
template <class Request>
void Ask(Request request, const char* what, Then done, std::function<void(ResponseResult result)> failed = {},
         const RequestOptions& options = {}) {
  CommsManager::Instance().Request(
      std::move(request), options,
      [what, done = std::move(done), failed = std::move(failed)](ResponseResult result, auto* response) {
        if (response && response->success) return done();
        if (result == ResponseResult::CANCELLED) return;
        Logger::Error(std::string("Could not ") + what + ": " + (response ? response->failReasonStr : "timed out"));
        Refresh();  // the server may still have done it
        failed ? failed(result) : TellFailure(result, response);
      });
}

bool HasRoomFor(std::size_t pieces) {
  if (LocalPlayer().GetInventoryData().HasSufficientInventoryCapacity(QxItem_InventoryType::Equipment,
                                                                      static_cast<std::int32_t>(pieces)))
    return true;
  TellPlayer("inventory_full_start_mission_title", "inventory_full_unequipall_equipment_message");
  return false;
}

void SendEquip(const QxGukey& heroID, const Equipment& piece, bool destroyConfirmed) {
  QxHero_EquipEquipmentRequest request;
  request.heroId = heroID;
  request.equipmentId = piece.uniqueID;
  request.slot = piece.slot;
  request.destroyConfirmed = destroyConfirmed;
  const auto* tutorials = Services::Find<RunningTutorials>();
  std::function<void(ResponseResult)> failed;
  if (tutorials && tutorials->ScriptIsActive())  // the tutorial cannot continue
    failed = [](ResponseResult) {
      CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond");
    };
  Ask(
      std::move(request), "equip a piece",
      [] {
        EventManager::Fire(EquipmentEquippedEvent());
        EventManager::Fire(TutorialSignal(TutorialSignal::Kind::ItemEquip));
      },
      std::move(failed));
}

void SendEquipJewel(const QxGukey& jewelID, const QxGukey& pieceID, std::int32_t slotNum) {
  QxEquipment_EquipJewelRequest request;
  request.jewelID = jewelID;
  request.equipmentID = pieceID;
  request.slot = slotNum;
  Ask(std::move(request), "insert a jewel", [] { EventManager::Fire(EquipJewelResponseEvent()); });
}

void SendUnequipJewel(const Jewel& jewel, Then done) {
  QxEquipment_UnequipJewelRequest request;
  request.jewelID = jewel.uniqueID;
  request.equipmentID = jewel.equippedEquipmentID;
  Ask(std::move(request), "remove a jewel", std::move(done));
}

/// An item with an ability changes the abilities of its hero.
void ReloadAbilitiesOfWearer(const QxGukey& pieceID) {
  const auto piece = LocalPlayer().getEquipmentByID(pieceID);
  const auto hero = piece ? LocalPlayer().getHeroByID(piece->equippedHeroID) : nullptr;
  if (hero) hero->ReloadAbilities();
}

void Upgraded(const Then& then) {
  Refresh();
  if (then) then();
  EventManager::Fire(TutorialSignal(TutorialSignal::Kind::ItemUpgrade));
}

}  // namespace

// --- equipment ---

void EquipPiece(const std::shared_ptr<Character>& hero, const std::shared_ptr<Equipment>& piece) {
  if (!hero || !piece) return;
  Character::LoadEquipmentIfNeeded({hero}, [hero, piece] {
    const auto worn = hero->getEquipmentInSlot(piece->slot);
    if (!worn || worn->uniqueID == piece->uniqueID) return SendEquip(hero->uniqueID, *piece, false);
    ScreenDirector::Director().PushDialogWithKey(
        "EquipmentDestroyConfirm", [hero, piece, worn](EquipmentDestroyConfirmDialog& dialog) {
          dialog.setEquipment(worn, piece, !worn->IsArtifact() && worn->abilityKey.empty());
          dialog.onConfirmed = [hero, piece] { SendEquip(hero->uniqueID, *piece, true); };
          dialog.onDialogConfirmedReplace = [hero, piece, worn] {
            // This needs no free space, since the new piece leaves the inventory.
            QxHero_UnequipEquipmentRequest request;
            request.heroId = hero->uniqueID;
            request.equipmentId = worn->uniqueID;
            Ask(std::move(request), "unequip a piece", [hero, piece] {
              Refresh();
              SendEquip(hero->uniqueID, *piece, true);
            });
          };
        });
  });
}

void DoUnEquip(const std::vector<std::shared_ptr<Equipment>>& pieces, const QxGukey& heroID) {
  std::int64_t cost = 0;
  std::vector<QxGukey> ids;
  for (const auto& piece : pieces) {
    if (!piece) continue;
    cost += piece->UnequipPrice();
    ids.push_back(piece->uniqueID);
  }
  if (ids.empty() || !HasRoomFor(ids.size())) return;
  ScreenDirector::Director().PushDialogWithKey("UnequipConfirm", [=](UnequipConfirmDialog& dialog) {
    dialog.setCost(cost, ids.size() > 1);
    dialog.onConfirmed = [ids, heroID] {
      QxHero_UnequipEquipmentMultiRequest request;
      request.heroId = heroID;
      request.equipmentIds = ids;
      Ask(
          std::move(request), "unequip several pieces",
          [] {
            EventManager::Fire(EquipmentUnequippedEvent());
            Refresh();
          },
          [](ResponseResult result) {
            if (result == ResponseResult::FAILURE) return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("");
            TellPlayer("equipment_inventory_auto_equip_failure_title",
                       "equipment_inventory_unequip_all_failure_message");
          });
    };
  });
}

void UpgradePiece(const std::shared_ptr<Equipment>& piece, Then then) {
  if (!piece) return;
  QxEquipment_UpgradeEquipmentRequest request;
  request.equipmentID = piece->uniqueID;
  request.equippedHeroID = piece->equippedHeroID;
  Ask(std::move(request), "upgrade a piece", [piece, then = std::move(then)] {
    if (!piece->abilityKey.empty()) ReloadAbilitiesOfWearer(piece->uniqueID);
    if (piece->IsMaxLevel() &&
        piece->stars >= GameData::Current().gameDefs.GetOr("chatEvent_equipmentMaxStarsThreshold", 6))
      EventManager::Fire(EquipmentMaxLevelEvent(piece));
    Upgraded(then);
  });
}

// --- jewels ---

void EquipJewel(const std::shared_ptr<Jewel>& jewel, const std::shared_ptr<Equipment>& piece, std::int32_t slotNum) {
  if (!jewel || !piece || slotNum < 0 || static_cast<std::size_t>(slotNum) >= piece->jewelSlots.size()) return;
  const auto old = piece->jewelSlots[static_cast<std::size_t>(slotNum)].jewel;
  const auto send = [jewelID = jewel->uniqueID, pieceID = piece->uniqueID, slotNum] {
    SendEquipJewel(jewelID, pieceID, slotNum);
  };
  if (!old) return send();
  ScreenDirector::Director().PushDialogWithKey(
      "JewelDestroyConfirm", [old, jewel, send](JewelDestroyConfirmDialog& dialog) {
        dialog.setJewel(old, jewel, old->jewelType != QxEquipment_JewelType::Ability);
        dialog.onConfirmed = send;
        dialog.onDialogConfirmedReplace = [old, send] {
          SendUnequipJewel(*old, [send] {
            Refresh();
            send();
          });
        };
      });
}

void UnequipJewel(const std::shared_ptr<Jewel>& jewel) {
  if (!jewel) return;
  ScreenDirector::Director().PushDialogWithKey("UnequipConfirm", [jewel](UnequipConfirmDialog& dialog) {
    dialog.setCost(jewel->UnequipPrice(), false);
    dialog.onConfirmed = [jewel] {
      SendUnequipJewel(*jewel, [pieceID = jewel->equippedEquipmentID] {
        ReloadAbilitiesOfWearer(pieceID);
        Refresh();
      });
    };
  });
}

void UpgradeJewel(const std::shared_ptr<Jewel>& jewel, Then then) {
  if (!jewel) return;
  QxEquipment_UpgradeJewelRequest request;
  request.jewelID = jewel->uniqueID;
  Ask(std::move(request), "upgrade a jewel", [jewel, then = std::move(then)] {
    if (!jewel->abilityKey.empty()) ReloadAbilitiesOfWearer(jewel->equippedEquipmentID);
    Refresh();
    if (then) then();
  });
}

// --- selling and buying ---

bool HasJewels(const InventoryItem& item) {
  const auto* piece = dynamic_cast<const Equipment*>(&item);
  return piece && std::ranges::any_of(piece->jewelSlots, [](const auto& socket) { return socket.jewel != nullptr; });
}

void SellItems(std::vector<QxGukey> items, Then then) {
  // Items can disappear while the player is asked.
  std::erase_if(items, [](const QxGukey& id) { return !LocalPlayer().Owns(id); });
  if (items.empty()) return;
  QxItem_SellItemsRequest request;
  request.itemIDs = std::move(items);
  Ask(
      std::move(request), "sell items",
      [then = std::move(then)] {
        Refresh();
        if (then) then();
      },
      [](ResponseResult) { TellPlayer("Error", "Error selling items"); }, {.timeout = 30});
}

void ConfirmSale(const std::vector<std::shared_ptr<InventoryItem>>& items, Then sell,
                 LoadedCallback<BasicDialogController> onAsked) {
  std::int32_t stars = 0;
  bool hasLegendary = false, hasJewels = false;
  for (const auto& item : items) {
    const auto* piece = dynamic_cast<const Equipment*>(item.get());
    const auto* jewel = dynamic_cast<const Jewel*>(item.get());
    stars = std::max(stars, piece ? piece->stars : jewel ? jewel->stars : 0);
    hasLegendary = hasLegendary || (piece && piece->rarity == QxEquipment_Rarity::Legendary);
    hasJewels = hasJewels || (item && HasJewels(*item));
  }
  if (stars <= 5 && !hasLegendary && !hasJewels) return sell();
  std::string message;
  if (stars == 6) message += Localized("label_sell_item_multi_high_star", {stars}) + '\n';
  if (stars > 6) message += Localized("label_sell_item_multi_high_star_rank", {stars - 5}) + '\n';
  if (hasLegendary) message += Localized("label_sell_item_multi_legendary") + '\n';
  if (hasJewels) message += Localized("label_sell_item_multi_jewels") + '\n';
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "label_sell_item_single_title",
                                                   .message = message + Localized("label_sell_item_multi_message"),
                                                   .onConfirmed = std::move(sell),
                                                   .showsCancelButton = true},
                                                  std::move(onAsked));
}

void ConfirmSale(const std::vector<QxGukey>& items, Then sell) {
  std::vector<std::shared_ptr<InventoryItem>> own;
  for (const QxGukey& id : items) {
    own.push_back(LocalPlayer().getEquipmentByID(id));
    if (!own.back()) own.back() = LocalPlayer().getJewelByID(id);
  }
  ConfirmSale(own, std::move(sell));
}

void SellSingleItem(const InventoryItem& item, std::int32_t stars, bool isLegendary, Then then) {
  std::string message;
  if (stars > 6) message += Localized("label_sell_item_single_high_star_rank", {stars - 5}) + '\n';
  if (stars == 6) message += Localized("label_sell_item_single_high_star", {stars}) + '\n';
  if (isLegendary) message += Localized("label_sell_item_single_legendary") + '\n';
  if (HasJewels(item)) message += Localized("label_sell_item_single_jewels") + '\n';
  message += Localized("label_sell_item_single_message", {item.GetSellPriceString()});
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "label_sell_item_single_title",
       .message = message,
       .onConfirmed = [id = item.uniqueID, then = std::move(then)] { SellItems({id}, then); },
       .showsCancelButton = true});
}

void OfferCurrencyForUpgrade(const std::string& currency) {
  if (PresentStoreContextualDialogForCurrencyID(currency)) return;
  TellPlayer("equipment_inventory_upgrade", "insufficient_currency");
}

}  // namespace corvane
