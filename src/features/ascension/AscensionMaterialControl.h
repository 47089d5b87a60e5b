#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/Binding.h"
#include "ui/texts/ToolTipXController.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class QxCurrency_Pair;

/// A currency that something takes, and whether the player has enough. Its tooltip says what it is and where it comes
/// from.
class AscensionMaterialControl : public engine::Component, public IToolTipXInjectable {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void InjectTTX(ToolTipXController& controller) override;

  void SetAscensionMaterialCurrencyKeyAndCost(std::string currencyKey, std::int64_t amount);
  const std::string& AscensionMaterialCurrencyKey() const { return ascensionMaterialCurrencyKey_; }
  void Refresh();

 private:
  std::string ascensionMaterialCurrencyKey_;
  std::int64_t currencyCostAmount_ = 0;
  engine::Ref<engine::Image> image_;
  engine::Ref<engine::Text> title_, costHint_, cost_;
  engine::Ref<ToolTipXController> toolTipXController_;
};

using AscensionMaterialSlots = std::vector<engine::Ref<AscensionMaterialControl>>;
/// One slot for each part of the price, as far as there are slots; the others are hidden.
void ShowMaterials(const AscensionMaterialSlots& slots, std::span<const QxCurrency_Pair> price);

}  // namespace corvane
