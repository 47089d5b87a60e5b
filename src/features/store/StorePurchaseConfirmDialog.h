#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protocol/store.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Image;
}

namespace corvane {

/// Shows the details of an offer before the purchase. Confirming it buys the offer.
class StorePurchaseConfirmDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;

  void SetOffer(const QxStore_OfferItem& offer);
  /// Replaces the default action of the cross.
  void SetOnCloseButtonClickedCallback(std::function<void(StorePurchaseConfirmDialog&)> callback) {
    onCloseClicked_ = std::move(callback);
  }
  bool ShowsDialogDivider() const override { return showsDivider_; }

 protected:
  virtual void ConfigureForOffer();
  const QxStore_OfferItem& Offer() const { return offer_; }

 private:
  void ShowPrice();
  void ShowLimits();

  QxStore_OfferItem offer_;
  std::function<void(StorePurchaseConfirmDialog&)> onCloseClicked_;
  bool showsDivider_ = true;
  engine::Ref<engine::Text> offerTitleText_, offerCurrencyAmountText_, offerDescriptionText_;
  engine::Ref<engine::Image> offerImage_;
  engine::Ref<engine::Text> limitedOfferText_, limitedOfferAvailableText_;
  engine::Ref<engine::SceneObject> limitedOfferAvailable_, saleBanner_;
  engine::Ref<engine::Text> saleText_;
  std::vector<engine::Ref<engine::SceneObject>> offerIDBackgrounds_;  ///< names are ids of offers
};

/// An item of a pack.
class StoreEquipmentPurchaseConfirmDialogItem final : public ScrollViewContentCell {
 public:
  struct ItemInfo {
    std::string key;
    std::int32_t quantity;
  };
  void Bind(engine::Binding& bind) override;
  void SetInfo(const ItemInfo& info);

 private:
  engine::Ref<engine::Image> image_;
  engine::Ref<engine::Text> description_, quantity_;
};

/// Shows the details of a pack with all its items.
class StoreEquipmentPurchaseConfirmDialog final
    : public StorePurchaseConfirmDialog,
      public ItemsOf<StoreEquipmentPurchaseConfirmDialogItem, StoreEquipmentPurchaseConfirmDialogItem::ItemInfo> {
 public:
  void Bind(engine::Binding& bind) override;

 private:
  using Item = StoreEquipmentPurchaseConfirmDialogItem;
  void ConfigureForOffer() override;
  engine::Routine LoadItems();
  void Show(Item& cell, const Item::ItemInfo& item) override { cell.SetInfo(item); }

  engine::Ref<ScrollViewContentController> scrollView_;
};

}  // namespace corvane
