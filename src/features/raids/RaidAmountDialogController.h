#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "ui/screens/BasicDialogController.h"

namespace engine {
class Slider;
}

namespace corvane {

/// "RaidAmount": how many raids an airship shall fly in a row.
class RaidAmountDialogController : public BasicDialogController {
 public:
  /// Told the outcome once.
  using RaidAmountDelegate = std::function<void(bool confirmed, std::int32_t amount)>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// As many as the player can pay and is allowed; a maximum above 0 is another limit. The note says that opponents are
  /// drawn.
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
