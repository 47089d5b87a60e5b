#pragma once

#include <map>
#include <string>
#include <vector>

#include "features/crafting/HeroCraftingRecipeCell.h"
#include "ui/screens/ScreenController.h"

namespace corvane {

class TabButtonGroup;

struct CraftableHero {
  HeroCraftingRecipePtr recipe;
  std::int32_t amountCrafted = 0;
};

/// "HeroCraftingRecipes": the heroes that the player can still craft.
class HeroCraftingRecipeScreenController : public ScreenController,
                                           public ItemsOf<HeroCraftingRecipeContentCell, CraftableHero> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Reloads everything, since a hero may have been crafted.
  void ScreenDidAppear() override;

 private:
  using CraftedAmounts = std::map<std::string, std::int32_t>;
  engine::Routine RequestCraftedAmounts();
  void BuildRecipes(const CraftedAmounts& crafted);
  void ShowTab();
  void Show(HeroCraftingRecipeContentCell& cell, const CraftableHero& hero) override {
    cell.setRecipe(hero.recipe, hero.amountCrafted);
  }

  std::map<std::string, std::vector<CraftableHero>> recipes_;  // by tab

  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<engine::Text> limitedTimeRemaining_;
  engine::Ref<TabButtonGroup> heroTypeTabGroup_;
};

}  // namespace corvane
