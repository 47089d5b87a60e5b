#pragma once

#include <functional>
#include <optional>
#include <string>

#include "protocol/store.h"

namespace corvane {

class StorePurchaseConfirmDialog;

/// How an offer is bought, and who wants to know.
struct PurchaseOptions {
  /// In the contextual store the goods come at once; elsewhere they may be kept for the player.
  QxStore_PurchaseContext context = QxStore_PurchaseContext::Store;
  /// In place of the dialog that the offer names; empty: the usual one.
  std::optional<std::string> confirmDialogName = {};
  bool showConfirmDialog = true;  ///< false: the usual dialog for what costs real money
  std::string nameKey = {};       ///< what the thanks call it; empty: as the offer does
  /// How it ended. Not called when nothing was tried.
  std::function<void(bool success)> onResponse = {};
};

/// The one way to buy an offer: asks the player, checks what can be checked here, buys, and tells how it went. Who
/// cannot pay is led to the shop for what is missing.
void ConsiderPurchaseOffer(const QxStore_OfferItem& offer, PurchaseOptions options = {});

/// The same without asking, for what the player has confirmed already.
void CheckEligibilityAndBuy(const QxStore_OfferItem& offer, PurchaseOptions options = {});

struct ConfirmDialogCallbacks {
  std::function<void()> onConfirmed = {};
  std::function<void()> onCancelled = {};
  std::function<void(StorePurchaseConfirmDialog&)> onCloseClicked = {};  ///< who sets it closes the dialog
};
/// The key is that of a `StorePurchaseConfirmDialog`.
void DisplayConfirmOfferDialogWithOfferAndName(const QxStore_OfferItem& offer, const std::string& confirmDialogName,
                                               ConfirmDialogCallbacks callbacks);

}  // namespace corvane
