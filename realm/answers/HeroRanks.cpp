#include <algorithm>

#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/currency.h"
#include "protocol/hero.h"
#include "realm/answers/Answers.h"
#include "realm/answers/HeroGrowth.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {
namespace {

constexpr std::string_view rankWispRecipe = "rankwisp_r2";

/// Returns the requirement of each slot, such as "element stars:4|wildcard:20". "x2 stars:4" fills two slots.
std::vector<std::string> SlotsOf(const Row& recipe) {
  std::vector<std::string> slots;
  for (int i = 1; i <= 10 && recipe.Has("req" + std::to_string(i)); ++i) {
    const std::string text = recipe.GetOr("req" + std::to_string(i), "");
    std::int32_t copies = 1;
    for (const std::string_view word : Split(text, ' '))
      if (word.starts_with('x')) copies = ParseInteger<std::int32_t>(word.substr(1)).value_or(1);
    slots.insert(slots.end(), static_cast<std::size_t>(std::clamp(copies, 0, 10)), text);
  }
  return slots;
}

bool Fits(const GameData& data, std::string_view slot, const QxItem_HeroItem& material, const QxItem_HeroItem& target) {
  const HeroData& its = data.heroData[material.heroKey];
  const HeroData& wanted = data.heroData[target.heroKey];
  for (const std::string_view word : Split(slot.substr(0, slot.find('|')), ' ')) {
    const auto parts = Split(word, ':');
    const std::string_view value = parts.size() > 1 ? parts[1] : std::string_view();
    const std::int32_t number = ParseInteger<std::int32_t>(value).value_or(0);
    if ((parts[0] == "stars" && material.stars < number) || (parts[0] == "rank" && material.rank < number) ||
        (parts[0] == "archetype" && its.archetype != (value.empty() ? wanted.archetype : value)) ||
        (parts[0] == "element" && its.element != wanted.element))
      return false;
  }
  return true;
}

/// Returns the price that replaces a hero in this slot. Throws if a hero is required.
std::int64_t WildcardPrice(std::string_view slot) {
  constexpr std::string_view mark = "|wildcard:";
  const auto at = slot.find(mark);
  const auto price = at == slot.npos ? std::nullopt : ParseInteger<std::int64_t>(slot.substr(at + mark.size()));
  return price ? *price : throw Refusal("label_error");
}

/// Returns the recipe for the hero's next rank.
Row RecipeFor(const GameData& data, const QxItem_HeroItem& hero, const std::string& id) {
  const HeroData& kind = data.heroData[hero.heroKey];
  const std::string next = "_r" + std::to_string(hero.rank + 1);
  if (id == rankWispRecipe && hero.rank == 1) return data.heroRankRecipeData.Find(id);
  for (const std::string& whose : {hero.heroKey, kind.archetype, "nat" + std::to_string(kind.natStars)})
    if (const Row recipe = data.heroRankRecipeData.Find(whose + next)) return id == whose + next ? recipe : Row();
  return {};
}

bool IsReady(const GameData& data, const QxItem_HeroItem& hero) {
  const auto& most = data.heroData[hero.heroKey].abilityUpgradesAscended;
  for (std::size_t i = 0; i + 1 < most.size() && i < hero.abilityUpgradeCount.size(); ++i)
    if (hero.abilityUpgradeCount[i] < most[i + 1]) return false;
  return hero.isAscended && hero.stars >= 6 && LevelOf(data, hero) >= 60;
}

QxHero_RankUpResponse RankUp(const QxHero_RankUpRequest& ask, Player& player) {
  const GameData& data = player.Data();
  QxItem_HeroItem hero = player.Hero(ask.targetHeroId);
  const Row recipe = RecipeFor(data, hero, ask.recipeID);
  const bool isExperienced = ask.recipeID == rankWispRecipe || hero.rankXP >= MostRankXP(data, hero);
  if (!recipe || !IsReady(data, hero) || !isExperienced) throw Refusal("fusion_rankup_eligibility_title");
  CheckMaterials(player, hero, ask.heroIds);

  const auto slots = SlotsOf(recipe);
  std::int64_t wildcards = 0;
  auto material = ask.heroIds.begin();
  for (std::size_t i = 0; i < slots.size(); ++i) {
    if (std::ranges::count(ask.wildcardedParts, static_cast<std::int32_t>(i)) > 0)
      wildcards += WildcardPrice(slots[i]);
    else if (material == ask.heroIds.end() || !Fits(data, slots[i], player.Hero(*material++), hero))
      throw Refusal("fusion_evolution_insufficient_materials");
  }
  if (slots.empty() || material != ask.heroIds.end()) throw Refusal("fusion_evolution_insufficient_materials");

  std::vector<QxCurrency_Pair> price(2);
  price[0].currencyKey = "soft_currency";
  price[0].currencyAmount = recipe.GetOr("gold_cost", std::int64_t{0});
  price[1].currencyKey = "shard_hero_rank_wildcard_mythic";
  price[1].currencyAmount = wildcards;
  player.Pay(price);
  ++hero.rank;
  hero.rankXP = 0;
  player.Remove(ask.heroIds);
  player.Changed(player.Hero(hero.uniqueID) = hero);
  return {};
}

}  // namespace

void AnswerHeroRanks(GameServer& server) { server.On<QxHero_RankUpRequest>(RankUp); }

}  // namespace corvane::realm
