#pragma once

#include <vector>

#include "features/crafting/HeroCraftingPortraits.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class ToggleButton;

/// A required hero. Shows what the player's own one lacks, or the recipe to craft it.
class HeroCraftingRecipeContentCellFlyout : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void setRecipe(HeroCraftingRecipePtr recipe, const HeroCraftingRecipe::Hero& desiredTarget,
                 const HeroCraftingRecipe::Hero& selectedCharacter, const HeroCraftingRecipe::Heroes& possibilities);

 private:
  engine::Ref<CharacterPortraitContainer> largeHeroContainer_;
  engine::Ref<engine::Button> craftHeroButton_, undeadCraftHeroButton_;
  engine::Ref<engine::Text> heroNameText_, outputText_, requiresText_;
  CharacterPortraitContainer_HeroCraftingHeroCell::Cells requiredHeroCells_;
  HeroCraftingRecipePtr recipe_;  // for the required hero itself
};

/// A recipe. If heroes are missing, it can be opened to show how to get them.
class HeroCraftingRecipeContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void setRecipe(HeroCraftingRecipePtr recipe, std::int32_t amountCrafted);

 private:
  void OpenUp(bool open);

  engine::Ref<CharacterPortraitContainer> heroContainer_;
  engine::Ref<ToggleButton> missingHeroesButton_;
  engine::Ref<engine::Button> craftHeroButton_;
  CharacterPortraitContainer_HeroCraftingHeroCell::Cells requiredHeroCells_;
  std::vector<engine::Ref<HeroCraftingRecipeContentCellFlyout>> flyoutCells_;
  engine::Ref<engine::SceneObject> openUpPanel_;
  engine::Ref<engine::Text> outputNameText_, openUpHeaderText_, amountLeft_;
  HeroCraftingRecipePtr recipe_;
};

}  // namespace corvane
