#include "features/heroes/CharacterSorter.h"

#include <algorithm>
#include <compare>
#include <numeric>

#include "account/Team.h"
#include "foundation/Culture.h"

namespace corvane {
namespace {

template <class T>
std::int32_t Ascending(const T& x, const T& y) {
  return (x > y) - (x < y);
}
std::int32_t Words(const std::string& x, const std::string& y) { return x == y ? 0 : Culture::Current().Compare(x, y); }

// A criterion for comparing two heroes. Negative if the first one comes first.
using Key = std::int32_t (*)(const Character& x, const Character& y);

/// Heroes that only serve as material come last.
std::int32_t CombatHeroSorting(const Character& x, const Character& y) {
  for (const auto isMaterial : {&HeroData::isXpHero, &HeroData::isSkillHero, &HeroData::isRankHero})
    if (const auto order = Ascending(x.EntityData().*isMaterial, y.EntityData().*isMaterial)) return order;
  return 0;
}
template <auto member>
std::int32_t LargestFirst(const Character& x, const Character& y) {
  return Ascending(y.*member, x.*member);
}
constexpr Key Rank = LargestFirst<&Character::Rank>;
constexpr Key Stars = LargestFirst<&Character::Stars>;
constexpr Key Ascended = LargestFirst<&Character::IsAscended>;
constexpr Key LargestFaction = LargestFirst<&Character::Faction>;
constexpr Key LargestElement = LargestFirst<&Character::Element>;
std::int32_t Element(const Character& x, const Character& y) { return Ascending(x.Element, y.Element); }
std::int32_t Level(const Character& x, const Character& y) { return Ascending(y.Level(), x.Level()); }
std::int32_t Name(const Character& x, const Character& y) { return Words(x.XmlName(), y.XmlName()); }
std::int32_t ID(const Character& x, const Character& y) {
  const auto order = Ascending(x.uniqueID.c0, y.uniqueID.c0);
  return order ? order : Ascending(x.uniqueID.c1, y.uniqueID.c1);
}
std::int32_t LargestID(const Character& x, const Character& y) { return ID(y, x); }
// Looks up texts only if they can differ.
std::int32_t ClassName(const Character& x, const Character& y) {
  const bool isSame = x.EntityData().classNameKey == y.EntityData().classNameKey;
  return isSame ? 0 : Words(y.localizedClassName(), x.localizedClassName());
}
std::int32_t Type(const Character& x, const Character& y) {
  return x.EntityType == y.EntityType ? 0 : Words(y.heroTypeStr(), x.heroTypeStr());
}
std::int32_t SubType(const Character& x, const Character& y) {
  return x.EntitySubType == y.EntitySubType ? 0 : Words(y.heroSubTypeStr(), x.heroSubTypeStr());
}

constexpr Key keysOfStyles[][9] = {
    {CombatHeroSorting, Rank, Stars, Level, Ascended, Name, ID},                              // SortByStars
    {CombatHeroSorting, Level, Rank, Stars, Ascended, Name, ID},                              // SortByLevel
    {Element, Rank, Stars, Level, Ascended, Name, ID},                                        // SortByFactor
    {CombatHeroSorting, ClassName, Rank, Stars, Level, Ascended, LargestElement, LargestID},  // SortByHero
    {LargestFaction, Rank, Stars, Level, Ascended, Name, ID},                                 // SortByFaction
    {Type, SubType, Rank, Stars, Level, Ascended, Name, ID}};                                 // SortByRole

}  // namespace

std::int32_t CharacterSorter::Compare(const Character& x, const Character& y) const {
  const std::size_t row = style >= SortByStars && style <= SortByRole ? style : SortByStars;  // may be invalid
  for (const Key key : keysOfStyles[row]) {
    if (!key) break;
    const std::int32_t order = key(x, y);
    if (order == 0) continue;
    const bool isFixed = style == SortByHero && key == CombatHeroSorting;
    return isFixed ? order : order * Direction;
  }
  return 0;
}

std::int32_t TeamSorter::Compare(const Team& x, const Team& y) const {
  const auto sum = [](const Team& team, auto value) {
    const auto& units = team.getAllEntities();
    return std::accumulate(units.begin(), units.end(), std::int64_t{0},
                           [&](std::int64_t total, const auto& unit) { return total + value(*unit); });
  };
  const std::int32_t stars =
      Ascending(sum(y, std::mem_fn(&BattleEntity::Stars)), sum(x, std::mem_fn(&BattleEntity::Stars)));
  const std::int32_t levels =
      Ascending(sum(y, std::mem_fn(&BattleEntity::Level)), sum(x, std::mem_fn(&BattleEntity::Level)));
  std::int32_t order = 0;
  if (style != SortTeamByName) order = style == SortTeamByStars ? (stars ? stars : levels) : (levels ? levels : stars);
  return dir * (order ? order : Words(x.getName(), y.getName()));
}

}  // namespace corvane
