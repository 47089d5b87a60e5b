/*
 * Reads the constraints of bounties from JSON and decides which heroes meet them.
 * `BountyConstraint` holds the parsed values, while `BountyCheck` remembers in `used_` which
 * heroes have already counted for which requirement. A successful `Meets` therefore changes the
 * outcome of later calls on the same check. `SuggestCharacters` relies on this to spread heroes
 * over the open constraints, and `IsMetBy` avoids it with a fresh check.
 */
#include "features/corvaneraids/BountyConstraints.h"

#include <algorithm>
#include <tuple>

#include "battle/units/Character.h"
#include "foundation/EnumTable.h"
#include "foundation/Json.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"

namespace corvane {
namespace {

using enum ConstraintType;
constexpr ConstraintType allTypes[] = {Element, EvoRank, EvoStar, Faction, Role};
// Indexed by the value of `ConstraintType`, so the names must stay in the order of the enum; the
// assertion below compares only their number. They are the keys in the JSON data and, in lower
// case, the ends of text keys.
constexpr std::string_view typeNames[] = {"ELEMENT", "EVO_RANK", "EVO_STAR", "FACTION", "ROLE"};
static_assert(std::size(typeNames) == constraintTypes);

constexpr bool IsGrowth(ConstraintType type) { return type == EvoRank || type == EvoStar; }

bool IsMet(const BountyConstraint& constraint, ConstraintType type, const Character& hero) {
  const std::string& value = constraint.Value(type);
  // Rank and stars are minimums: "5" is met by rank 5 and by rank 6. A value that is not a
  // positive number becomes 0, which no hero meets.
  const std::int32_t number = IsGrowth(type) ? constraint.Number(type) : 0;
  switch (type) {
    case Element:
      return hero.IsElement(value, false);
    case EvoRank:
      return number > 0 && hero.Rank >= number;
    case EvoStar:
      return number > 0 && hero.Stars >= number;
    case Faction:
      return hero.IsFaction(value, false);
    case Role:
      return hero.IsRole(value, false);
  }
  return false;
}

std::string ValueText(ConstraintType type, const std::string& value) {
  switch (type) {
    case Element: {
      // An element that is not in the table is shown as it was received.
      const auto element = FindEnumIgnoringCase(value, elementNames);
      return element ? Character::GetLocalizedElementName(*element) : value;
    }
    case Faction:
      return Localized("faction_" + value);
    case Role:
      return Localized("hero_subtype_" + LowerCase(value));
    default:
      return value;
  }
}

}  // namespace

BountyConstraint::BountyConstraint(QxCorvaneRaid_Constraint its) : record(std::move(its)) {
  try {
    const JsonObject json = JsonObject::Parse(record.jsonData);
    for (const ConstraintType type : allTypes) {
      const auto index = static_cast<std::size_t>(type);
      // A missing key gives an empty value, which means no requirement. A readable constraint
      // without requirements is met by any hero and uses nobody up.
      values[index] = json.GetOr(typeNames[index], "");
    }
    // Set last, so that an error halfway leaves the constraint unreadable even if some values were
    // already stored.
    isReadable = true;
  } catch (const Error& error) {
    Logger::Exception(error, "Invalid constraint of a bounty", Logger::LocalAndRemote);
  }
}

std::int32_t BountyConstraint::Number(ConstraintType type) const {
  const std::string& value = Value(type);
  // Rejects signs and spaces as well as letters, so "-3" gives 0.
  const bool areDigits = std::ranges::all_of(value, [](char c) { return c >= '0' && c <= '9'; });
  return areDigits ? ParseInteger<std::int32_t>(value).value_or(0) : 0;
}

// The check is new, so the answer concerns this hero alone, whatever other constraints the hero
// already serves.
bool BountyConstraint::IsMetBy(const Character& hero) const { return BountyCheck().Meets(*this, hero); }

std::string BountyConstraint::Text() const {
  std::string text;
  for (const ConstraintType type : allTypes) {
    if (!Asks(type)) continue;
    if (!text.empty()) text += '\n';
    text += Localized("corvane_raid_bountyConstraint_" + LowerCase(typeNames[static_cast<std::size_t>(type)]),
                      {ValueText(type, Value(type))});
  }
  return text;
}

// The search stops at the first hero who fits, and that hero is then used up. For rank and stars
// it starts with the weakest: with heroes of rank 5 and 3, a constraint for rank 3 takes the
// second, which leaves the first for a constraint of rank 5. The sorting is done on a copy, so the
// caller's team keeps its order.
bool BountyCheck::Meets(const BountyConstraint& constraint, const Heroes& heroes) {
  const auto meets = [&](const auto& hero) { return Meets(constraint, *hero); };
  if (!constraint.Asks(EvoRank) && !constraint.Asks(EvoStar)) return std::ranges::any_of(heroes, meets);
  Heroes weakestFirst = heroes;
  std::ranges::stable_sort(weakestFirst, {}, [](const auto& hero) { return std::tuple(hero->Rank, hero->Stars); });
  return std::ranges::any_of(weakestFirst, meets);
}

// Tests all requirements before marking the hero as used, so a failed call changes nothing. It
// also lets one hero meet rank and stars within a single constraint, though not in two separate
// ones. Heroes are told apart by address, so they must outlive the check.
bool BountyCheck::Meets(const BountyConstraint& constraint, const Character& hero) {
  if (!constraint.isReadable) return false;
  const auto used = [this](ConstraintType type) -> auto& { return used_[static_cast<std::size_t>(type)]; };
  const auto isUsed = [&](ConstraintType type) { return std::ranges::count(used(type), &hero) > 0; };
  for (const ConstraintType type : allTypes) {
    if (!constraint.Asks(type)) continue;
    if (isUsed(type) || (IsGrowth(type) && (isUsed(EvoRank) || isUsed(EvoStar)))) return false;
    if (!IsMet(constraint, type, hero)) return false;
  }
  for (const ConstraintType type : allTypes)
    if (constraint.Asks(type)) used(type).push_back(&hero);
  return true;
}

void Order(std::vector<QxCorvaneRaid_Constraint>& constraints) {
  std::vector<BountyConstraint> parsed(constraints.begin(), constraints.end());
  // Compares in descending order, where true comes before false: rank 5, rank 4, 6 stars without a
  // rank, then an element alone. Equal constraints keep their order.
  std::ranges::stable_sort(parsed, std::greater(), [](const BountyConstraint& its) {
    return std::tuple(its.Number(EvoRank), its.Number(EvoStar), its.Asks(Element), its.Asks(Faction), its.Asks(Role));
  });
  std::ranges::transform(parsed, constraints.begin(), &BountyConstraint::record);
}

BountyCheck::Heroes SuggestCharacters(std::vector<const BountyConstraint*> open, const BountyCheck::Heroes& preselected,
                                      BountyCheck::Heroes candidates, std::size_t wanted) {
  std::erase_if(candidates, [&](const auto& hero) { return std::ranges::count(preselected, hero) > 0; });
  // Cannot wrap below zero: 3 wanted with 5 preselected gives 0, and 3 wanted with 1 preselected
  // gives 2.
  const std::size_t room = wanted - std::min(wanted, preselected.size());
  BountyCheck::Heroes team;
  BountyCheck check;
  while (team.size() < room && !open.empty()) {
    const BountyConstraint& first = *open.front();
    open.erase(open.begin());
    const auto found = std::ranges::find_if(candidates, [&](const auto& hero) { return check.Meets(first, *hero); });
    // A constraint that no remaining candidate meets is dropped without taking up a place.
    if (found == candidates.end()) continue;
    team.push_back(*found);
    candidates.erase(found);
    // Lets the new hero serve further constraints too, so that no second hero is spent on them.
    // `Meets` marks the hero, so it must run just once per constraint here.
    std::erase_if(open, [&](const BountyConstraint* other) { return check.Meets(*other, *team.back()); });
  }
  // Fills the remaining places from the front of the candidates; with room for 2 and one hero
  // found, one more is added.
  candidates.resize(std::min(candidates.size(), room - team.size()));
  team.insert(team.end(), candidates.begin(), candidates.end());
  const auto leader = std::ranges::find_if(team, [](const auto& hero) { return hero->HasNaturalLeaderSkill(); });
  // Moves the leader to the front and shifts the others back by one: A, B, L, C becomes L, A, B,
  // C.
  if (leader != team.end()) std::rotate(team.begin(), leader, leader + 1);
  return team;
}

}  // namespace corvane
