#include "features/crafting/HeroCraftingRecipeCell.h"

#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/crafting/HeroCraftingScreenController.h"
#include "foundation/Localized.h"
#include "gamedata/FromGameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/controls/ToggleButton.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using enum engine::Need;

namespace {

/// Describes what the player's hero lacks.
std::string WhatIsMissing(const Character& wanted, const Character& owned) {
  std::string text = Localized("herocrafting_notready_notmissing_notready");
  if (wanted.IsAscended && !owned.IsAscended) text += Localized("herocrafting_notready_ascend");
  if (owned.Stars < wanted.Stars)
    text += Localized("herocrafting_notready_evolve_level", {wanted.Stars, wanted.Level()});
  else if (owned.Stars == wanted.Stars && owned.Level() < wanted.Level())
    text += Localized("herocrafting_notready_level", {wanted.Level()});
  return text;
}

}  // namespace

void HeroCraftingRecipeContentCellFlyout::Bind(engine::Binding& bind) {
  bind("largeHeroContainer", largeHeroContainer_);
  bind("craftHeroButton", craftHeroButton_);
  bind("undeadCraftHeroButton", undeadCraftHeroButton_);
  bind("heroNameText", heroNameText_);
  bind("OutputText", outputText_);
  bind("requiresText", requiresText_, Optional);
  bind("requiredHeroCells", requiredHeroCells_, Optional, 4);
}

void HeroCraftingRecipeContentCellFlyout::OnCreated() {
  craftHeroButton_->onClick.Add([this] { HeroCraftingScreenController::Open(recipe_); });
  undeadCraftHeroButton_->onClick.Add([] { TellPlayer("herocrafting_error_title", "hero_crafting_error_msg"); });
}

void HeroCraftingRecipeContentCellFlyout::setRecipe(HeroCraftingRecipePtr recipe,
                                                    const HeroCraftingRecipe::Hero& desiredTarget,
                                                    const HeroCraftingRecipe::Hero& selectedCharacter,
                                                    const HeroCraftingRecipe::Heroes& possibilities) {
  recipe_ = std::move(recipe);
  largeHeroContainer_->setCharacter(desiredTarget);
  NullSafeSetText(heroNameText_, desiredTarget->LocalizedName());
  const bool isCrafted = !selectedCharacter && recipe_;
  SafeSetActive(outputText_, !isCrafted);
  SafeSetActive(requiresText_, isCrafted);
  SafeSetActive(craftHeroButton_, false);
  SafeSetActive(undeadCraftHeroButton_, false);
  for (const auto& cell : requiredHeroCells_) SafeSetActive(cell, false);
  if (isCrafted) {
    const bool isReady =
        CharacterPortraitContainer_HeroCraftingHeroCell::Show(requiredHeroCells_, *recipe_, possibilities);
    SafeSetActive(craftHeroButton_, isReady);
    SafeSetActive(undeadCraftHeroButton_, !isReady);
  } else if (!selectedCharacter) {
    NullSafeSetTextFromLoc(outputText_, "herocrafting_notready_missing");
  } else if (selectedCharacter->meetsOrExceedsTemplate(*desiredTarget)) {
    NullSafeSetTextFromLoc(outputText_, "herocrafting_ready");
  } else {
    NullSafeSetText(outputText_, WhatIsMissing(*desiredTarget, *selectedCharacter));
  }
}

void HeroCraftingRecipeContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("heroContainer", heroContainer_);
  bind("missingHeroesButton", missingHeroesButton_);
  bind("craftHeroButton", craftHeroButton_);
  bind("requiredHeroCells", requiredHeroCells_, Required, 4);
  bind("flyoutCells", flyoutCells_, Optional, 4);
  bind("openUpPanel", openUpPanel_, Optional);
  bind("openUpHeaderText", openUpHeaderText_, Optional);
  bind("amountLeft", amountLeft_, Optional);
  bind("outputNameText", outputNameText_, Optional);
}

void HeroCraftingRecipeContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  craftHeroButton_->onClick.Add([this] { HeroCraftingScreenController::Open(recipe_); });
  missingHeroesButton_->onToggleEvent.Add([this](const ToggleButton& toggle) { OpenUp(toggle.Active()); });
  OpenUp(false);
}

void HeroCraftingRecipeContentCell::setRecipe(HeroCraftingRecipePtr recipe, std::int32_t amountCrafted) {
  if (!recipe) return;
  const bool isOther = recipe != recipe_;
  recipe_ = std::move(recipe);
  SafeSetActive(amountLeft_, recipe_->craftingLimit >= 1);
  NullSafeSetTextFromLoc(amountLeft_, "heroCrafting_amount_left", {recipe_->craftingLimit - amountCrafted});
  heroContainer_->setCharacter(recipe_->GetOutputHero());
  const std::string name = recipe_->GetOutputHero()->LocalizedName();
  NullSafeSetText(outputNameText_, name);
  NullSafeSetTextFromLoc(openUpHeaderText_, "herocrafting_needed_label", {name});

  const auto pool = HeroCraftingRecipe::HeroPool();
  const auto showFlyout = [&](std::size_t i, const HeroCraftingRecipe::RequirementStatus& status) {
    if (i >= flyoutCells_.size()) return;
    const auto& wanted = recipe_->GetRequiredHeroes()[i];
    flyoutCells_[i]->setRecipe(FromGameData<HeroCraftingRecipes>()->Making(*wanted), wanted, status.bestMatch, pool);
  };
  const bool isReady =
      CharacterPortraitContainer_HeroCraftingHeroCell::Show(requiredHeroCells_, *recipe_, pool, showFlyout);
  SafeSetActive(craftHeroButton_, isReady);
  SafeSetActive(missingHeroesButton_, !isReady);
  if (isOther || isReady) OpenUp(false);
}

void HeroCraftingRecipeContentCell::OpenUp(bool open) {
  missingHeroesButton_->setToggle(open);
  SafeSetActive(openUpPanel_, open);
  const std::size_t needed = recipe_ ? recipe_->GetRequiredHeroes().size() : 0;
  for (std::size_t i = 0; i < flyoutCells_.size(); ++i) SafeSetActive(flyoutCells_[i], open && i < needed);
}

}  // namespace corvane
