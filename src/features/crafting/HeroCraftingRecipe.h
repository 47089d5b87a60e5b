#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace corvane {

class Character;
class GameData;
class Row;

/// Heroes that can be turned into another one.
class HeroCraftingRecipe {
 public:
  using Hero = std::shared_ptr<Character>;
  using Heroes = std::vector<Hero>;
  explicit HeroCraftingRecipe(const Row& row);

  std::string recipeID;
  std::int32_t goldCost = 0;
  std::int32_t craftingLimit = 0;  ///< for each player; below 1: unlimited
  std::string limitedTimespanID;   ///< empty: always available

  bool IsLimited() const { return !limitedTimespanID.empty(); }
  bool IsAvailableNow() const;
  bool canCraftMore(std::int32_t amountAlreadyCrafted) const {
    return craftingLimit < 1 || amountAlreadyCrafted < craftingLimit;
  }

  /// The minimum requirements for each hero.
  const Heroes& GetRequiredHeroes() const { return requiredHeroes_; }
  const Hero& GetOutputHero() const { return outputHero_; }
  bool hasRequiredHeroes() const;
  /// Returns true if the recipe needs this hero, even if its level or stars are still too low.
  bool CouldBeUsed(const Character& hero) const;
  bool CanBeUsed(const Character& hero) const;

  /// Returns all heroes of the player, those in reserve last.
  static Heroes HeroPool();
  struct RequirementStatus {
    Hero bestMatch;  ///< may still be too weak
    bool hasHero = false;
    bool hasPartialMatch = false;
  };
  /// Removes the match from the list, so that a hero counts only once.
  static RequirementStatus GetHeroRequirementStatus(const Character& wanted, Heroes& remainingHeroes);

 private:
  Heroes requiredHeroes_;
  Hero outputHero_;
};

using HeroCraftingRecipePtr = std::shared_ptr<const HeroCraftingRecipe>;

/// Use `FromGameData<HeroCraftingRecipes>()->All()`.
class HeroCraftingRecipes {
 public:
  explicit HeroCraftingRecipes(const GameData& data);
  const std::vector<HeroCraftingRecipePtr>& All() const { return recipes_; }
  /// Returns the first recipe for this hero, regardless of its level and stars. Null if there is none.
  HeroCraftingRecipePtr Making(const Character& hero) const;

 private:
  std::vector<HeroCraftingRecipePtr> recipes_;
};

}  // namespace corvane
