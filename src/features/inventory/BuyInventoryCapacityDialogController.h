#pragma once

#include <vector>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class QxStore_OfferItem;
enum class QxItem_InventoryType : std::uint8_t;

/// "BuyInventoryCapacityDialog": nothing more fits, but there is more room for sale.
class BuyInventoryCapacityDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetInventoryType(QxItem_InventoryType type);

 private:
  /// Two buttons in one place: to buy, and for who cannot pay.
  struct Option {
    engine::Ref<engine::Button> buy, undeadBuy;
    engine::Ref<engine::Text> buyText, undeadBuyText;
  };
  void Refresh();
  /// Null when there is no such offer.
  const QxStore_OfferItem* OfferOf(std::size_t option) const;
  void OnBuyButtonClicked(std::size_t option);
  void OnUndeadBuyButtonClicked(std::size_t option) const;

  engine::Ref<engine::Text> dialogTitleText_, dialogMessageText_;
  std::vector<Option> options_;
  engine::Ref<engine::Button> actionButton_;
  engine::Ref<engine::Text> action1Text_;
  QxItem_InventoryType inventoryType_{};
};

}  // namespace corvane
