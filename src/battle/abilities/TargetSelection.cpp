/*
 * Parses the textual target rules of effects and picks the units that an effect reaches.
 * GetPossibleTargets overwrites the given list with a group chosen relative to the attacker, the
 * target and the unit itself. getTargets starts from that group, applies the parsed test, and then
 * either keeps the first units by a stat or removes units at random until the count fits.
 */
#include "battle/abilities/TargetSelection.h"

#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "foundation/EnumTable.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/Random.h"

namespace corvane {

TargetTest::TargetTest(std::string_view keyword, std::string_view data) {
  constexpr std::pair<Kind, std::string_view> kinds[] = {
      {Kind::Leader, "mustBeLeader"},         {Kind::Buff, "mustHaveBuff"},
      {Kind::Debuff, "mustHaveDebuff"},       {Kind::Effect, "mustHaveEffect"},
      {Kind::HeroType, "mustBeHeroType"},     {Kind::HealthAbove, "hppercent_above"},
      {Kind::HealthBelow, "hppercent_below"}, {Kind::None, ""}};
  // An unknown keyword ends as None, so the test lets everyone pass instead of blocking the
  // effect.
  kind_ = FindEnum(keyword, kinds).value_or(Kind::None);
  switch (kind_) {
    case Kind::Buff:
    case Kind::Debuff:
    case Kind::Effect:
      effects_ = EffectText(data);
      break;
    case Kind::HeroType:
      heroType_ = FindEnum(data, heroTypeNames);
      // A number replaces the result of the name lookup and is taken as the enum value itself. If
      // the data is neither a name nor a number, heroType_ stays empty, and an empty optional
      // equals no unit's type, so nobody passes.
      if (const auto number = ParseInteger<std::int32_t>(data)) heroType_ = static_cast<HeroType>(*number);
      if (!heroType_) Logger::Error("Unknown type of hero '" + std::string(data) + "'.", Logger::LocalAndRemote);
      break;
    case Kind::HealthAbove:
    case Kind::HealthBelow:
      if (const auto health = ParseFloat(data))
        health_ = *health;
      else {
        Logger::Error("'" + std::string(data) + "' is not a part of a unit's health.", Logger::LocalAndRemote);
        // Comparisons with NaN are false, so both health tests reject every unit after bad data.
        // Leaving the default 0 would let all living units pass the "above" test.
        health_ = std::numeric_limits<float>::quiet_NaN();
      }
      break;
    default:
      break;
  }
}

bool TargetTest::IsPassedBy(const BattleEntity& unit) const {
  switch (kind_) {
    case Kind::None:
      return true;
    case Kind::Leader:
      return unit.IsLeader;
    case Kind::Buff:
      // Without named effects, one positive effect of whatever type is enough.
      return effects_.IsEmpty() ? unit.HasAPositiveEffect() : unit.HasEffectOfAnyType(effects_.TypeSet());
    case Kind::Debuff:
      return effects_.IsEmpty() ? unit.HasANegativeEffect() : unit.HasEffectOfAnyType(effects_.TypeSet());
    case Kind::Effect:
      return unit.HasEffectOfAnyType(effects_.TypeSet());
    case Kind::HeroType:
      return unit.EntityType == heroType_;
    case Kind::HealthAbove:
      // Both limits are inclusive: a unit whose health equals health_ passes the "above" and the
      // "below" test. Dead units pass neither.
      return !unit.Dead && unit.getStatValue(StatType::HPPercent) >= health_;
    case Kind::HealthBelow:
      return !unit.Dead && unit.getStatValue(StatType::HPPercent) <= health_;
  }
  return true;
}

void TargetTest::Filter(std::vector<BattleEntity*>& units) const {
  if (kind_ != Kind::None) std::erase_if(units, [this](const BattleEntity* unit) { return !IsPassedBy(*unit); });
}

TargetData::TargetData(std::string_view data) : text(data) {
  // Without a bar, find returns npos, which is limited to the length here. Otherwise bar + 1 would
  // wrap around to 0 and the whole text would also count as the extra part. In
  // "mustHaveBuff|shield" the bar is at 12, which gives "mustHaveBuff" and "shield".
  const std::size_t bar = std::min(data.find('|'), data.size());
  const std::string_view keyword = data.substr(0, bar);
  // The limit matters when there is no bar: bar + 1 is then one past the length, and substr would
  // throw.
  std::string_view extra = data.substr(std::min(bar + 1, data.size()));
  // Text from a second bar onwards is ignored.
  extra = extra.substr(0, extra.find('|'));
  if (keyword == "sort") {
    constexpr std::pair<Sort, std::string_view> sorts[] = {
        {Sort::LowestHealth, "lowesthealth"}, {Sort::LowestInit, "lowestinit"}, {Sort::HighestInit, "highestinit"}};
    sort = FindEnum(extra, sorts).value_or(Sort::None);
  } else if (keyword.starts_with("mustHave") || keyword == "mustBeHeroType") {
    test = TargetTest(keyword, extra);
  }
}

void DescribeTargetData(Fields& f, const FieldName& name, TargetData& data) {
  std::string text = data.text;
  f(name, text);
  // Parses again only if the field changed the text, because test and sort are derived from it and
  // have to match it.
  if (text != data.text) data = TargetData(text);
}

void GetPossibleTargets(std::vector<BattleEntity*>& possibles, MissionInstance& mission, BattleEntity* self,
                        BattleEntity* attacker, BattleEntity* target, Targetting targetting, const AttackRecord* record,
                        bool includeDead, bool includeAlive) {
  // The sides must be known even if units are missing. With only a target, the attacker's side is
  // the team opposing it. With neither, the attacker's side is Player and the target's side is the
  // team opposing that.
  const TeamType attackerSide = attacker ? attacker->teamType
                                : target ? BaseMissionData::opposingTeam(target->teamType)
                                         : TeamType::Player;
  const TeamType targetSide = target ? target->teamType : BaseMissionData::opposingTeam(attackerSide);
  const TeamType ownSide = self ? self->teamType : attackerSide;
  possibles.clear();
  const auto addOne = [&](BattleEntity* unit) {
    if (unit) possibles.push_back(unit);
  };
  // Only groups collected through this helper respect includeDead and includeAlive. All and
  // AllNotMe copy the mission's complete list, and single units are added dead or alive.
  const auto addSide = [&](TeamType side, const BattleEntity* without = nullptr) {
    mission.getEntitiesFromTeam(side, includeDead, includeAlive, possibles);
    if (without) std::erase(possibles, without);
  };
  switch (targetting) {
    case Targetting::All:
      possibles = mission.allCharacters;
      break;
    case Targetting::AllNotMe:
      possibles = mission.allCharacters;
      std::erase(possibles, attacker);
      break;
    case Targetting::Self:
      return addOne(self);
    case Targetting::SelfTeam:
      return addSide(ownSide);
    case Targetting::Attacker:
      return addOne(attacker);
    case Targetting::AttackerTeam:
      return addSide(attackerSide);
    case Targetting::AttackerTeamNotAttacker:
      return addSide(attackerSide, attacker);
    case Targetting::Enemy:
    case Targetting::Target:
      return addOne(target);
    case Targetting::EnemyTeam:
      return addSide(BaseMissionData::opposingTeam(attackerSide));
    case Targetting::TargetTeam:
      return addSide(targetSide);
    case Targetting::TargetTeamNotTarget:
      return addSide(targetSide, target);
    case Targetting::LastTargetStruck:
      if (!record)
        return Logger::Warning(
            "bad info passed to Ability.getTargets(), attack record is null but we want LastTargetStruck",
            Logger::LocalAndRemote);
      return addOne(record->lastTargetStruck);
    case Targetting::LastEnemyStruck:
      if (record && record->lastEnemyStruck) return addOne(record->lastEnemyStruck);
      // Before an enemy has been struck, all living enemies of the attacker qualify, whatever
      // includeDead says.
      return mission.getEntitiesFromTeam(BaseMissionData::opposingTeam(attackerSide), false, true, possibles);
    case Targetting::NotSelfTeam:
      return addSide(BaseMissionData::opposingTeam(ownSide));
    case Targetting::DEBUG_None:
      break;
  }
}

void getTargets(std::vector<BattleEntity*>& possibles, MissionInstance& mission, BattleEntity& target,
                BattleEntity& attacker, Targetting targetting, std::int32_t targetCount, bool includeDead,
                const TargetData& targetData, const AttackRecord* record) {
  // The attacker is also passed as the unit itself, so Self and Attacker give the same result
  // here, as do SelfTeam and AttackerTeam.
  GetPossibleTargets(possibles, mission, &attacker, &attacker, &target, targetting, record, includeDead, true);
  // A negative count becomes 0 and selects nobody. Converted directly to an unsigned type, it
  // would be huge and keep everyone.
  const auto count = static_cast<std::size_t>(std::max(targetCount, 0));
  if (!targetData.text.empty()) {
    targetData.test.Filter(possibles);
    const auto sortBy = [&](StatType stat, float sign) {
      SortUnits(possibles, [&](const BattleEntity* a, const BattleEntity* b) {
        // A sign of -1 reverses the order: initiatives 30 and 50 compare as -30 and -50, so the
        // unit with 50 comes first.
        return sign * a->getStatValue(stat) < sign * b->getStatValue(stat);
      });
      // The minimum keeps resize from filling a short list with null pointers.
      possibles.resize(std::min(possibles.size(), count));
    };
    switch (targetData.sort) {
      case TargetData::Sort::LowestHealth:
        // Returning here skips the random removal, as sortBy has already cut the list to the
        // count.
        return sortBy(StatType::HPPercent, 1);
      case TargetData::Sort::LowestInit:
        return sortBy(StatType::Initiative, 1);
      case TargetData::Sort::HighestInit:
        return sortBy(StatType::Initiative, -1);
      case TargetData::Sort::None:
        // Gives the list an order by name before random indices are drawn from it. Units equal in
        // both values keep their relative order, because SortUnits is stable.
        SortUnits(possibles, [](const BattleEntity* a, const BattleEntity* b) {
          return std::tie(a->BaseXMLName, a->IsAscended) < std::tie(b->BaseXMLName, b->IsAscended);
        });
    }
  }
  // Removes one random unit at a time, and the survivors keep their order. For five units and a
  // count of 2, it draws from 5, then 4, then 3 units.
  while (possibles.size() > count)
    possibles.erase(possibles.begin() + static_cast<std::ptrdiff_t>(Random::Index(possibles.size())));
}

}  // namespace corvane
