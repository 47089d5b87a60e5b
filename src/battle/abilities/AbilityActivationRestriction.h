#pragma once

#include "gamedata/ElementType.h"
#include "gamedata/Fields.h"

namespace corvane {

class Ability;
class BattleEntity;
class Team;

/// The kind of battle.
enum class AreaRestriction : std::int32_t { None, MissionOnly, PvPOnly };
constexpr std::pair<AreaRestriction, std::string_view> areaRestrictionNames[] = {
    {AreaRestriction::None, "none"}, {AreaRestriction::MissionOnly, "mission"}, {AreaRestriction::PvPOnly, "pvp"}};
constexpr const auto& XmlNames(AreaRestriction) { return areaRestrictionNames; }

/// A condition for an ability to be active in a battle.
struct AbilityActivationRestriction : Rule {
  /// `team` is null outside of battles and while stats are calculated.
  virtual bool canActivate(Ability& ability, const BattleEntity& unit, AreaRestriction area,
                           const Team* team) const = 0;
};
extern const Kinds<AbilityActivationRestriction> activationRestrictionKinds;

/// Requires a number of units with an element in the team.
struct AbilityActivationRestriction_Factor final : AbilityActivationRestriction {
  ElementType element = ElementType::None;
  std::int32_t minCount = -1;
  void Describe(Fields& f) override;
  bool canActivate(Ability&, const BattleEntity&, AreaRestriction, const Team* team) const override;
};

struct AbilityActivationRestriction_Leader final : AbilityActivationRestriction {
  bool canActivate(Ability&, const BattleEntity& unit, AreaRestriction, const Team*) const override;
};

struct AbilityActivationRestriction_Artifact final : AbilityActivationRestriction {
  bool canActivate(Ability&, const BattleEntity& unit, AreaRestriction, const Team*) const override;
};

/// Requires every leader of the team to wear a crown with the same ability. The ability is weaker for units that are
/// not leaders.
struct AbilityActivationRestriction_Crown final : AbilityActivationRestriction {
  float nonLeaderPercentage = 0.1f;
  void Describe(Fields& f) override;
  bool canActivate(Ability& ability, const BattleEntity& unit, AreaRestriction, const Team* team) const override;
};

struct AbilityActivationRestriction_Area final : AbilityActivationRestriction {
  AreaRestriction areaRestrict = AreaRestriction::None;
  void Describe(Fields& f) override;
  bool canActivate(Ability&, const BattleEntity&, AreaRestriction area, const Team*) const override {
    return area == areaRestrict;
  }
};

/// Inactive until an enemy's script activates it.
struct AbilityActivationRestriction_StartInactive final : AbilityActivationRestriction {
  bool canActivate(Ability&, const BattleEntity&, AreaRestriction, const Team*) const override { return false; }
};

struct AbilityActivationRestriction_Unlock final : AbilityActivationRestriction {
  std::int32_t UnlockStars = 1;
  std::int32_t UnlockLevel = 1;  ///< only checked at exactly `UnlockStars` stars
  void Describe(Fields& f) override;
  bool canActivate(Ability&, const BattleEntity& unit, AreaRestriction, const Team*) const override;
  static constexpr bool IsUnlocked(std::int32_t unlockStars, std::int32_t unlockLevel, std::int32_t stars,
                                   std::int32_t level) {
    return stars > unlockStars || (stars == unlockStars && level >= unlockLevel);
  }
};

}  // namespace corvane
