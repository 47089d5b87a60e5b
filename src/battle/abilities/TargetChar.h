#pragma once

#include "gamedata/Fields.h"

namespace corvane {

class AttackRecord;
class BattleEntity;

/// Which unit of an action a rule looks at. Definitions name it by a text and may write anything.
enum class TargetChar : std::int32_t { Target, Attacker, Self, Original, Empty, Other };

/// A definition's field of this kind:   DescribeTargetChar(f, {"target_char", "targetChar"}, targetChar);
/// `absentInJson` is what JSON records mean that lack it, where that is not its initial value.
void DescribeTargetChar(Fields& f, const FieldName& name, TargetChar& who, std::optional<TargetChar> absentInJson = {});

/// The attacker for "attacker" and "self", the action's first target for "original", else the target. Any may be null.
BattleEntity* getCharacter(TargetChar who, BattleEntity* attacker, BattleEntity* target, BattleEntity* originalTarget);
/// With the original target of the record, if there is one.
BattleEntity* getCharacter(TargetChar who, BattleEntity* attacker, BattleEntity* target, const AttackRecord* record);
/// Where a value is taken from: only the text "target" means the target.
constexpr const BattleEntity& SourceOf(TargetChar who, const BattleEntity& attacker, const BattleEntity& target) {
  return who == TargetChar::Target ? target : attacker;
}

}  // namespace corvane
