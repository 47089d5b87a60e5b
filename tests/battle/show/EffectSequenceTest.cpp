/*
 * Turns the steps of a battle's show into JSON and back, and makes steps from effect data blocks.
 * Record appends a step's text to a string, and FactoryFromJson builds a step from the parsed text
 * or returns nothing. The tests tell three outcomes apart: a step that is restored, a step that is
 * skipped with an empty result, and broken input that throws.
 */
#include "battle/show/EffectSequence.h"

#include <gtest/gtest.h>

#include "battle/flow/events.h"
#include "battle/show/events.h"
#include "foundation/Json.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

// Written as text, a key is its two numbers in 16 hexadecimal digits each, so this one ends up as
// 0000000000000001 followed by 0000000000000002.
const QxGukey attacker(1, 2);
const QxGukey target(3, 4);

// For steps that have a stored form: the test fails if Record reports that it wrote nothing.
std::string Recorded(const EffectStep& step) {
  std::string text;
  EXPECT_TRUE(Record(step, text));
  return text;
}

// The quotes and the letter outside ASCII make the text depend on correct escaping and encoding in
// both directions.
std::shared_ptr<const EventManagerEvent> Text() {
  const auto message = std::make_shared<FloatyTextMessage>();
  message->uniqueID = target;
  message->text = "-12 \"Flügel\"";
  message->floatyTextType = FloatyTextType::Crit;
  return message;
}

// Callers name only the step type, since the type of the callable is deduced. The two times are
// set before `fill` runs, so a row could override them, and both are exact in binary, which keeps
// their written form short.
template <class Step>
Step With(auto&& fill) {
  Step step;
  step.duration = 0.5f;
  step.delay = 0.25f;
  fill(step);
  return step;
}

TEST(EffectSequenceTest, RestoresRecordedSteps) {
  const EffectIcon stun(
      JsonObject{{"type", "Stun"}, {"icon", "effect_stun"}, {"iconValue", "2"}, {"duration", 2}, {"critical", true}});
  const auto shake = std::make_shared<ShakeVFXDataBlock>();
  shake->name = "quake";
  shake->size = "large";
  // Takes any step type and leaves the step's own fields at their defaults.
  const auto noFill = [](auto&) {};
  // Each row is converted to the variant EffectStep. Add a row here for a new kind of step, with
  // values that differ from the defaults, because a field left at its default can get lost without
  // the comparison below noticing.
  const EffectStep steps[] = {
      With<EffectSequence_UpdateHP>(
          [](auto& it) { it.uniqueID = target, it.maxHp = 900, it.currentHP = 12, it.dead = true, it.blockedHP = 90; }),
      With<EffectSequence_UpdateEffects>([&](auto& it) {
        // The same effect is listed twice, so the list has to keep duplicates.
        it.counter = 7, it.effects = {stun, stun};
      }),
      With<EffectSequence_UpdateAttackOrder>([](auto& it) { it.attackOrder = 3, it.initiative = 99.5f; }),
      With<EffectSequence_SelectCharacter>([](auto& it) {
        // The row after this one leaves the cooldowns at their default, so the step is tried with
        // and without them.
        it.abilityCooldowns = {0, 2, 5};
      }),
      With<EffectSequence_SelectCharacter>(noFill),
      With<EffectSequence_FireEvent>([](auto& it) { it.msg = Text(); }),
      With<EffectSequence_FireEvent>([](auto& it) { it.msg = std::make_shared<StageCompleteMessage>(); }),
      With<EffectSequence_PlayAnimation>([](auto& it) { it.charUniqueID = attacker, it.animName = "attack01"; }),
      With<EffectSequence_PlayHitSequence>(noFill),
      With<EffectSequence_SetStunned>([](auto& it) { it.isStunned = true; }),
      With<EffectSequence_FaceCharacter>(
          [](auto& it) { it.characterToRotate = attacker, it.characterToFace = target; }),
      With<EffectSequence_FaceWorldPoint>([](auto& it) { it.targetWorldPoint = WorldPointType::StageCenter; }),
      With<EffectSequence_ResetFacing>(noFill),
      With<EffectSequence_KillCharacter>(noFill),
      With<EffectSequence_ResurrectCharacter>(noFill),
      With<EffectSequence_ApproachTarget>([](auto& it) {
        it.destination = {1.5f, -2, 0.125f}, it.whatAnim = "charge";
      }),
      With<EffectSequence_MoveCharacterToRoot>([](auto& it) { it.charToMove = attacker; }),
      With<EffectSequence_LaunchProjectile>([](auto& it) {
        // Sets the step's own field and the one in its data block to the same value, which a float
        // holds exactly.
        it.approachPerc = it.vfxData.approachperc = 0.75f;
        it.vfxData.spawnLocator = Locator::locator_muzzle01;
        it.vfxData.hitEventToFire = "arrival-1";
      }),
      With<EffectSequence_VFX_Standard>([&](auto& it) { it.vfxData = shake; }),
      With<EffectSequence_VFX_ScreenShake>([](auto& it) { it.shakeDuration = 0.5f, it.intensity = 0.75f; }),
      With<EffectSequence_VFX_MaterialSwap>([](auto& it) { it.materialName = "stone", it.revertOnComplete = false; }),
      With<EffectSequence_SingleTargetBeam>([](auto& it) { it.beamFXData.startColor = "1,0,0,1"; }),
      With<EffectSequence_SFX>([](auto& it) { it.path = "sfx\\sword"; }),
      With<EffectSequence_ToggleComponent>([](auto& it) { it.data.ident = "trail", it.data.active = true; })};
  // Compares texts instead of fields: if the step read back is recorded as the same text, nothing
  // that was written got lost. A field that Record leaves out would go unnoticed here.
  for (const EffectStep& step : steps) {
    const std::string text = Recorded(step);
    const auto read = FactoryFromJson(JsonObject::Parse(text));
    // Has to be an ASSERT, because the next lines dereference the result.
    ASSERT_TRUE(read) << text;
    // The index is the position of the held type in the variant, so this catches a step restored
    // as another kind.
    EXPECT_EQ(read->index(), step.index()) << text;
    EXPECT_EQ(Recorded(*read), text);
  }
}

