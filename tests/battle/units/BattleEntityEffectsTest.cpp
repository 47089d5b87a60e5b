/*
 * Puts probe effects on a knight and watches how his list of effects is kept: who may join, who
 * ends, in which order they stand and when they are called. A probe counts its calls and can
 * refuse a type or run a callback in the middle of a hit. The list is brought up to date by adding
 * an effect or by EffectsDirty, so a test that changes an effect's fields directly calls one of
 * them before it looks.
 */
#include "battle/units/BattleOfProbes.h"

namespace corvane {
namespace {

/// Records what happens to it, and calls `onHit` at the first hit.
struct Probe final : CombatEffect {
  using CombatEffect::CombatEffect;
  // Runs the normal ending first, so the count only goes up when that has returned.
  void finish(MissionInstance& mission, Show& show, AttackRecord* record, bool purged) override {
    CombatEffect::finish(mission, show, record, purged);
    ++finishes;
  }
  bool allowEffect(MissionInstance&, CombatEffect& effect, Show&) override { return effect.type != refused; }
  void checkDamage(MissionInstance&, AttackPacket&, Show&) override {
    // The count goes up before the callback runs, so a hit from within the callback would not
    // start it again.
    if (++hits == 1 && onHit) onHit();
  }
  int finishes = 0;
  int hits = 0;
  EffectType refused = EffectType::None;
  std::function<void()> onHit;
};

class BattleEntityEffectsTest : public BattleOfProbes {
 protected:
  // All probes get priority 0, so their order depends on their type unless a test changes it. Only
  // for effects that nothing on the unit refuses, as the addition has to succeed.
  Probe& Lay(EffectType type, std::int32_t duration = 2) {
    Probe& probe = Make<Probe>(*knight, nullptr, type, duration);
    probe.priority = 0;
    EXPECT_TRUE(knight->addEffect(mission, nullptr, probe, show, nullptr));
    return probe;
  }
  // Copies the pointers, so the result stays as it was when the list changes later.
  std::vector<CombatEffect*> List() const { return {knight->Effects().begin(), knight->Effects().end()}; }
  void Hit() {
    AttackPacket packet;
    knight->CheckDamage(mission, packet, show);
  }

  const std::shared_ptr<Character> knight = Knight();
};

TEST_F(BattleEntityEffectsTest, PresentEffectsCanRefuseNewOnes) {
  // The order matters: only an effect that is already present is asked about a newcomer.
  Probe& guard = Lay(EffectType::Immunity);
  guard.refused = EffectType::Stun;
  Probe& stun = Make<Probe>(*knight, nullptr, EffectType::Stun);
  EXPECT_FALSE(knight->addEffect(mission, nullptr, stun, show, nullptr));
  EXPECT_EQ(List(), std::vector<CombatEffect*>{&guard});
}

TEST_F(BattleEntityEffectsTest, NewEffectsCanEndOthers) {
  // Both newcomers refuse stuns, but only the shield ends the stun that is already there; immunity
  // just keeps new ones away.
  struct {
    EffectType type;
    bool endsOthers;
  } cases[] = {{EffectType::Shield, true}, {EffectType::Immunity, false}};
  for (const auto& [type, endsOthers] : cases) {
    Probe& stun = Lay(EffectType::Stun);
    Probe& newcomer = Make<Probe>(*knight, nullptr, type);
    newcomer.refused = EffectType::Stun;
    EXPECT_TRUE(knight->addEffect(mission, nullptr, newcomer, show, nullptr));
    // The bool counts as 0 or 1, so an ended effect has to be finished exactly once.
    EXPECT_EQ(stun.finishes, endsOthers);
    EXPECT_EQ(knight->hasEffectOfType(EffectType::Stun), !endsOthers);
    // Empties the list, so that the immunity case does not start with the shield, which would
    // refuse its stun.
    knight->ClearEffects(mission, show, false);
  }
}

TEST_F(BattleEntityEffectsTest, InstantEffectsAreNeverListed) {
  // The addition itself succeeds, as Lay checks; the effect just leaves no entry behind.
  Lay(EffectType::InstantHeal, CombatEffect::INSTANT_DURATION);
  EXPECT_TRUE(List().empty());
}

TEST_F(BattleEntityEffectsTest, TheListMayChangeWhileEffectsAreCalled) {
  Probe& first = Lay(EffectType::Shield);
  Probe& second = Lay(EffectType::Stealth);
  Probe& third = Lay(EffectType::Taunt);
  // A pointer, because this effect is only made inside the callback; the callback refers to these
  // locals, which live until Hit has returned.
  Probe* late = nullptr;
  // Runs while CheckDamage is going through the list, so removing entries or adding one here could
  // upset that walk. EffectsDirty therefore puts off the ending, and only the next addition
  // carries it out.
  second.onHit = [&] {
    first.duration = second.duration = 0;
    knight->EffectsDirty(mission, show);
    EXPECT_EQ(first.finishes, 0) << "no effect ends while effects are being called";
    late = &Lay(EffectType::Strengthened);  // adding it ends the others, while effects are still being called
    EXPECT_EQ(first.finishes, 1);
  };
  Hit();
  // The third effect is neither skipped nor called twice, although two entries before it vanished,
  // and the newcomer still gets its call in the same hit.
  EXPECT_EQ(third.hits, 1);
  EXPECT_EQ(late->hits, 1);
  // One ending each: the delayed clean-up must not finish an effect a second time.
  EXPECT_EQ(first.finishes + second.finishes, 2);
  EXPECT_EQ(List(), (std::vector<CombatEffect*>{late, &third}));
}

TEST_F(BattleEntityEffectsTest, AreSortedByPriorityAndType) {
  Probe& low = Lay(EffectType::Taunt);
  Probe& high = Lay(EffectType::Weakened);
  Probe& lowToo = Lay(EffectType::Shield);
  low.priority = lowToo.priority = 5;
  high.priority = 7;
  // Changing a priority does not move an effect by itself. Afterwards 7 comes before 5, and of the
  // two with 5 the shield comes first by its type, although it was added last.
  knight->EffectsDirty(mission, show);
  EXPECT_EQ(List(), (std::vector<CombatEffect*>{&high, &lowToo, &low}));
}

TEST_F(BattleEntityEffectsTest, BuffsStayForTheNextStage) {
  Probe& debuff = Lay(EffectType::Stun);
  Probe& buff = Lay(EffectType::Shield);
  Probe& persistent = Lay(EffectType::Weakened);
  persistent.persistent = true;
  // With true, buffs and persistent effects stay, so the weakening survives only through its flag.
  // With false, only persistent ones do.
  knight->ClearEffects(mission, show, true);
  EXPECT_EQ(List(), (std::vector<CombatEffect*>{&buff, &persistent}));
  knight->ClearEffects(mission, show, false);
  EXPECT_EQ(List(), std::vector<CombatEffect*>{&persistent});
  // Clearing drops effects without finishing them, unlike an effect that runs out.
  EXPECT_EQ(debuff.finishes + buff.finishes, 0);
}

TEST_F(BattleEntityEffectsTest, SilenceIsKnownWhileItLasts) {
  Probe& silence = Lay(EffectType::Silence);
  EXPECT_TRUE(knight->IsSilenced);
  // The flag is stored on the unit, so it only follows the duration once the effects are looked
  // through again.
  silence.duration = 0;
  knight->EffectsDirty(mission, show);
  EXPECT_FALSE(knight->IsSilenced);
}

}  // namespace
}  // namespace corvane
