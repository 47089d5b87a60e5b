#pragma once

#include "battle/effects/EffectKind.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/SmallHeroes.h"

namespace corvane {

/// A battle that has not begun, with effects whose classes the tests define.
class BattleOfProbes : public SmallHeroes {
 protected:
  /// Makes an effect without adding it to the unit.
  template <class T>
  T& Make(BattleEntity& target, BattleEntity* attacker = nullptr, EffectType type = EffectType::Immutable,
          std::int32_t duration = 2) {
    const EffectKind kind = Effect<T>(type, nullptr, Copy::None);
    return static_cast<T&>(
        MakeEffect<T>({kind, mission, attacker, target, {.type = type, .duration = duration}, false}));
  }

  MissionInstance mission{std::make_shared<MissionInfo>(std::vector<std::shared_ptr<BattleEntity>>{Knight()},
                                                        "mission_story_1_1", MissionType::TestBattle),
                          true};
  Show& show = Show::Silent();
};

}  // namespace corvane
