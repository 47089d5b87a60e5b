/*
 * Plays single battle steps on a real stage and checks what they do to the units, their
 * animations, effects, lights and the HUD. A step is handed over with Begin() and then advanced
 * either by Tick(), which moves only the step player, or by the driver, which runs the whole
 * screen with its animations and routines. Units are named by ID in the steps and found through
 * their spawners. Several tests listen to fired events, because hits and the ends of animations
 * are announced that way.
 */
#include "battleview/steps/StepsOnScreen.h"

#include <gtest/gtest.h>

#include "account/items/Equipment.h"
#include "app/Screens.h"
#include "assets/Assets.h"
#include "battle/abilities/events.h"
#include "battle/flow/BaseMissionData.h"
#include "battle/flow/events.h"
#include "battle/units/Character.h"
#include "battleview/hud/CharacterBillboard.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "battleview/stage/CharacterAnimationController.h"
#include "battleview/stage/FXAdapter.h"
#include "battleview/stage/events.h"
#include "battleview/steps/ActionCameraManager.h"
#include "battleview/steps/VFXPool.h"
#include "content/GameContent.h"
#include "engine/Driver.h"
#include "engine/space/Camera.h"
#include "engine/space/Puppet.h"
#include "session/BuildConfig.h"
#include "support/LogLines.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

/// A stage whose battle has not begun yet.
class StepsOnScreenTest : public testing::Test {
 protected:
  // The driver has to run before Screen() is used, since the visualizer exists only after the
  // screen has been opened. The step player is created last because it needs that visualizer.
  StepsOnScreenTest() {
    Assets::SetCatalogue(BundleCatalogue::OfFolder(engine::Files::BuiltInFolder().parent_path() / "bundles"));
    BuildConfig::Set("COMBAT_TEST", "mission_story_1_8 lampwright_fire knight_fire");
    ScreenDirector::Director().ReplaceRootScreenWithKey("CombatTest");
    driver_.RunFor(1);
    steps_ = MakeStepsOnScreen(Screen());
  }
  static BaseMissionVisualizer& Screen() { return *BaseMissionVisualizer::GetCurrentVisualizer(); }
  static CharacterSpawnController& Place(TeamType team, std::size_t index) { return *Screen().SpawnersOf(team)[index]; }
  // Wraps one step in an array, as the player takes a whole list at a time. Steps are begun one by
  // one, so a test controls which of them overlap.
  template <class Step>
  void Begin(Step step) {
    const EffectStep steps[] = {std::move(step)};
    steps_->Begin(steps);
  }

  engine::Driver driver_{{.offScreen = true}};
  const Screens screens_{"StyleSheet"};
  // Declared last and so destroyed first, while the screens and the driver it works with still
  // exist.
  std::unique_ptr<StepPlayer> steps_;
};

// Adds up the differences along the axes. The sum is never smaller than the straight distance, so
// a limit on it is at least as strict.
float Distance(engine::Vec3 a, engine::Vec3 b) {
  return std::abs(a.x - b.x) + std::abs(a.y - b.y) + std::abs(a.z - b.z);
}

TEST_F(StepsOnScreenTest, DefeatedUnitsDisappearUntilResurrected) {
  CharacterSpawnController& enemy = Place(TeamType::Opponent, 0);
  const QxGukey id = enemy.character->uniqueID;
  EffectSequence_KillCharacter kill;
  kill.uniqueID = id;
  kill.delay = 1.2f;
  Begin(kill);
  EffectSequence_PlayHitSequence hit;
  hit.uniqueID = id;
  // The hit arrives after the defeat has begun and must not replace the death animation.
  Begin(hit);
  EXPECT_TRUE(enemy.controller()->IsPlayingAnimation("death"));
  // At 1.3 seconds the delay of 1.2 is over but the unit is still fading, and at 2.3 seconds it
  // has disappeared.
  steps_->Tick(1.3f);
  EXPECT_TRUE(enemy.controller()->Object().ActiveSelf());
  steps_->Tick(1);
  EXPECT_FALSE(enemy.controller()->Object().ActiveSelf());

  EffectSequence_ResurrectCharacter back;
  back.uniqueID = id;
  Begin(back);
  EXPECT_TRUE(enemy.controller()->Object().ActiveSelf());
  EXPECT_TRUE(enemy.controller()->IsPlayingAnimation("revival"));
}

