#include <algorithm>

#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/hero.h"
#include "protocol/inventory.h"
#include "realm/answers/Answers.h"
#include "realm/answers/HeroGrowth.h"
#include "realm/answers/Timespans.h"
#include "realm/game/GameServer.h"
#include "realm/game/NewItems.h"

namespace corvane::realm {
namespace {

struct CraftedHeroes {
  std::map<std::string, std::int32_t> byRecipe;
};

/// Stars, level and ascension as in "knight_fire 5 50 true".
struct WantedHero {
  explicit WantedHero(std::string_view text) {
    const auto words = Split(text, ' ');
    key = words.at(0);
    stars = ParseInteger<std::int32_t>(words.at(1)).value_or(1);
    level = ParseInteger<std::int32_t>(words.at(2)).value_or(1);
    isAscended = words.at(3) == "true";
  }
  bool Fits(const GameData& data, const QxItem_HeroItem& hero) const {
    return hero.heroKey == key && (hero.isAscended || !isAscended) &&
           (hero.stars > stars || (hero.stars == stars && LevelOf(data, hero) >= level));
  }

  std::string key;
  std::int32_t stars, level;
  bool isAscended;
};

QxInventory_CraftHeroResponse Craft(const QxInventory_CraftHeroRequest& ask, Player& player) {
  const GameData& data = player.Data();
  const Row recipe = data.heroCraftingRecipes.Find(ask.recipeID);
  if (!recipe) throw Refusal("label_error");
  const std::string timespan = recipe.GetOr("limitedTimespan", "");
  const std::int32_t limit = recipe.GetOr("craftingLimit", 0);
  std::int32_t& crafted = player.Of<CraftedHeroes>().byRecipe[ask.recipeID];
  if ((limit > 0 && crafted >= limit) || (!timespan.empty() && !IsOpen(timespan, Now())))
    throw Refusal("herocrafting_error_msg");

  CheckMaterials(player, {}, ask.heroIDs);
  auto given = ask.heroIDs.begin();
  for (const char* column : {"hero1", "hero2", "hero3", "hero4"}) {
    const std::string wanted = recipe.GetOr(column, "");
    if (wanted.empty()) continue;
    if (given == ask.heroIDs.end() || !WantedHero(wanted).Fits(data, player.Hero(*given++)))
      throw Refusal("fusion_evolution_insufficient_materials");
  }
  if (given != ask.heroIDs.end()) throw Refusal("fusion_evolution_insufficient_materials");

  const WantedHero made(recipe.Get<std::string>("output_hero"));
  QxItem_HeroItem hero = NewHero(data, made.key, made.stars, made.level);
  hero.isAscended = made.isAscended;
  player.Pay("soft_currency", recipe.GetOr("cost", std::int64_t{0}));
  ++crafted;
  player.Remove(ask.heroIDs);
  player.Add(std::move(hero));
  return {};
}

}  // namespace

void AnswerHeroCrafting(GameServer& server) {
  server.On<QxInventory_CraftHeroRequest>(Craft);
  server.On<QxHero_GetCraftedHeroAmountsRequest>([](const QxHero_GetCraftedHeroAmountsRequest&, Player& player) {
    QxHero_GetCraftedHeroAmountsResponse answer;
    for (const auto& [recipe, amount] : player.Of<CraftedHeroes>().byRecipe) {
      auto& crafted = answer.craftedHeroes.emplace_back();
      crafted.recipeID = recipe;
      crafted.amount = amount;
    }
    return answer;
  });
}

}  // namespace corvane::realm
