#pragma once

#include <functional>
#include <string>

#include "ui/screens/BasicDialogController.h"

namespace engine {
class Slider;
}

namespace corvane {

/// Asks how often the player wants to spend a currency. The player's balances limit the number.
class CurrencyAmountDialogController : public BasicDialogController {
 public:
  /// Called once. `amount` is the chosen number.
  using CurrencyAmountDelegate = std::function<void(bool success, std::int32_t amount)>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Init(std::int32_t currencyPerTick, const std::string& currency, std::int32_t costPerTick,
            const std::string& costCurrency, CurrencyAmountDelegate result);

  /// Returns the total price.
  std::int32_t SelectedCurrencyAmount() const;

  void DialogDidConfirm() override;
  void DialogDidCancel() override;

 private:
  void ShowAmount();
  void Finish(bool success, std::int32_t amount);

  engine::Ref<engine::Slider> amountSlider_;
  engine::Ref<engine::Text> amountText_;
  engine::Ref<engine::Text> currencyText_;
  std::int32_t costPerTick_ = 0;
  std::string currencyInlineSpriteString_;
  CurrencyAmountDelegate result_;
};

}  // namespace corvane
