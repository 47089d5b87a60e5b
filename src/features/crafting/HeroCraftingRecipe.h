#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace corvane {

class Character;
class GameData;
class Row;

/// Heroes that together become another one.
class HeroCraftingRecipe {
 public:
  using Hero = std::shared_ptr<Character>;
  using Heroes = std::vector<Hero>;
  explicit HeroCraftingRecipe(const Row& row);

  std::string recipeID;
  std::int32_t goldCost = 0;
  std::int32_t craftingLimit = 0;  ///< for each player; below 1: none
  std::string limitedTimespanID;   ///< empty: always

  bool IsLimited() const { return !limitedTimespanID.empty(); }
  bool IsAvailableNow() const;
  bool canCraftMore(std::int32_t amountAlreadyCrafted) const {
    return craftingLimit < 1 || amountAlreadyCrafted < craftingLimit;
  }

  /// What they have to be at least.
  const Heroes& GetRequiredHeroes() const { return requiredHeroes_; }
  const Hero& GetOutputHero() const { return outputHero_; }
  bool hasRequiredHeroes() const;
  /// The hero is one of those needed, though maybe not grown enough.
  bool CouldBeUsed(const Character& hero) const;
  bool CanBeUsed(const Character& hero) const;

  /// All of the player's, those in reserve last.
  static Heroes HeroPool();
  struct RequirementStatus {
    Hero bestMatch;  ///< also one that has yet to grow
    bool hasHero = false;
    bool hasPartialMatch = false;
  };
  /// Takes the match off the list, so that nobody stands for two.
  static RequirementStatus GetHeroRequirementStatus(const Character& wanted, Heroes& remainingHeroes);

 private:
  Heroes requiredHeroes_;
  Hero outputHero_;
};

using HeroCraftingRecipePtr = std::shared_ptr<const HeroCraftingRecipe>;

/// `FromGameData<HeroCraftingRecipes>()->All()`
class HeroCraftingRecipes {
 public:
  explicit HeroCraftingRecipes(const GameData& data);
  const std::vector<HeroCraftingRecipePtr>& All() const { return recipes_; }
  /// The first that makes such a hero, whatever its growth. Null when there is none.
  HeroCraftingRecipePtr Making(const Character& hero) const;

 private:
  std::vector<HeroCraftingRecipePtr> recipes_;
};

}  // namespace corvane
