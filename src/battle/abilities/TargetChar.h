#pragma once

#include "gamedata/Fields.h"

namespace corvane {

class AttackRecord;
class BattleEntity;

/// The unit of an action that a rule refers to. Definitions name it by text, which may be invalid.
enum class TargetChar : std::int32_t { Target, Attacker, Self, Original, Empty, Other };

/// Describes a field of this type:   DescribeTargetChar(f, {"target_char", "targetChar"}, targetChar); `absentInJson`
/// is the value if a JSON record lacks the field and the initial value is wrong.
void DescribeTargetChar(Fields& f, const FieldName& name, TargetChar& who, std::optional<TargetChar> absentInJson = {});

/// Returns the attacker for "attacker" and "self", the first target of the action for "original", otherwise the target.
/// All may be null.
BattleEntity* getCharacter(TargetChar who, BattleEntity* attacker, BattleEntity* target, BattleEntity* originalTarget);
/// Takes the original target from the record, if there is one.
BattleEntity* getCharacter(TargetChar who, BattleEntity* attacker, BattleEntity* target, const AttackRecord* record);
/// Returns the unit that provides a value. Only "target" means the target.
constexpr const BattleEntity& SourceOf(TargetChar who, const BattleEntity& attacker, const BattleEntity& target) {
  return who == TargetChar::Target ? target : attacker;
}

}  // namespace corvane
