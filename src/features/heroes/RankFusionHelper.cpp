/*
 * Turns recipe texts from the game data into requirements, tests heroes against them and describes
 * them in the player's language. FactoryForRecipeID reads a row and makes one RecipeCell for each
 * copy of a requirement; a cell holds alternative groups, and a group holds parts. The table
 * partKinds drives all of this: MakePart finds a row by name, while checks and descriptions find
 * it by type. InitForHero and InitForRecipe leave the result in `row`, which is empty if no recipe
 * was found.
 */
#include "features/heroes/RankFusionHelper.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "foundation/EnumTable.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

using Part = RankFusionHelper::RecipeCellGroupPart;
using Type = RankFusionHelper::PartType;
using Eligibility = RankFusionHelper::CheckFuncEligibilityType;

constexpr const char* WildcardCurrency = "shard_hero_rank_wildcard_mythic";
constexpr std::int32_t MostCopies = 100;

// For a wanted 4, a 3 fails, a 4 succeeds and a 5 exceeds.
Eligibility Compare(std::int32_t its, const Part& wanted) {
  if (its < wanted.number) return Eligibility::Fail;
  return its == wanted.number ? Eligibility::Success : Eligibility::Exceeds;
}
Eligibility Holds(bool its) { return its ? Eligibility::Success : Eligibility::Fail; }

/// A condition or price in recipes.
struct PartKind {
  enum Value { Flag, Number, Text };

  Type type;
  std::string_view name;  ///< name in recipes
  std::string_view word;  ///< name in the keys of descriptions
  Value value;
  const char* argument;  ///< prefix of the value's text key, or empty to show the value itself
  bool isImportant;
  const char* usual;                                 ///< default without a value and a target
  std::string (*ofTarget)(const Character& target);  ///< default with a target; null: same as `usual`
  Eligibility (*check)(const Character& hero, const Part& wanted);
};

// Lookups take the first match, so names and types must stay unique. The functions are plain
// pointers, so their lambdas cannot capture anything.
constexpr PartKind partKinds[] = {
    {Type::NatStars, "natstars", "quality", PartKind::Number, "heroinfo_quality_", true, "3",
     [](const Character& target) { return std::to_string(target.NaturalStars); },
     [](const Character& hero, const Part& wanted) {
       // A hero that is not usable in combat fails here whatever its stars.
       return hero.IsUsableInCombat() ? Compare(hero.NaturalStars, wanted) : Eligibility::Fail;
     }},
    {Type::RankUnlocked, "rankunlocked", "rankunlocked", PartKind::Flag, "", false, "True", nullptr,
     [](const Character& hero, const Part&) { return Holds(hero.isRankUnlocked()); }},
    {Type::Ascended, "ascended", "ascended", PartKind::Flag, "", false, "True", nullptr,
     [](const Character& hero, const Part&) { return Holds(hero.IsAscended); }},
    {Type::Wildcard, "wildcard", "wildcard", PartKind::Number, "", false, "0", nullptr,
     [](const Character&, const Part& wanted) {
       // Ignores the candidate and looks at what the local player owns.
       return Holds(LocalPlayer().currency.getCurrency(WildcardCurrency) >= wanted.number);
     }},
    {Type::Archetype, "archetype", "archetype", PartKind::Text, "hero_classname_", true, "",
     [](const Character& target) { return target.Archetype; },
     [](const Character& hero, const Part& wanted) { return Holds(EqualsIgnoringCase(hero.Archetype, wanted.data)); }},
    {Type::Rank, "rank", "rank", PartKind::Number, "", false, "1",
     [](const Character& target) { return std::to_string(target.Rank); },
     [](const Character& hero, const Part& wanted) { return Compare(hero.Rank, wanted); }},
    {Type::Level, "level", "level", PartKind::Number, "", false, "60", nullptr,
     [](const Character& hero, const Part& wanted) { return Compare(hero.Level(), wanted); }},
    {Type::Stars, "stars", "stars", PartKind::Number, "", false, "60", nullptr,
     [](const Character& hero, const Part& wanted) { return Compare(hero.Stars, wanted); }},
    {Type::Faction, "faction", "faction", PartKind::Text, "faction_", true, "",
     [](const Character& target) { return std::string(convertToString(target.Faction, factionNames)); },
     [](const Character& hero, const Part& wanted) { return Holds(hero.IsFaction(wanted.data, false)); }},
    {Type::Max, "max", "max", PartKind::Flag, "", false, "True", nullptr,
     [](const Character& hero, const Part&) { return Holds(hero.isMaxSkilled()); }},
    {Type::Element, "element", "element", PartKind::Text, "element_", true, "",
     [](const Character& target) { return std::string(convertToString(target.Element, elementNames)); },
     [](const Character& hero, const Part& wanted) { return Holds(hero.IsElement(wanted.data, false)); }}};

