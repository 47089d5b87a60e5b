/*
 * Converts a rule's unit reference between enum and text and resolves it to one of the units in an
 * action. Text that matches no row becomes Other, which getCharacter treats like the target.
 */
#include "battle/abilities/TargetChar.h"

#include "battle/units/AttackRecord.h"

namespace corvane {

void DescribeTargetChar(Fields& f, const FieldName& name, TargetChar& who, std::optional<TargetChar> absentInJson) {
  constexpr std::pair<TargetChar, std::string_view> names[] = {
      {TargetChar::Target, "target"}, {TargetChar::Attacker, "attacker"},
      {TargetChar::Self, "self"},     {TargetChar::Original, "original"},
      {TargetChar::Empty, ""},        {TargetChar::Other, "other"}};
  // The enum value is the row index, so the rows must keep the order of the enum: Original is 3
  // and has to find "original" in row 3.
  const auto textOf = [&](TargetChar it) { return std::string(names[static_cast<std::size_t>(it)].second); };
  std::string text = textOf(who);
  f(name, text, textOf(absentInJson.value_or(who)));
  const auto found = std::ranges::find(names, text, &std::pair<TargetChar, std::string_view>::second);
  who = found == std::end(names) ? TargetChar::Other : found->first;
}

BattleEntity* getCharacter(TargetChar who, BattleEntity* attacker, BattleEntity* target, BattleEntity* originalTarget) {
  switch (who) {
    case TargetChar::Attacker:
    case TargetChar::Self:
      return attacker;
    case TargetChar::Original:
      // Without a known first target, the current one stands in for it.
      return originalTarget ? originalTarget : target;
    default:
      return target;
  }
}

BattleEntity* getCharacter(TargetChar who, BattleEntity* attacker, BattleEntity* target, const AttackRecord* record) {
  return getCharacter(who, attacker, target, record ? record->originalTarget : nullptr);
}

}  // namespace corvane
