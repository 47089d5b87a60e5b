#include "battle/abilities/TargetChar.h"

#include "battle/units/AttackRecord.h"

namespace corvane {

void DescribeTargetChar(Fields& f, const FieldName& name, TargetChar& who) {
  constexpr std::pair<TargetChar, std::string_view> names[] = {
      {TargetChar::Target, "target"}, {TargetChar::Attacker, "attacker"},
      {TargetChar::Self, "self"},     {TargetChar::Original, "original"},
      {TargetChar::Empty, ""},        {TargetChar::Other, "other"}};
  std::string text(names[static_cast<std::size_t>(who)].second);
  f(name, text);
  const auto found = std::ranges::find(names, text, &std::pair<TargetChar, std::string_view>::second);
  who = found == std::end(names) ? TargetChar::Other : found->first;
}

BattleEntity* getCharacter(TargetChar who, BattleEntity* attacker, BattleEntity* target, BattleEntity* originalTarget) {
  switch (who) {
    case TargetChar::Attacker:
    case TargetChar::Self:
      return attacker;
    case TargetChar::Original:
      return originalTarget ? originalTarget : target;
    default:
      return target;
  }
}

BattleEntity* getCharacter(TargetChar who, BattleEntity* attacker, BattleEntity* target, const AttackRecord* record) {
  return getCharacter(who, attacker, target, record ? record->originalTarget : nullptr);
}

}  // namespace corvane
