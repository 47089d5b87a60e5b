#pragma once

#include <string>

#include "features/store/OfferList.h"
#include "features/store/StorePresenter.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

/// A shop for a missing currency or item that opens over any screen.
class StoreContextualDialogController final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void SetShopKey(const std::string& shopKey);
  void SetPurchaseResponseCallback(OnStoreContextualPurchaseResponse onResponse) {
    onResponse_ = std::move(onResponse);
  }

 private:
  void ReloadOffersAndCategories();

  OfferList offers_;
  engine::Ref<ScrollViewContentController> offersScrollView_;
  OnStoreContextualPurchaseResponse onResponse_;
};

}  // namespace corvane
