#pragma once

#include <vector>

#include "features/crafting/HeroCraftingPortraits.h"
#include "foundation/QxGukey.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class CharacterChooserScrollViewController;
class HeroViewer;
class StarRankWidget;

/// "HeroCrafting": combines the heroes of a recipe into a new one. Open it with `Open`.
class HeroCraftingScreenController : public ScreenController {
 public:
  using Hero = HeroCraftingRecipe::Hero;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void ScreenDidAppear() override;
  void OnStep() override;
  void ScreenDidHideDialog() override;
  void SetRecipe(HeroCraftingRecipePtr recipe);

  static void Open(const HeroCraftingRecipePtr& recipe);

 private:
  void refreshHeroes();
  std::vector<QxGukey> GetBusyIDsForFusionTarget() const;
  void ShowWhyNotReady(const Character& hero) const;
  void SelectCharacter(const Hero& hero);
  void DeselectCharacter(std::size_t index);
  void Put(std::size_t index, const Hero& hero);
  void ShowButtons();
  bool HasAll() const;
  bool CanPay() const;
  void OnCraftClicked();
  void MakeRoomAndCraft();
  void Craft();
  void OnCrafted();
  void ShowNewHero();
  void OnUndeadCraftClicked();

  HeroCraftingRecipePtr recipe_;
  std::vector<Hero> chosenHeroes_;  // one per slot, null if empty
  bool rosterChanged_ = false;
  bool isCrafting_ = false;  // until crafting fails or the player has seen the new hero

  engine::Ref<CharacterChooserScrollViewController> characterChooser_;
  std::vector<engine::Ref<CharacterPortraitContainer_HeroCraftingTemplate>> templateContainers_;
  CharacterPortraitContainer_HeroCraftingHeroCell::Cells requirementContainers_;
  engine::Ref<engine::Button> evolvePanelEvolveButton_, evolvePanelUndeadEvolveButton_, collectButton_;
  engine::Ref<engine::Text> evolvePanelEvolveButtonText_, evolvePanelUndeadEvolveButtonText_;
  engine::Ref<HeroViewer> heroViewer_;
  engine::Ref<engine::SceneObject> fusionVFXAnimator_;
  engine::Ref<CharacterPortraitContainer> targetHero_;
  engine::Ref<engine::SceneObject> heroInfoRoot_;
  engine::Ref<engine::Image> heroInfoFactorImage_;
  engine::Ref<StarRankWidget> heroInfoStars_;
  engine::Ref<engine::Text> heroInfoName_;
};

}  // namespace corvane