TEST_F(StepsOnScreenTest, ChoosingAnAbilityShowsTheDeadOnlyIfItResurrects) {
  CharacterSpawnController& enemy = Place(TeamType::Opponent, 0);
  // Returns the unit's billboard, or null as long as it has not been created. It therefore serves
  // both as a condition and, further down, as access to the billboard.
  const auto isReady = [&] { return Screen().GetBillboardForCharacterSpawner(enemy.team, enemy.placementOrder); };
  // Billboards appear some time after the stage, so the test waits up to 100 * 0.1 = 10 seconds
  // for this one.
  for (int i = 0; i < 100 && !isReady(); ++i) driver_.RunFor(0.1);
  ASSERT_TRUE(isReady());
  const auto isVisible = [&] { return enemy.controller()->Object().ActiveSelf(); };
  EffectSequence_KillCharacter kill;
  kill.uniqueID = enemy.character->uniqueID;
  Begin(kill);
  steps_->Tick(kill.FADE_TIME / 2);
  // Choosing an ability updates which of the dead are shown. A unit that is still fading must be
  // left alone, or it would vanish abruptly.
  EventManager::Fire(CharacterRequestUseAbilityMessage({}, 0));
  EXPECT_TRUE(isVisible()) << "it is still fading away";
  steps_->Tick(2);
  EXPECT_FALSE(isVisible());

  Begin(kill);
  // The arrow marks the dead unit as a possible target, so it stays visible after the fade has
  // ended.
  isReady()->setArrow(CharacterBillboard::ArrowType::Neutral);  // as for an ability that resurrects
  steps_->Tick(2);
  EXPECT_TRUE(isVisible()) << "it can be tapped";
  // With autoplay active the player no longer picks the target, so the reason for showing the dead
  // unit is gone.
  Screen().GetMissionData()->autoPlayState = AutoplayState::Active;
  EventManager::Fire(AutoplaySettingChangedMessage());
  EXPECT_FALSE(isVisible()) << "the AI may choose another ability";
}

TEST_F(StepsOnScreenTest, HealthIsShownRelativeToTheMaximum) {
  auto& unit = static_cast<Character&>(*Place(TeamType::Player, 0).character);
  // The modifier and the helmet give the unit a maximum of its own that need not match the one in
  // the step. This way a wrong conversion of the health cannot go unnoticed.
  unit.AddPassiveMod(StatType::HP, 0.5f, true);
  QxItem_EquipmentItem helmet;
  helmet.stars = 5;
  helmet.level = 1;
  helmet.statType = QxEquipment_StatType::hpFlat;
  const float without = unit.getStatValue(StatType::HP);
  unit.equipEquipment(std::make_shared<Equipment>(helmet), QxEquipment_SlotType::helm, false);
  ASSERT_GT(unit.getStatValue(StatType::HP), without);
  EffectSequence_UpdateHP update;
  update.uniqueID = unit.uniqueID;
  update.maxHp = 2000;
  update.currentHP = 1500;
  Begin(update);
  // The step says 1500 of 2000, so the unit must have 0.75 of its own maximum, whatever that is,
  // and not 1500 points.
  EXPECT_NEAR(unit.HP() / unit.getStatValue(StatType::HP), 0.75f, 0.001f);
}

TEST_F(StepsOnScreenTest, AnAttackEndsEvenIfTheAttackerIsHitOrDies) {
  CharacterSpawnController& hero = Place(TeamType::Player, 1);
  std::string heard;
  // Collects the names of the events in the order they are fired, separated by spaces, so that a
  // sequence can be searched for as text.
  const auto events = EventManager::Listen<AnimationEventFired>([&](const auto& event) { heard += event.evt + ' '; });
  hero.playAnimation("attack", 1);
  EffectSequence_PlayHitSequence hit;
  hit.uniqueID = hero.character->uniqueID;
  Begin(hit);
  EXPECT_TRUE(hero.controller()->IsPlayingAnimation("attack")) << "being hit must not stop an attack";
  EXPECT_EQ(heard.find("resetToRoot"), heard.npos);
  EffectSequence_KillCharacter kill;
  kill.uniqueID = hit.uniqueID;
  Begin(kill);
  EXPECT_TRUE(hero.controller()->IsPlayingAnimation("death"));
  // Death cuts the attack short, so the events from its end have to be fired anyway and in this
  // order. Whoever waits for the attack to finish would otherwise wait forever.
  EXPECT_NE(heard.find("resetToRoot animComplete"), heard.npos) << heard;
}

