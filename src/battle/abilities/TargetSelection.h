#pragma once

#include "battle/abilities/Targetting.h"
#include "battle/effects/EffectText.h"
#include "gamedata/HeroData.h"

namespace corvane {

class AttackRecord;
class BattleEntity;
class MissionInstance;

/// A test for units that definitions name by a keyword: "mustHaveDebuff" with "stun,sleep".
class TargetTest {
 public:
  TargetTest() = default;  ///< everybody passes
  /// Everybody passes a test that there is not, nobody one whose data cannot be read; that is reported.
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

/// How an effect entry narrows its targets: "mustHaveBuff|shield", "sort|lowesthealth".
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

/// The units that a group means. `self` may be null, and so may the others.
void GetPossibleTargets(std::vector<BattleEntity*>& possibles, MissionInstance& mission, BattleEntity* self,
                        BattleEntity* attacker, BattleEntity* target, Targetting targetting, const AttackRecord* record,
                        bool includeDead, bool includeAlive);

/// Those of them whom an effect reaches: filtered or sorted, and not more than the count.
void getTargets(std::vector<BattleEntity*>& possibles, MissionInstance& mission, BattleEntity& target,
                BattleEntity& attacker, Targetting targetting, std::int32_t targetCount, bool includeDead,
                const TargetData& targetData, const AttackRecord* record);

/// Keeps the order of equals, and needs no memory.
template <class Less>
void SortUnits(std::vector<BattleEntity*>& units, Less&& less) {
  for (auto next = units.begin(); next != units.end(); ++next)
    std::rotate(std::upper_bound(units.begin(), next, *next, less), next, next + 1);
}

}  // namespace corvane
