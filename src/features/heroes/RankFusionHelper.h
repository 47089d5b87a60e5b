#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/hero.h"

namespace corvane {

class Character;

/// The recipes for raising a hero's rank. A recipe needs several material heroes, each described by a text such as
/// "element stars:4|wildcard:20": a hero of the target's element with 4 stars, or 20 of the wildcard currency instead.
struct RankFusionHelper {
  using PartType = QxHero_FusionRecipeCellGroupPartType;
  enum class CheckFuncEligibilityType : std::int32_t { Exceeds, Success, Fail };

  struct RecipeCellGroupPart {
    PartType type;
    std::string data;         ///< the value as text, or "True" if the part has none
    std::int32_t number = 0;  ///< the value of numeric parts
    /// Returns Fail for parts that are not conditions: gold, and types that this build does not know.
    CheckFuncEligibilityType Check(const Character& candidate) const;
    /// True for conditions about the kind of hero. Heroes who fail these are not offered; those who only need more
    /// levels or stars are.
    bool IsImportant() const;
  };

  /// Conditions that must all be met.
  struct RecipeCellGroup {
    std::vector<RecipeCellGroupPart> parts;
  };

  struct Match {
    bool matches = true;
    bool meetsImportant = true;
    std::vector<PartType> exceededRecipeTypes;
  };

  /// Describes one material hero. The first group contains the conditions, the others are alternatives.
  struct RecipeCell {
    std::vector<RecipeCellGroup> groups;

    Match MatchesCharacter(const Character& candidate) const;
    std::string GetLocalizedDescription(bool tooltip) const;
    /// Returns the group that consists only of an amount of the wildcard currency, or null.
    const RecipeCellGroupPart* GetWildcardPart() const;

    /// Missing values are taken from the target, or from defaults if there is no target.
    static RecipeCell FactoryFromRequirement(std::string_view text, const Character* target);
  };

  struct RankRecipeRow {
    std::string recipeID;
    std::vector<RecipeCell> requirements;
    std::int32_t goldCost = 0;
  };

  /// Returns nothing if the recipe does not exist.
  static std::optional<RankRecipeRow> FactoryForRecipeID(const std::string& recipeID, const Character& target);
  /// Returns the recipe for this rank. A recipe for the hero comes before those for its family and its natural stars.
  static std::optional<RankRecipeRow> FactoryForCharacterAndRank(const Character& hero, std::int32_t rank);

  /// The current recipe: the one for the hero's next rank, or a special one. Missing recipes are logged.
  std::optional<RankRecipeRow> row;
  void InitForHero(const Character& hero);
  void InitForRecipe(const Character& hero, const std::string& recipeID);
};

}  // namespace corvane
