#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "protocol/corvaneraids.h"

namespace corvane {

class Character;

/// The requirements that a constraint can have. Their order also decides the order of texts and of checks.
enum class ConstraintType : std::size_t { Element, EvoRank, EvoStar, Faction, Role };
inline constexpr std::size_t constraintTypes = 5;

/// A constraint of a bounty. One hero must meet all of its requirements.
struct BountyConstraint {
  BountyConstraint() = default;
  /// Constraints with invalid data are never met.
  explicit BountyConstraint(QxCorvaneRaid_Constraint record);

  QxCorvaneRaid_Constraint record;
  std::array<std::string, constraintTypes> values;  ///< required values; empty: no requirement
  bool isReadable = false;

  const std::string& Value(ConstraintType type) const { return values[static_cast<std::size_t>(type)]; }
  bool Asks(ConstraintType type) const { return !Value(type).empty(); }
  /// Returns the required rank or stars, or 0 if the value is not a positive number.
  std::int32_t Number(ConstraintType type) const;
  bool IsMetBy(const Character& hero) const;
  /// Returns a text with one line per requirement.
  std::string Text() const;
};

/// Checks which constraints of a bounty a team meets. Each hero counts only once for each requirement, and only once
/// for rank and stars together, so the order of the calls matters.
///
///   BountyCheck check;
///   for (const BountyConstraint& constraint : constraints) met += check.Meets(constraint, team);
class BountyCheck {
 public:
  using Heroes = std::vector<std::shared_ptr<Character>>;
  /// For rank and stars, uses the weakest suitable hero.
  bool Meets(const BountyConstraint& constraint, const Heroes& heroes);
  bool Meets(const BountyConstraint& constraint, const Character& hero);

 private:
  std::array<std::vector<const Character*>, constraintTypes> used_;
};

/// Sorts the hardest constraints first: by rank, stars, element, faction and role.
void Order(std::vector<QxCorvaneRaid_Constraint>& constraints);

/// Suggests heroes to add to `preselected`, up to `wanted` heroes in total. Meets as many open constraints as possible,
/// then adds the first candidates. The first suggested hero with a leader skill is moved to the front.
BountyCheck::Heroes SuggestCharacters(std::vector<const BountyConstraint*> open, const BountyCheck::Heroes& preselected,
                                      BountyCheck::Heroes candidates, std::size_t wanted);

}  // namespace corvane