TEST_F(StepsOnScreenTest, AttackersStandBesideTheirTarget) {
  CharacterSpawnController &hero = Place(TeamType::Player, 1), &enemy = Place(TeamType::Opponent, 0);
  EffectSequence_ApproachTarget approach;
  approach.charToMove = hero.character->uniqueID;
  approach.destinationCharacter = enemy.character->uniqueID;
  approach.whatAnim = "attack";
  // Even a complete approach ends at a distance of 1.7 from the target, so that the two figures do
  // not stand inside each other.
  approach.approachPerc = 1;
  Begin(approach);
  steps_->Tick(2);
  // The distance is measured between the spots of the units in world space, with all three axes.
  const engine::Vec3 gap = hero.Spot().WorldPosition() - enemy.Spot().WorldPosition();
  EXPECT_NEAR(std::hypot(gap.x, gap.y, gap.z), 1.7f, 0.01f);
}

TEST_F(StepsOnScreenTest, ProjectilesWithoutAPictureHitAtOnce) {
  int hits = 0;
  const auto heard =
      EventManager::Listen<AnimationEventFired>([&](const auto& event) { hits += event.evt == "landed"; });
  EffectSequence_LaunchProjectile shot;
  shot.attackerUniqueID = Place(TeamType::Player, 0).character->uniqueID;
  shot.targetUniqueID = Place(TeamType::Opponent, 0).character->uniqueID;
  shot.duration = 3;
  // No effect has this name, so nothing can fly for the 3 seconds. The hit must still happen, and
  // at once, because the battle goes on from it.
  shot.vfxData.name = "nowhere";
  shot.vfxData.hitEventToFire = "landed";
  Begin(shot);
  EXPECT_EQ(hits, 1);
  // Four seconds exceed the duration of the projectile, so a second hit at its regular end would
  // be noticed here.
  steps_->Tick(4);
  EXPECT_EQ(hits, 1);
}

TEST_F(StepsOnScreenTest, BeamsHitOnceAtTheirTime) {
  int hits = 0;
  const auto heard =
      EventManager::Listen<AnimationEventFired>([&](const auto& event) { hits += event.evt == "burnt"; });
  EffectSequence_SingleTargetBeam beam;
  beam.attackerUniqueID = Place(TeamType::Player, 0).character->uniqueID;
  beam.targetUniqueID = Place(TeamType::Opponent, 0).character->uniqueID;
  beam.delay = 0.2f;
  beam.duration = 0.35f;
  beam.beamFXData.name = R"(vfx\vfx_shared\beam_fire)";
  beam.beamFXData.hitEventToFire = "burnt";
  // Offsets count from the beginning, -1000 means the end. With other negative offsets the beam never hits.
  for (const auto& [offset, tick] : {std::pair(0.25f, 3), std::pair(-1000.0f, 6), std::pair(-1.0f, 0)}) {
    // An offset of 0.25 lies between the second tick at 0.2 and the third at 0.3 seconds, so the
    // third one hits. The end is at 0.2 + 0.35 = 0.55 seconds, which the sixth tick passes.
    beam.beamFXData.hitEventOffset = offset;
    hits = 0;
    Begin(beam);
    int first = 0;
    // Eight ticks reach 0.8 seconds, well past the end of the beam, so a late or repeated hit is
    // counted too.
    for (int i = 1; i < 9; ++i) {
      steps_->Tick(0.1f);
      if (hits > 0 && first == 0) first = i;
    }
    EXPECT_EQ(first, tick) << offset;
    // The comparison with a truth value means exactly one hit if a tick is expected and none if it
    // is 0.
    EXPECT_EQ(hits, tick > 0) << offset;
  }
}

TEST_F(StepsOnScreenTest, EffectsCanBePreparedInAdvance) {
  VFXPool& effects = Screen().Effects();
  const std::string path = R"(vfx\vfx_status\somewhere\quick_heal)";
  const std::size_t before = Screen().Space().Children().size();
  // Preparing the same effect twice must not double the pool: the space gains two children, not
  // four.
  for (int i = 0; i < 2; ++i) engine::Run(effects.CacheAndPoolVFX(path, 2));
  driver_.RunFor(0.5);
  EXPECT_EQ(Screen().Space().Children().size(), before + 2);
  // One instance more than was prepared is taken, so the third has to be created on demand and
  // must be just as complete.
  for (int i = 0; i < 3; ++i) {
    const engine::SceneObject* effect = effects.getVFXInstance(path);
    EXPECT_TRUE(effect->ActiveSelf() && !effect->Children().empty()) << i;
  }
  const LogLines log;
  EXPECT_FALSE(effects.getVFXInstance("missing"));
}

