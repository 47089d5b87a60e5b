#pragma once

#include "features/crafting/HeroCraftingRecipe.h"
#include "ui/heroes/CharacterPortraitContainer.h"

namespace corvane {

/// A hero that a recipe needs, and whether the player has it.
class CharacterPortraitContainer_HeroCraftingHeroCell : public CharacterPortraitContainer {
 public:
  void Bind(engine::Binding& bind) override;
  void init(const std::shared_ptr<Character>& wanted, bool hasMatchingHero, bool hasPiecesOfHero);

  /// One for each that the recipe needs; the others are hidden. What `told` hears is the number of each and who is
  /// there for it. False when somebody is missing.
  using Cells = std::vector<engine::Ref<CharacterPortraitContainer_HeroCraftingHeroCell>>;
  using Told = std::function<void(std::size_t, const HeroCraftingRecipe::RequirementStatus&)>;
  static bool Show(const Cells& cells, const HeroCraftingRecipe& recipe, HeroCraftingRecipe::Heroes pool,
                   const Told& told = nullptr);

 private:
  engine::Ref<engine::Image> overlay_, greenDot_, heroReady_;
};

/// The place of a hero that is given for the new one. A tap gives it back.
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
