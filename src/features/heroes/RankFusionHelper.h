#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/hero.h"

namespace corvane {

class Character;

/// What raising a hero's rank takes. A recipe asks for some heroes, each by a text such as
/// "element stars:4|wildcard:20": of the target's element and with 4 stars, or else 20 of the wildcard currency.
struct RankFusionHelper {
  using PartType = QxHero_FusionRecipeCellGroupPartType;
  enum class CheckFuncEligibilityType : std::int32_t { Exceeds, Success, Fail };

  struct RecipeCellGroupPart {
    PartType type;
    std::string data;         ///< the value as text; "True" for what has none
    std::int32_t number = 0;  ///< the same of kinds that take a number
    /// Fail for a kind that is no condition: gold, or one that this build does not know.
    CheckFuncEligibilityType Check(const Character& candidate) const;
    /// Says what the material is, not how far it has grown: who fails it need not be offered.
    bool IsImportant() const;
  };

  /// Conditions that hold together.
  struct RecipeCellGroup {
    std::vector<RecipeCellGroupPart> parts;
  };

  struct Match {
    bool matches = true;
    bool meetsImportant = true;
    std::vector<PartType> exceededRecipeTypes;
  };

  /// The place of one material hero. The first group says which; the others are what may be given instead.
  struct RecipeCell {
    std::vector<RecipeCellGroup> groups;

    Match MatchesCharacter(const Character& candidate) const;
    std::string GetLocalizedDescription(bool tooltip) const;
    /// The group that is nothing but an amount of the wildcard currency; null when there is none.
    const RecipeCellGroupPart* GetWildcardPart() const;

    /// What a part leaves open is as with the target, or a common default without one.
    static RecipeCell FactoryFromRequirement(std::string_view text, const Character* target);
  };

  struct RankRecipeRow {
    std::string recipeID;
    std::vector<RecipeCell> requirements;
    std::int32_t goldCost = 0;
  };

  /// Nothing when there is no such recipe.
  static std::optional<RankRecipeRow> FactoryForRecipeID(const std::string& recipeID, const Character& target);
  /// The one that leads to that rank: of this very hero, its family, or its natural stars.
  static std::optional<RankRecipeRow> FactoryForCharacterAndRank(const Character& hero, std::int32_t rank);

  /// The recipe in use: the one for the hero's next rank, or a special one. A missing one is reported.
  std::optional<RankRecipeRow> row;
  void InitForHero(const Character& hero);
  void InitForRecipe(const Character& hero, const std::string& recipeID);
};

}  // namespace corvane
