#pragma once

#include "battle/abilities/Targetting.h"
#include "battle/effects/EffectText.h"
#include "gamedata/HeroData.h"

namespace corvane {

class AttackRecord;
class BattleEntity;
class MissionInstance;

/// A test for units, defined by a keyword and data, such as "mustHaveDebuff" with "stun,sleep".
class TargetTest {
 public:
  TargetTest() = default;  ///< accepts all units
  /// Accepts all units if the keyword is unknown. Reports invalid data and then accepts none.
  TargetTest(std::string_view keyword, std::string_view data);
  bool IsPassedBy(const BattleEntity& unit) const;
  void Filter(std::vector<BattleEntity*>& units) const;

 private:
  enum class Kind { None, Leader, Buff, Debuff, Effect, HeroType, HealthAbove, HealthBelow };
  Kind kind_ = Kind::None;
  EffectText effects_;
  std::optional<HeroType> heroType_;
  float health_ = 0;
};

/// Filters or sorts the targets of an effect: "mustHaveBuff|shield", "sort|lowesthealth".
class TargetData {
 public:
  enum class Sort { None, LowestHealth, LowestInit, HighestInit };

  TargetData() = default;
  explicit TargetData(std::string_view text);
  std::string text;
  TargetTest test;
  Sort sort = Sort::None;
};
void DescribeTargetData(Fields& f, const FieldName& name, TargetData& data);

/// Returns the units of a group. `self` and the other units may be null.
void GetPossibleTargets(std::vector<BattleEntity*>& possibles, MissionInstance& mission, BattleEntity* self,
                        BattleEntity* attacker, BattleEntity* target, Targetting targetting, const AttackRecord* record,
                        bool includeDead, bool includeAlive);

/// Selects the affected units of the group, at most the effect's count.
void getTargets(std::vector<BattleEntity*>& possibles, MissionInstance& mission, BattleEntity& target,
                BattleEntity& attacker, Targetting targetting, std::int32_t targetCount, bool includeDead,
                const TargetData& targetData, const AttackRecord* record);

/// A stable sort without memory allocation.
template <class Less>
void SortUnits(std::vector<BattleEntity*>& units, Less&& less) {
  for (auto next = units.begin(); next != units.end(); ++next)
    std::rotate(std::upper_bound(units.begin(), next, *next, less), next, next + 1);
}

}  // namespace corvane