TEST_F(StepsOnScreenTest, TheHUDStaysHiddenBetweenCloseUps) {
  bool hidden = false;
  const auto heard = EventManager::Listen<HideHUDEvent>([&](const auto& event) { hidden = event.hide; });
  EffectSequence_ActionCameraSequence shot;
  shot.duration = EffectSequence_ActionCameraSequence::longest;
  shot.sequenceIdent = "ranged1";
  // The second close-up begins while the first is still running. The last event heard must still
  // say that the HUD is hidden, without the end of the first one bringing it back.
  for (const std::size_t hero : {0, 1}) {
    shot.attackerUniqueID = Place(TeamType::Player, hero).character->uniqueID;
    shot.targetUniqueID = Place(TeamType::Opponent, 0).character->uniqueID;
    Begin(shot);
    steps_->Tick(0.1f);
    steps_->Tick(0.1f);
    EXPECT_TRUE(hidden) << hero;
  }
  driver_.RunFor(5);  // until the close-up stops waiting for a hit
  steps_->Tick(0.1f);
  EXPECT_FALSE(hidden);
}

TEST_F(StepsOnScreenTest, CloseUpsHideEffectsOnOtherUnits) {
  // Plays an effect on the unit and returns the layer of the newest child of the space. This
  // relies on the effect being added last, so nothing else may be created in the same tick.
  const auto layerAt = [&](const QxGukey& unit) {
    EffectSequence_VFX_Standard effect;
    effect.attackerUniqueID = effect.targetUniqueID = unit;
    const auto look = std::make_shared<VFXDataBlock>();
    look->name = R"(vfx\vfx_status\quick_heal)";
    effect.vfxData = look;
    effect.duration = 1;
    Begin(effect);
    steps_->Tick(0.1f);
    return Screen().Space().Children().back()->Layer();
  };
  const QxGukey hero = Place(TeamType::Player, 0).character->uniqueID;
  const QxGukey enemy = Place(TeamType::Opponent, 0).character->uniqueID;
  const auto shot = Screen().Cameras()->playSequence(hero, enemy, {}, "ranged1");
  // The target takes part in the close-up, so its effect stays on the normal layer. The hero
  // beside it does not, and its effect is moved to a layer of its own.
  EXPECT_EQ(layerAt(enemy), 0);
  EXPECT_EQ(layerAt(Place(TeamType::Player, 1).character->uniqueID), engine::Layers::RiftEffects);
}

TEST_F(StepsOnScreenTest, FiguresCarryLightsAndRiders) {
  CharacterSpawnController& lampwright = Place(TeamType::Player, 0);
  const Locator torch = Locator::locator_weapon01_end;
  engine::SceneObject& holder = lampwright.LocatorObject(torch);
  EXPECT_FALSE(holder.Children().empty()) << "its torch carries a light";

  CharacterSpawnController &rider = Place(TeamType::Opponent, 0), &mount = Place(TeamType::Opponent, 1);
  // Noted before the rider is attached, as the place it has to return to when its mount dies.
  const engine::Vec3 ground = rider.Spot().WorldPosition();
  rider.AttachTo(mount, Locator::locator_hit);
  // If this second attachment were accepted, each position would depend on the other and neither
  // could be determined.
  mount.AttachTo(rider, Locator::locator_hit);  // circular attachments must be ignored
  // The animation moves the torch and the mount runs its own, so the checks below compare with
  // where the locators are now and not with where they were at the start.
  lampwright.playAnimation("celebrate", 1);
  driver_.RunFor(0.4);
  EXPECT_LT(Distance(holder.Get<engine::Spot>()->WorldPosition(), lampwright.LocatorPoint(torch)), 0.001f);
  EXPECT_LT(Distance(rider.Spot().WorldPosition(), mount.LocatorPoint(Locator::locator_hit)), 0.001f);
  // The rider takes over the position of the locator but has to keep its own size.
  EXPECT_NEAR(rider.Spot().WorldScale(), 1, 0.01f);

  EffectSequence_KillCharacter kill;
  kill.uniqueID = mount.character->uniqueID;
  Begin(kill);
  driver_.RunFor(0.4);
  EXPECT_LT(Distance(rider.Spot().WorldPosition(), ground), 0.001f) << "the rider stands on the ground again";
}

}  // namespace
}  // namespace corvane
