#pragma once

#include "features/fusion/CurrencyFusionScreenController2.h"

namespace engine {
class Button;
}

namespace corvane {

/// "CurrencyFusion": a simpler material lab, which lists all recipes and performs the selected one once, without delay.
class CurrencyFusionScreenController : public ScreenController,
                                       public ItemsOf<CurrencyFusionContentCell2, CurrencyFusionRecipe> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void Show(CurrencyFusionContentCell2& cell, const CurrencyFusionRecipe& recipe) override;
  void Selected(const CurrencyFusionRecipe& recipe) override { setRecipe(recipe); }
  void setRecipe(const CurrencyFusionRecipe& recipe);
  void OnGoClicked();
  void OnUndeadGoClicked() const;

  CurrencyFusionRecipe selectedRecipe_;
  engine::Ref<ScrollViewContentController> scrollController_;
  engine::Ref<engine::Image> sourceCurrencyImage_, destinationCurrencyImage_;
  engine::Ref<engine::Text> sourceCurrencyText_, sourceCurrencyCountText_;
  engine::Ref<engine::Text> destinationCurrencyText_, destinationCurrencyCountText_;
  engine::Ref<engine::Button> goButton_, undeadGoButton_;
};

}  // namespace corvane
