/*
 * Takes a knight through the start and end of his turns and checks what counts as a turn, when
 * effects count down and when queued ones arrive. Begin starts a turn and tells whether the unit
 * may act; TurnEnds closes it.
 */
#include "battle/units/BattleOfProbes.h"

namespace corvane {
namespace {

/// Keeps its carrier from acting.
struct Denier final : CombatEffect {
  using CombatEffect::CombatEffect;
  bool turnAllowed(MissionInstance&, Show&) override { return false; }
};

class BattleEntityTurnsTest : public BattleOfProbes {
 protected:
  // Adds the effect with AppendEffect and hands it back, so a test can follow its duration. T is
  // only named for a class with behaviour of its own.
  template <class T = CombatEffect>
  T& Lay(EffectType type, std::int32_t duration) {
    T& effect = Make<T>(*knight, nullptr, type, duration);
    knight->AppendEffect(effect);
    return effect;
  }
  bool Begin() { return knight->selfTurnBegin(mission, *mission.missionInfo->primaryTeam, show); }

  const std::shared_ptr<Character> knight = Knight();
};

TEST_F(BattleEntityTurnsTest, AStunCostsOneTurn) {
  Lay<Denier>(EffectType::Stun, 1);
  EXPECT_FALSE(Begin());
  EXPECT_TRUE(knight->IsStunnedOrAsleep());
  knight->TurnEnds(mission, show);
  EXPECT_FALSE(knight->IsStunnedOrAsleep());
  EXPECT_TRUE(Begin());
  // The turn lost to the stun counts as taken as well.
  EXPECT_EQ(knight->TurnsTaken, 2);
}

TEST_F(BattleEntityTurnsTest, EffectsGainedInATurnDoNotCountDownInIt) {
  EXPECT_TRUE(Begin());
  // Gained after the turn began, so the first TurnEnds leaves it at 2 and only the second takes it
  // to 1.
  CombatEffect& effect = Lay(EffectType::Shield, 2);
  knight->TurnEnds(mission, show);
  EXPECT_EQ(effect.duration, 2);
  EXPECT_TRUE(Begin());
  knight->TurnEnds(mission, show);
  EXPECT_EQ(effect.duration, 1);
}

TEST_F(BattleEntityTurnsTest, ExtraAttacksDoNotCountAsTurns) {
  CombatEffect& effect = Lay(EffectType::Shield, 2);
  // Makes the effect count down when a turn begins, so its duration shows whether Begin was
  // treated as a real turn.
  effect.tickAtFront = true;
  CombatEffect& queued = Make<CombatEffect>(*knight, nullptr, EffectType::Taunt);
  knight->QueueAddEffect(queued);
  // Marks the coming action as an extra attack: it raises the number of actions, but the queued
  // taunt has to wait.
  Lay(EffectType::CounterAttacking, 1);
  EXPECT_TRUE(Begin());
  EXPECT_EQ(knight->ActionsTaken, 1);
  EXPECT_EQ(knight->TurnsTaken, 0);
  EXPECT_EQ(effect.duration, 2);
  EXPECT_FALSE(knight->hasEffectOfType(EffectType::Taunt));

  // Ends the extra attack, so the next Begin is a real turn.
  knight->getEffectOfType(EffectType::CounterAttacking)->duration = 0;
  knight->EffectsDirty(mission, show);
  EXPECT_TRUE(Begin());
  EXPECT_EQ(effect.duration, 1);
  EXPECT_TRUE(knight->hasEffectOfType(EffectType::Taunt));
  EXPECT_FALSE(queued.fresh);
}

TEST_F(BattleEntityTurnsTest, TheDeadDoNotAct) {
  knight->SetCurrentHP(0);
  EXPECT_FALSE(knight->ActionAllowed(mission, show));
}

TEST_F(BattleEntityTurnsTest, ResistsLossOfInitiative) {
  knight->SetStatBaseValue(StatType::InitResist, 0.4f);
  // Resistance takes 40% off a loss: -0.5 * 0.6 = -0.3. A gain is not reduced by it, but 3 is cut
  // to the upper limit of 2.
  EXPECT_FLOAT_EQ(knight->CheckMod(-0.5f, -1, 2), -0.3f);
  EXPECT_FLOAT_EQ(knight->CheckMod(3, -1, 2), 2);
}

}  // namespace
}  // namespace corvane
