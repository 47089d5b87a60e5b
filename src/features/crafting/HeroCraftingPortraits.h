#pragma once

#include "features/crafting/HeroCraftingRecipe.h"
#include "ui/heroes/CharacterPortraitContainer.h"

namespace corvane {

/// A hero that a recipe requires, marked if the player has it.
class CharacterPortraitContainer_HeroCraftingHeroCell : public CharacterPortraitContainer {
 public:
  void Bind(engine::Binding& bind) override;
  void init(const std::shared_ptr<Character>& wanted, bool hasMatchingHero, bool hasPiecesOfHero);

  /// Shows the required heroes and hides the remaining cells. Calls `told` with the index and status of each. Returns
  /// false if a hero is missing.
  using Cells = std::vector<engine::Ref<CharacterPortraitContainer_HeroCraftingHeroCell>>;
  using Told = std::function<void(std::size_t, const HeroCraftingRecipe::RequirementStatus&)>;
  static bool Show(const Cells& cells, const HeroCraftingRecipe& recipe, HeroCraftingRecipe::Heroes pool,
                   const Told& told = nullptr);

 private:
  engine::Ref<engine::Image> overlay_, greenDot_, heroReady_;
};

/// The slot of a hero that is used up for the new one. A tap clears it.
class CharacterPortraitContainer_HeroCraftingTemplate : public CharacterPortraitContainer {
 public:
  void Bind(engine::Binding& bind) override;
  void setCharacter(std::shared_ptr<BattleEntity> hero, int rankModifier = 1) override;
  engine::Callbacks<> onPressed;

 protected:
  void OnLongPress() override { onPressed(); }
  void OnShortPress() override { onPressed(); }
  void CharacterImageLoaded() override;

 private:
  engine::Ref<engine::Image> checkmark_, picture_;
};

}  // namespace corvane
