#include "engine/Templates.h"
#include "features/crafting/HeroCraftingRecipeScreenController.h"
#include "features/crafting/HeroCraftingScreenController.h"
#include "gamedata/FromGameData.h"
#include "ui/screens/Examples.h"

namespace corvane {

void RegisterCrafting() {
  using engine::Templates;
  Templates::Components<CharacterPortraitContainer_HeroCraftingHeroCell,
                        CharacterPortraitContainer_HeroCraftingTemplate>();
  Templates::Register<HeroCraftingRecipeScreenController>("HeroCraftingRecipes");
  Templates::Register<HeroCraftingScreenController>("HeroCrafting");
  Examples::Add([](HeroCraftingScreenController& screen) {
    screen.SetRecipe(FromGameData<HeroCraftingRecipes>()->All().front());
  });
}

}  // namespace corvane
