#pragma once

#include <string>
#include <vector>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class QxStore_OfferItem;
enum class QxItem_InventoryType : std::uint8_t;

/// "BuyInventoryCapacityDialog": tells players that the inventory is full and sells more space.
class BuyInventoryCapacityDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetInventoryType(QxItem_InventoryType type);

 private:
  /// Two buttons in the same place. `undeadBuy` is shown to players who cannot pay.
  struct Option {
    engine::Ref<engine::Button> buy, undeadBuy;
    engine::Ref<engine::Text> buyText, undeadBuyText;
    std::string offerID = {};  ///< the offer that is shown
  };
  void Refresh();
  /// Returns null if the option shows no offer.
  static const QxStore_OfferItem* OfferOf(const Option& option);
  void OnBuyButtonClicked(std::size_t option);
  void OnUndeadBuyButtonClicked(std::size_t option) const;

  engine::Ref<engine::Text> dialogTitleText_, dialogMessageText_;
  std::vector<Option> options_;
  engine::Ref<engine::Button> actionButton_;
  engine::Ref<engine::Text> action1Text_;
  QxItem_InventoryType inventoryType_{};
};

}  // namespace corvane