// Fixes the names, the order and the number format, which a round trip can't do because a change
// made to both writer and reader would cancel out. Note that blockedHP, not set here, does not
// appear in the text.
TEST(EffectSequenceTest, WritesHealthInTheExpectedFormat) {
  EXPECT_EQ(Recorded(With<EffectSequence_UpdateHP>([](auto& it) { it.uniqueID = attacker, it.currentHP = 5; })),
            R"({"classIdent":"EffectSequence_UpdateHP","duration":0.5,"delay":0.25,)"
            R"("uniqueID":"00000000000000010000000000000002","maxHp":0.0,"dead":false,"resurrectable":true,)"
            R"("currentHP":5.0,"seqNum":0})");
}

TEST(EffectSequenceTest, EventsWithoutAStoredFormAreLeftOut) {
  // The string starts with an open list to show that a step without a stored form adds nothing to
  // what the caller has already written.
  std::string text = "[";
  EXPECT_FALSE(Record(
      With<EffectSequence_FireEvent>([](auto& it) { it.msg = std::make_shared<ToggleAbilityHUD>(true); }), text));
  EXPECT_EQ(text, "[");
}

TEST(EffectSequenceTest, BrokenStepsAreRefused) {
  // In turn: no class name, no unit, a unit key that is too short, a number in place of an effect,
  // and an unknown world point.
  for (const char* broken :
       {R"({})", R"({"classIdent":"EffectSequence_PlayHitSequence"})",
        R"({"classIdent":"EffectSequence_PlayHitSequence","uniqueID":"12"})",
        R"({"classIdent":"EffectSequence_UpdateEffects","uniqueID":"00000000000000010000000000000002","effects":[1]})",
        R"({"classIdent":"EffectSequence_FaceWorldPoint","characterToRotate":"00000000000000010000000000000002",)"
        R"("targetWorldPoint":"Moon"})"})
    EXPECT_THROW(FactoryFromJson(JsonObject::Parse(broken)), Error) << broken;
  // An unknown class name is no error: the result is empty, so a reader can go on to the next
  // step.
  EXPECT_FALSE(FactoryFromJson(JsonObject::Parse(R"({"classIdent":"EffectSequence_Unknown"})")));
}

TEST(EffectSequenceTest, ReplaysHaveNoCloseUps) {
  const LogLines log;
  // The step can be recorded, as Recorded checks, but reading it gives an empty result, and the
  // empty log shows that this happens silently.
  EXPECT_FALSE(FactoryFromJson(JsonObject::Parse(Recorded(EffectSequence_ActionCameraSequence()))));
  EXPECT_EQ(log.Text(), "");
}

TEST(EffectSequenceTest, DataBlocksBecomeSteps) {
  ShakeVFXDataBlock shake;
  shake.size = "large";
  shake.delay = 0.5f;
  // The size "large" becomes an intensity of 0.7, while the delay is taken over as it is.
  const auto step = factoryFromData(attacker, target, shake);
  // The condition keeps an empty result from being dereferenced; a null pointer then means either
  // no step or a step of another kind.
  const auto* made = step ? std::get_if<EffectSequence_VFX_ScreenShake>(&*step) : nullptr;
  ASSERT_TRUE(made);
  EXPECT_EQ(made->delay, 0.5f);
  EXPECT_EQ(made->intensity, 0.7f);
  const auto beam = factoryFromData(attacker, target, BeamVFXDataBlock());
  // A beam's data block becomes the standard effect step, although a beam step exists among the
  // kinds recorded above.
  ASSERT_TRUE(beam && std::holds_alternative<EffectSequence_VFX_Standard>(*beam));
}

}  // namespace
}  // namespace corvane
