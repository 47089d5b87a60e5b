/*
 * Covers effects that lengthen, shorten, strip, steal or add other effects. The table test puts a
 * list of effects on the hero, lets the enemy apply one more and compares what remains. The other
 * tests follow a limit on the number of effects reached, and a theft that moves a buff to another
 * unit.
 */
#include "battle/effects/SmallFight.h"

namespace corvane {
namespace {

using enum EffectType;

/// Checks what an effect does to the others on its target, which are listed with their durations.
class ManipulatingEffectsTest : public SmallFight {
 protected:
  using List = std::vector<std::pair<EffectType, std::int32_t>>;
  // Clearing the hero first keeps the calls independent of each other. The result is sorted
  // because the order in which a unit holds its effects is not under test, so expected lists must
  // be sorted as well.
  List After(const List& present, const EffectRequest& request) {
    hero().ClearEffects(*mission, show, false);
    for (const auto& [type, duration] : present) Put(hero(), {.type = type, .duration = duration, .data1 = 9});
    Put(hero(), request, &enemy());
    List left;
    for (const CombatEffect* effect : hero().Effects()) left.emplace_back(effect->type, effect->duration);
    std::ranges::sort(left);
    return left;
  }
};

TEST_F(ManipulatingEffectsTest, ChangesDurationsAndRemovesEffects) {
  const EffectText power("power_buff");
  // For duration changes data1 gives the turns, without fractions: 2.9 lengthens PowerBuff from 2
  // to 4. Taking 5 turns leaves 1 of a Shield's 6 and ends a PowerBuff of 2.
  struct {
    List present;
    EffectRequest request;
    List left;
  } cases[] = {
      {{{PowerBuff, 2}, {PowerBuffMult, 2}, {Stun, 2}},
       {.type = ExtendBuffDuration, .data1 = 2.9f, .str1 = power},
       {{PowerBuff, 4}, {PowerBuffMult, 2}, {Stun, 2}}},
      {{{PowerBuff, 2}, {Shield, 6}}, {.type = ShortenBuffDuration, .data1 = 5}, {{Shield, 1}}},
      {{{Stun, 2}, {Bomb, 2}}, {.type = ExtendDebuffDuration, .data1 = 1}, {{Bomb, 2}, {Stun, 3}}},
      {{{Stun, 3}, {Bomb, 2}}, {.type = ShortenDebuffDuration, .duration = 2, .data1 = 9}, {{Bomb, 2}, {Stun, 1}}},
      {{{PowerBuff, 2}, {Stun, 2}}, {.type = BuffStrip, .data1 = 3}, {{Stun, 2}}},
      {{{PowerBuff, 2}, {Shield, 2}}, {.type = BuffStrip, .data1 = 3, .str1 = power}, {{Shield, 2}}},
      {{{PowerBuff, 2}, {Stun, 2}}, {.type = NeutralStrip, .data1 = 3}, {}},
      {{{PowerBuff, 2}, {Stun, 2}, {Silence, 2}}, {.type = Purify, .data1 = 3}, {{PowerBuff, 2}}},
      {{},
       {.type = RandomBuff, .duration = 4, .data1 = 5, .str1 = EffectText("taunt,none,power_buff")},
       {{PowerBuff, 4}, {Taunt, 4}}},
  };
  for (auto& [present, request, left] : cases) {
    std::ranges::sort(left);
    EXPECT_EQ(After(present, request), left) << static_cast<int>(request.type) << ' ' << present.size();
  }
}

TEST_F(ManipulatingEffectsTest, ALimitCountsUnchangedEffectsToo) {
  const EffectRequest extend = {.type = ExtendDebuffDuration, .data1 = 1, .data2 = 1};
  EXPECT_EQ(After({{Stun, 2}}, extend), (List{{Stun, 3}}));
  // The high priority makes the limit of 1 in data2 fall on PowerBuff, which is no debuff, so Stun
  // stays at the 3 turns it reached above.
  Put(hero(), PowerBuff)->priority = 1000;
  hero().EffectsDirty(*mission, show);
  Put(hero(), extend);
  EXPECT_EQ(hero().getEffectOfType(Stun)->duration, 3);
}

TEST_F(ManipulatingEffectsTest, StolenBuffsServeTheThief) {
  AttackRecord record(&enemy(), nullptr, &hero());
  Put(hero(), PowerBuff, 3);
  Put(hero(), {.type = BuffSteal, .data1 = 2}, &enemy(), &record);
  EXPECT_TRUE(hero().Effects().empty());
  const CombatEffect* stolen = enemy().getEffectOfType(PowerBuff);
  ASSERT_TRUE(stolen);
  EXPECT_EQ(stolen->duration, 3);
  EXPECT_TRUE(stolen->fresh);
  EXPECT_EQ(record.lastEffectPurgedTransferredOrStolen, stolen);
}

}  // namespace
}  // namespace corvane