/// Returns null if the type cannot be part of a requirement.
const PartKind* KindOf(Type type) {
  const auto found = std::ranges::find(partKinds, type, &PartKind::type);
  return found == std::end(partKinds) ? nullptr : found;
}

/// Accepts "stars:4" or "stars".
Part MakePart(std::string_view text, const Character* target) {
  const auto words = Split(text, ':');
  const std::string_view name = words.empty() ? text : words[0];
  const auto kind = std::ranges::find(partKinds, name, &PartKind::name);
  if (kind == std::end(partKinds)) {
    Logger::Error("Could not find RankRecipe Part matching data!", Logger::LocalAndRemote,
                  {{"part", std::string(name)}});
    // Gold has no row in partKinds, so KindOf returns null and Check fails for each hero.
    return {Type::Gold, std::string(name)};  // no hero meets this
  }
  // Starts with the default: "rank" for a target of rank 3 becomes "3", and without a target "1".
  // A value in the recipe replaces it below.
  Part part{kind->type, target && kind->ofTarget ? kind->ofTarget(*target) : kind->usual};
  if (kind->value == PartKind::Text && words.size() > 1) part.data = words[1];
  // Flags ignore a given value, so their data stays "True".
  if (kind->value != PartKind::Number) return part;
  const auto given = words.size() > 1 ? ParseInteger<std::int32_t>(words[1]) : std::nullopt;
  // An unreadable number is logged and the default stays: "stars:abc" ends with data "60" and
  // number 60.
  if (given)
    part.data = std::to_string(*given);
  else if (words.size() > 1)
    Logger::Error("Could not parse rankup recipe", Logger::LocalAndRemote, {{"data", part.data}, {"type", "Int32"}});
  part.number = ParseInteger<std::int32_t>(part.data).value_or(0);
  return part;
}

/// Removes a count such as "x3" from the text and returns it. Returns 1 if there is none.
std::int32_t TakeCopyCount(std::string& text) {
  const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
  // Written as i + 1 < size() because size() - 1 would wrap around for an empty text.
  for (std::size_t i = 0; i + 1 < text.size(); ++i) {
    if (text[i] != 'x' || !isDigit(text[i + 1])) continue;
    std::size_t end = i + 1;
    while (end < text.size() && isDigit(text[end])) ++end;
    const std::string mark = text.substr(i, end - i);
    // Removes each occurrence of the same mark but counts it once: "natstars:4 x3|rank:2 x3" loses
    // both marks and returns 3.
    for (std::size_t at = i; at != std::string::npos; at = text.find(mark, at)) text.erase(at, mark.size());
    // "x250" returns 100, and so does a number too large to parse. "x0" returns 0, which produces
    // no requirement at all.
    return std::min(ParseInteger<std::int32_t>(std::string_view(mark).substr(1)).value_or(MostCopies), MostCopies);
  }
  return 1;
}

}  // namespace

Eligibility Part::Check(const Character& candidate) const {
  const PartKind* kind = KindOf(type);
  return kind ? kind->check(candidate, *this) : Eligibility::Fail;
}
bool Part::IsImportant() const {
  const PartKind* kind = KindOf(type);
  return kind && kind->isImportant;
}

RankFusionHelper::RecipeCell RankFusionHelper::RecipeCell::FactoryFromRequirement(std::string_view text,
                                                                                  const Character* target) {
  RecipeCell cell;
  // A bar separates alternatives and a space separates parts that belong together: "natstars:4
  // element:fire|wildcard:50" gives a group of two parts and a group of one.
  for (const std::string_view group : Split(text, '|')) {
    auto& parts = cell.groups.emplace_back().parts;
    for (const std::string_view part : Split(group, ' ')) parts.push_back(MakePart(part, target));
  }
  return cell;
}

// Tests only the first group; a wildcard alternative is found through GetWildcardPart instead. The
// loop goes on after a failure, so that it collects all exceeded types and notices each important
// part that fails.
RankFusionHelper::Match RankFusionHelper::RecipeCell::MatchesCharacter(const Character& candidate) const {
  Match match;
  if (groups.empty()) return match;
  for (const Part& part : groups[0].parts) {
    const Eligibility its = part.Check(candidate);
    // Exceeding is reported but does not clear `matches`: a hero of rank 4 still meets "rank:3".
    if (its == Eligibility::Exceeds) match.exceededRecipeTypes.push_back(part.type);
    if (its != Eligibility::Fail) continue;
    match.matches = false;
    if (part.IsImportant()) match.meetsImportant = false;
  }
  return match;
}

