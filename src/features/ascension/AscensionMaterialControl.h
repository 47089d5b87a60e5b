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

/// A currency in a price, marked if the player has too little. The tooltip describes it and its sources.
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
/// Shows one part of the price in each slot and hides the remaining slots.
void ShowMaterials(const AscensionMaterialSlots& slots, std::span<const QxCurrency_Pair> price);

}  // namespace corvane
