#pragma once

#include <string>

#include "features/fusion/CurrencyFusionRecipes.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Image;
}

namespace corvane {

class CurrencyFusionActionElement2;

/// A material that can be converted into others.
class CurrencyFusionContentCell2 : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void SetCurrencyID(const std::string& currency);
  void SetSelected(bool selected);

 private:
  engine::Ref<engine::Image> currencyImage_;
  engine::Ref<engine::Text> currencyTotalCountText_;
  engine::Ref<engine::SceneObject> checkMark_, rewardFragmentIcon_, lockImage_;
};

/// "CurrencyFusion2": the material lab, which combines small essences into large ones and splits large ones.
class CurrencyFusionScreenController2 : public ScreenController,
                                        public ItemsOf<CurrencyFusionContentCell2, std::string> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void SetCurrencyID(const std::string& currency);

 private:
  void Show(CurrencyFusionContentCell2& cell, const std::string& currency) override;
  void Selected(const std::string& currency) override { SetCurrencyID(currency); }
  void OnAction(CurrencyFusionActionElement2& element, const CurrencyFusionRecipe& recipe, std::int32_t operationCount);
  void SetBusy(bool isBusy, const CurrencyFusionActionElement2* except = nullptr);

  std::string selectedCurrencyID_;
  engine::Ref<CurrencyFusionActionElement2> fissionElement_, fusionElement_;
  engine::Ref<ScrollViewContentController> scrollController_;
};

}  // namespace corvane
