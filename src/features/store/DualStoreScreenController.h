#pragma once

#include <string>
#include <vector>

#include "protocol/store.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// An item of a pack.
class OfferPopUpDisplayItem final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  engine::Ref<engine::Image> iconImage;
  engine::Ref<engine::Text> text, subtext1, subtext2;
};

/// An offer as a pack with pictures, content and a button with the price.
class DualStorePackVis final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Init(const std::string& priceText, const QxStore_OfferItem& offer);

 private:
  void SetSoldOutState();
  bool RedeemsLeft() const;
  void OnBuyClick();

  QxStore_OfferItem offer_;  // without an ID if there is none
  std::vector<engine::Ref<OfferPopUpDisplayItem>> offerElements_;
  engine::Ref<engine::Text> bannerTitleText_, additionalText_, priceBannerText_, priceText_;
  engine::Ref<engine::Image> bgArt_, fgArt_;
  engine::Ref<engine::SceneObject> bgGradient_, priceBannerTextParent_, soldOutOverlay_;
  engine::Ref<engine::Button> priceButton_;
};

/// "SingleOfferPopUp" and "DualOfferPopUp": one or two packs.
class DualStoreScreenController final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  /// Shows as many offers as fit.
  void Init(const std::vector<QxStore_OfferItem>& offers);

 private:
  std::vector<engine::Ref<DualStorePackVis>> storePacks_;
};

}  // namespace corvane
