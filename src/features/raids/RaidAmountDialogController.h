#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "ui/screens/BasicDialogController.h"

namespace engine {
class Slider;
}

namespace corvane {

/// "RaidAmount": asks how many raids to fly in a row.
class RaidAmountDialogController : public BasicDialogController {
 public:
  /// Called once with the result.
  using RaidAmountDelegate = std::function<void(bool confirmed, std::int32_t amount)>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Limits the number by the player's currency and perks, and by `maxRaids` if it is positive. The optional text says
  /// that opponents are chosen at random.
  void Init(std::int32_t currencyPerTick, const std::string& currency, RaidAmountDelegate result,
            std::int32_t maxRaids = -1, bool showRandomOpponentText = false);

  std::int32_t SelectedCurrencyAmount() const;

  void DialogDidConfirm() override;
  void DialogDidCancel() override;

 private:
  void ShowAmount();
  void Finish(bool confirmed, std::int32_t amount);

  engine::Ref<engine::Slider> amountSlider_;
  engine::Ref<engine::Text> battlesText_, amountText_;
  engine::Ref<engine::SceneObject> randomlyChosen_;
  std::int32_t currencyPerTick_ = 0;
  std::string currencyInlineSpriteString_;
  bool showRandomOpponentText_ = false;
  RaidAmountDelegate result_;
};

}  // namespace corvane
