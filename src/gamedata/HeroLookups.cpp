/*
 * Finds heroes and works out their rank rules, ascension prices, release state and place in the
 * collection. Everything comes from the current game data, and the sale and release checks also
 * depend on timespans, so an answer can change between calls. Returned hero pointers point into
 * that data and must not be kept after it is replaced.
 */
#include "gamedata/HeroLookups.h"

#include "foundation/LocalizationService.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/RewardTexts.h"
#include "gamedata/Timespans.h"

namespace corvane {

bool RANK_BONUS_IS_STAT_MOD() { return GameData::Current().RANK_VERSION > 0; }
bool RANK_XP_AVAILABLE() { return GameData::Current().RANK_VERSION > 0; }
std::int32_t RANK_HERO_MAX_RANK() { return GameData::Current().RANK_VERSION != 0 ? 6 : 2; }

Row FindRankStats(std::int32_t naturalStars, std::int32_t rank) {
  // Heroes with fewer than 3 natural stars share the rows for 3: 1 star at rank 2 looks up
  // "nat3_r2".
  return GameData::Current().rankStatsData.Find("nat" + std::to_string(std::max(naturalStars, 3)) + "_r" +
                                                std::to_string(rank));
}

const HeroData* FindHero(std::string_view name) {
  const auto& heroes = GameData::Current().heroData;
  // The exact name goes first, so keys with capitals are still found. Only a miss is tried again
  // in lower case.
  const HeroData* hero = heroes.Find(name);
  return hero ? hero : heroes.Find(LowerCase(name));
}

float getStatAscensionMult(StatType stat) {
  switch (stat) {
    case StatType::Power:
    case StatType::Armor:
    case StatType::HP:
    case StatType::Dodge:
    case StatType::Aim:
    case StatType::Amp:
      return 2.5f;
    default:
      return 0;
  }
}

std::vector<QxCurrency_Pair> GetAscensionCost(std::string_view tableID, std::int32_t level) {
  const GameData& data = GameData::Current();
  // The sale is checked on each call, so a price that was shown earlier can differ once a sale
  // starts or ends.
  const bool sale = AreAnyTimesWithinTimespan(data.gameDefs.GetOr("ascension_sale_timespans", ""), false);
  const Row row = data.statAscensionCosts[tableID][static_cast<std::size_t>(level)];
  return getCurrencyPairsFromString(row.Get<std::string>(sale ? "saleCost" : "cost"));
}

std::vector<const HeroData*> GetHeroCollectionTemplates(ElementType element) {
  struct Entry {
    const HeroData* hero;
    std::string className;
  };
  auto& texts = Services::Get<LocalizationService>();
  std::vector<Entry> entries;
  // The class name is translated once per hero here, not in each comparison of the sort.
  for (const auto& [key, hero] : GameData::Current().heroData)
    if (hero.isCollectible && hero.element == element)
      entries.push_back({&hero, texts.GetLocalizedString(hero.classNameKey)});

  // Fewer stars come first, then the lower priority, then the class name in the order of the
  // player's culture. Heroes without a priority have the largest number and so follow the others
  // with the same stars. The stable sort leaves full ties in table order.
  std::ranges::stable_sort(entries, [](const Entry& a, const Entry& b) {
    if (a.hero->natStars != b.hero->natStars) return a.hero->natStars < b.hero->natStars;
    if (a.hero->collectionSortingPriority != b.hero->collectionSortingPriority)
      return a.hero->collectionSortingPriority < b.hero->collectionSortingPriority;
    return Culture::Current().Compare(a.className, b.className) < 0;
  });
  std::vector<const HeroData*> heroes;
  for (const Entry& entry : entries) heroes.push_back(entry.hero);
  return heroes;
}

const HeroData* GetHeroCollectionTemplate(std::string_view xmlName) {
  // The ascended form is looked up by its base name: "knight_fire_a" becomes "knight_fire".
  if (xmlName.ends_with("_a")) xmlName.remove_suffix(2);
  const auto& heroes = GameData::Current().heroData;
  const HeroData* found = heroes.Find(xmlName);
  if (found && found->isCollectible) return found;
  // The name may belong to an ascended form that is not collectible itself. The collectible hero
  // that ascends to it is then preferred, and the direct match, which may be null, is the last
  // resort.
  for (const auto& [key, hero] : heroes)
    if (hero.isCollectible && hero.ascendedXmlName == xmlName) return &hero;
  return found;
}

bool IsReleased(const HeroData& hero) {
  const std::string& when = hero.releasedTimespanStartOrBool;
  if (EqualsIgnoringCase(when, "true")) return true;
  if (EqualsIgnoringCase(when, "false")) return false;
  // Anything but true or false is taken as a timespan, and the hero counts as released from its
  // earliest start on.
  return IsAfterOrAtEarliestTimespanStart(when);
}

std::vector<std::string> heroesForNatStars(std::int32_t stars) {
  std::vector<std::string> keys;
  // Only the stars are compared, so heroes that are not collectible or not released are included.
  for (const auto& [key, hero] : GameData::Current().heroData)
    if (hero.natStars == stars) keys.push_back(hero.heroKey);
  return keys;
}

}  // namespace corvane
