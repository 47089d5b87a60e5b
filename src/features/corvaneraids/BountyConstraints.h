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

/// What a constraint can ask of a hero. In this order they are told, and heroes are used up.
enum class ConstraintType : std::size_t { Element, EvoRank, EvoStar, Faction, Role };
inline constexpr std::size_t constraintTypes = 5;

/// One thing that a bounty asks: a hero who is all that it names.
struct BountyConstraint {
  BountyConstraint() = default;
  /// One that cannot be read is never met.
  explicit BountyConstraint(QxCorvaneRaid_Constraint record);

  QxCorvaneRaid_Constraint record;
  std::array<std::string, constraintTypes> values;  ///< what is asked; empty: nothing of that kind
  bool isReadable = false;

  const std::string& Value(ConstraintType type) const { return values[static_cast<std::size_t>(type)]; }
  bool Asks(ConstraintType type) const { return !Value(type).empty(); }
  /// Rank or stars; 0 for what is no number above it.
  std::int32_t Number(ConstraintType type) const;
  bool IsMetBy(const Character& hero) const;
  /// For the player, a line for each kind.
  std::string Text() const;
};

/// Who meets which constraints of a bounty. A hero counts for one constraint of each kind, and for one that asks for
/// rank or stars. So it matters in which order the constraints are asked.
///
///   BountyCheck check;
///   for (const BountyConstraint& constraint : constraints) met += check.Meets(constraint, team);
class BountyCheck {
 public:
  using Heroes = std::vector<std::shared_ptr<Character>>;
  /// Where strength counts, the weakest who will do is taken.
  bool Meets(const BountyConstraint& constraint, const Heroes& heroes);
  bool Meets(const BountyConstraint& constraint, const Character& hero);

 private:
  std::array<std::vector<const Character*>, constraintTypes> used_;
};

/// The hardest first: the highest rank, then the most stars, then element, faction and role.
void Order(std::vector<QxCorvaneRaid_Constraint>& constraints);

/// A team that meets as many of the open constraints as can be, filled up with the first candidates. Who is there
/// already does not come again, and the first with a leader's skill leads.
BountyCheck::Heroes SuggestCharacters(std::vector<const BountyConstraint*> open, const BountyCheck::Heroes& preselected,
                                      BountyCheck::Heroes candidates, std::size_t wanted);

}  // namespace corvane