// The wildcard must be alone in its group to be found. The result points into this cell, so it is
// valid only while the cell and its groups remain unchanged.
const Part* RankFusionHelper::RecipeCell::GetWildcardPart() const {
  const auto found = std::ranges::find_if(groups, [](const RecipeCellGroup& group) {
    return group.parts.size() == 1 && group.parts[0].type == Type::Wildcard;
  });
  return found == groups.end() ? nullptr : &found->parts[0];
}

// Builds the text key from the words of the parts. "natstars:4 element:fire|wildcard:50" gives
// "rank_recipe_quality_element_or_wildcard" with three arguments: the texts of
// "heroinfo_quality_4" and "element_fire", and a plain "50". A text must exist for each
// combination that recipes use.
std::string RankFusionHelper::RecipeCell::GetLocalizedDescription(bool tooltip) const {
  auto& texts = Services::Get<LocalizationService>();
  std::string key = tooltip ? "rank_recipe_tooltip" : "rank_recipe";
  std::vector<FormatArgument> arguments;
  for (const RecipeCellGroup& group : groups) {
    // The first group is recognised by its address, so the loop must go over references, not
    // copies.
    if (&group != &groups.front()) key += "_or";
    for (const Part& part : group.parts) {
      const PartKind* kind = KindOf(part.type);
      if (!kind) continue;
      key.append("_").append(kind->word);
      // A flag adds its word to the key but no argument.
      if (kind->value == PartKind::Flag) continue;
      const std::string prefix = kind->argument;
      arguments.push_back(prefix.empty() ? part.data : texts.GetLocalizedString(prefix + part.data));
    }
  }
  return texts.GetLocalizedString(key, arguments);
}

std::optional<RankFusionHelper::RankRecipeRow> RankFusionHelper::FactoryForRecipeID(const std::string& recipeID,
                                                                                    const Character& target) {
  const Row row = GameData::Current().heroRankRecipeData.Find(recipeID);
  if (!row) return std::nullopt;
  RankRecipeRow recipe{recipeID, {}, row.GetOr("gold_cost", 0)};
  // Columns must be numbered without gaps: if "req2" is missing, "req3" is not read. At most ten
  // are read.
  for (int i = 1; i <= 10 && row.Has("req" + std::to_string(i)); ++i) {
    std::string text = row.GetOr("req" + std::to_string(i), "");
    // The count is removed from the text before the first cell is made from it. "stars:4 x3" adds
    // three equal cells, one for each hero needed.
    for (std::int32_t copies = TakeCopyCount(text); copies > 0; --copies)
      recipe.requirements.push_back(RecipeCell::FactoryFromRequirement(text, &target));
  }
  return recipe;
}

std::optional<RankFusionHelper::RankRecipeRow> RankFusionHelper::FactoryForCharacterAndRank(const Character& hero,
                                                                                            std::int32_t rank) {
  // Goes from the most specific recipe to the most general. For rank 3 and four natural stars, the
  // hero's own name and then its archetype are tried with "_r3", and "nat4_r3" comes last.
  for (const std::string& whose : {hero.XmlName(), hero.Archetype, "nat" + std::to_string(hero.NaturalStars)})
    if (auto recipe = FactoryForRecipeID(whose + "_r" + std::to_string(rank), hero)) return recipe;
  return std::nullopt;
}

void RankFusionHelper::InitForHero(const Character& hero) {
  // Recipes are stored under the rank they lead to, so a hero of rank 2 needs one that ends in
  // "_r3".
  row = FactoryForCharacterAndRank(hero, hero.Rank + 1);
  if (!row) Logger::Error("Could not construct Recipe for hero", Logger::LocalAndRemote, {{"hero", hero.XmlName()}});
}

void RankFusionHelper::InitForRecipe(const Character& hero, const std::string& recipeID) {
  // Replaces the previous recipe even on failure, so `row` must be tested before use.
  row = FactoryForRecipeID(recipeID, hero);
  if (!row)
    Logger::Error("Could not construct Recipe for recipeID", Logger::LocalAndRemote,
                  {{"hero", hero.XmlName()}, {"recipeID", recipeID}});
}

}  // namespace corvane
