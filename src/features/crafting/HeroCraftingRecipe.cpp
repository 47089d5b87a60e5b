#include "features/crafting/HeroCraftingRecipe.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"

namespace corvane {

HeroCraftingRecipe::HeroCraftingRecipe(const Row& row)
    : recipeID(row.GetOr("fusion_id", "")),
      goldCost(row.GetOr("cost", 0)),
      craftingLimit(row.GetOr("craftingLimit", 0)),
      limitedTimespanID(row.GetOr("limitedTimespan", "")),
      outputHero_(Character::factoryFromHeroString(row.GetOr("output_hero", ""))) {
  for (const char* column : {"hero1", "hero2", "hero3", "hero4"})
    if (const std::string hero = row.GetOr(column, ""); !hero.empty())
      requiredHeroes_.push_back(Character::factoryFromHeroString(hero));
}

bool HeroCraftingRecipe::IsAvailableNow() const { return !IsLimited() || IsTimespanPresent(limitedTimespanID, true); }

HeroCraftingRecipe::Heroes HeroCraftingRecipe::HeroPool() {
  Heroes pool = LocalPlayer().getAllHeroes();
  const Heroes& reserve = LocalPlayer().getAllInactiveHeroes();
  pool.insert(pool.end(), reserve.begin(), reserve.end());
  return pool;
}

HeroCraftingRecipe::RequirementStatus HeroCraftingRecipe::GetHeroRequirementStatus(const Character& wanted,
                                                                                   Heroes& remainingHeroes) {
  auto found =
      std::ranges::find_if(remainingHeroes, [&](const Hero& it) { return it->meetsOrExceedsTemplate(wanted); });
  RequirementStatus status;
  status.hasHero = found != remainingHeroes.end();
  if (!status.hasHero) {
    found = std::ranges::find(remainingHeroes, wanted.BaseXMLName, [](const Hero& it) { return it->BaseXMLName; });
    status.hasPartialMatch = found != remainingHeroes.end();
  }
  if (found == remainingHeroes.end()) return status;
  status.bestMatch = *found;
  remainingHeroes.erase(found);
  return status;
}

bool HeroCraftingRecipe::hasRequiredHeroes() const {
  Heroes pool = HeroPool();
  return std::ranges::all_of(requiredHeroes_,
                             [&](const Hero& it) { return GetHeroRequirementStatus(*it, pool).hasHero; });
}

bool HeroCraftingRecipe::CouldBeUsed(const Character& hero) const {
  return std::ranges::any_of(requiredHeroes_, [&](const Hero& it) { return it->BaseXMLName == hero.BaseXMLName; });
}

bool HeroCraftingRecipe::CanBeUsed(const Character& hero) const {
  return !hero.IsLocked &&
         std::ranges::any_of(requiredHeroes_, [&](const Hero& it) { return hero.meetsOrExceedsTemplate(*it); });
}

HeroCraftingRecipes::HeroCraftingRecipes(const GameData& data) {
  for (const Row row : data.heroCraftingRecipes) {
    auto recipe = std::make_shared<const HeroCraftingRecipe>(row);
    // Unknown heroes have already been reported.
    if (recipe->GetOutputHero() && std::ranges::count(recipe->GetRequiredHeroes(), nullptr) == 0)
      recipes_.push_back(std::move(recipe));
  }
}

HeroCraftingRecipePtr HeroCraftingRecipes::Making(const Character& hero) const {
  const auto found = std::ranges::find_if(
      recipes_, [&](const auto& recipe) { return recipe->GetOutputHero()->BaseXMLName == hero.BaseXMLName; });
  return found == recipes_.end() ? nullptr : *found;
}

}  // namespace corvane
