#pragma once

#include <functional>
#include <optional>
#include <string>

#include "protocol/store.h"

namespace corvane {

class StorePurchaseConfirmDialog;

/// Options of a purchase.
struct PurchaseOptions {
  /// Goods from the contextual store are delivered immediately. Others can be vouchers.
  QxStore_PurchaseContext context = QxStore_PurchaseContext::Store;
  /// Replaces the dialog named by the offer, only for game currencies. Empty uses the default dialog.
  std::optional<std::string> confirmDialogName = {};
  bool showConfirmDialog = true;  ///< only for real money: false uses the default dialog instead of the offer's own
  std::string nameKey = {};       ///< name in the confirmation; empty uses the offer's name
  /// Called after the purchase. Not called if nothing was attempted, if the player cancels the payment, or after
  /// purchases with real money in the contextual store.
  std::function<void(bool success)> onResponse = {};
};

/// The standard way to buy an offer: asks the player, checks the conditions, buys, and reports the result. If the
/// player cannot pay, opens the shop for the missing currency.
void ConsiderPurchaseOffer(const QxStore_OfferItem& offer, PurchaseOptions options = {});

/// Does not ask, because the player has already confirmed.
void CheckEligibilityAndBuy(const QxStore_OfferItem& offer, PurchaseOptions options = {});

struct ConfirmDialogCallbacks {
  std::function<void()> onConfirmed = {};
  std::function<void()> onCancelled = {};
  std::function<void(StorePurchaseConfirmDialog&)> onCloseClicked = {};  ///< must close the dialog itself
};
/// The dialog must be a `StorePurchaseConfirmDialog`.
void DisplayConfirmOfferDialogWithOfferAndName(const QxStore_OfferItem& offer, const std::string& confirmDialogName,
                                               ConfirmDialogCallbacks callbacks);

}  // namespace corvane
