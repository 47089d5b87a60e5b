/*
 * Runs a real battle screen without a visible window and judges the camera by its results: the
 * brightness of the drawn picture, the place of world points in it, and the units hit by taps. The
 * tests share a fixture that opens the battle screen through the director. The screen needs time
 * to load, so they step the driver before they touch the visualizer or the camera.
 */
#include <gtest/gtest.h>

#include <numeric>

#include "app/Screens.h"
#include "assets/Assets.h"
#include "battle/units/BattleEntity.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "battleview/stage/events.h"
#include "battleview/steps/ActionCameraManager.h"
#include "content/GameContent.h"
#include "engine/Driver.h"
#include "engine/Routine.h"
#include "engine/drawing/Display.h"
#include "engine/space/Camera.h"
#include "engine/space/SpaceView.h"
#include "engine/ui/Touch.h"
#include "session/BuildConfig.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

class BattleCameraTest : public testing::Test {
 protected:
  // The bundles and the battle's description have to be set before the screen is opened, since
  // opening it starts the battle from them.
  BattleCameraTest() {
    Assets::SetCatalogue(BundleCatalogue::OfFolder(engine::Files::BuiltInFolder().parent_path() / "bundles"));
    BuildConfig::Set("COMBAT_TEST", "mission_story_1_8 lampwright_fire knight_fire");
    ScreenDirector::Director().ReplaceRootScreenWithKey("CombatTest");
  }
  static BaseMissionVisualizer& Screen() { return *BaseMissionVisualizer::GetCurrentVisualizer(); }
  // Averages the values of the drawn picture, so a black frame or a missing stage shows up as a
  // clear drop without comparing single pixels.
  double Brightness() {
    const engine::Pixels picture = driver_.GetDisplay().Picture();
    return std::accumulate(picture.data.begin(), picture.data.end(), 0.0) / static_cast<double>(picture.data.size());
  }

  engine::Driver driver_{{.offScreen = true}};
  const Screens screens_{"StyleSheet"};
};

TEST_F(BattleCameraTest, TheStageIsCompleteWhenItIsFirstSeen) {
  // The visualizer can still be null while the screen loads, so it is checked before its space is
  // asked for a camera.
  const auto isSeen = [] {
    const BaseMissionVisualizer* screen = BaseMissionVisualizer::GetCurrentVisualizer();
    return screen && screen->Space().Get<engine::SpaceView>()->ShownCamera();
  };
  // The loop stops at the first frame that has a camera, because a stage that is completed only
  // later would already have been seen half empty. The limit of 3000 rounds keeps a failed load
  // from hanging the test.
  for (int i = 0; i < 3000 && !isSeen(); ++i) {
    driver_.Step();
    engine::OutsideWork::AwaitOne(0.01);
  }
  ASSERT_TRUE(isSeen());
  EXPECT_GT(Brightness(), 120);
}

TEST_F(BattleCameraTest, CutsNeverShowADarkPicture) {
  driver_.RunFor(2.5);
  driver_.Step();
  double before = Brightness();
  for (const char* camera : {"victory", "", "melee"}) {
    // The name is passed as a parameter and not captured: the lambda is a temporary that is gone
    // when the routine resumes, whereas parameters are kept in the routine's own frame.
    engine::Run(
        [](std::string ident) -> engine::Routine {
          // The short wait moves the cut into the frames that are measured below.
          co_await engine::Seconds(0.05);
          Screen().Cameras()->activateCamera(ident);
        }(camera),
        &Screen());
    for (int frame = 0; frame < 6; ++frame) {
      driver_.Step();
      const double now = Brightness();
      // Each frame is compared with the one before it, so a new view may be darker but not
      // suddenly black. After a brightness of 150, for example, the next frame must exceed 90.
      EXPECT_GT(now, before * 0.6) << '"' << camera << "\", frame " << frame;
      before = now;
    }
  }
}

TEST_F(BattleCameraTest, CloseUpsOfDistantUnitsShowBothOnTheGround) {
  driver_.RunFor(2.5);
  const engine::SpaceView& view = *Screen().Space().Get<engine::SpaceView>();
  // Moves the first spawner of a side and sets it up again at the new place. The ID is read after
  // setup(), so it belongs to the unit that stands there now.
  const auto stand = [](TeamType side, engine::Vec3 where) {
    CharacterSpawnController& place = *Screen().SpawnersOf(side)[0];
    place.Spot().SetWorldPosition(where);
    place.setup();
    return place.character->uniqueID;
  };
  constexpr float groundBegins = -8.7f;
  // The units stand mirrored around the middle, first 2 * 4.72 = 9.44 apart and then 2 * 7.08 =
  // 14.16.
  for (const engine::Vec3 row : {engine::Vec3{4.72f, 0, -0.4f}, {7.08f, 0, 2}}) {
    const engine::Vec3 left{-row.x, 0, row.z};
    const QxGukey hero = stand(TeamType::Player, left), enemy = stand(TeamType::Opponent, row);
    const auto shot = Screen().Cameras()->playSequence(hero, enemy, {}, "ranged1");
    // A negative y lies outside the picture, so the edge of the ground stays out of view. It is
    // checked at the start of the shot and again after 1.2 seconds, as the camera may move in
    // between.
    EXPECT_LT(view.ShownCamera()->Look().ToPicture({0, 0, groundBegins}).y, 0) << row.x;
    driver_.RunFor(1.2);
    const engine::Projection look = view.ShownCamera()->Look();
    EXPECT_LT(look.ToPicture({0, 0, groundBegins}).y, 0) << row.x;
    EXPECT_GT(look.ToPicture(left).x, 0.02f) << row.x;
    EXPECT_LT(look.ToPicture(row).x, 0.98f) << row.x;
  }
}

TEST_F(BattleCameraTest, HardHitsShakeItForAMoment) {
  driver_.RunFor(2.5);
  // This is a reference into the camera, so the later checks read the current value.
  const engine::Vec3& shake = Screen().Space().Get<engine::SpaceView>()->ShownCamera()->shake;
  EventManager::Fire(ScreenShakeMessage(0.1f, 0.4f));
  driver_.Step();
  EXPECT_NE(shake.x, 0);
  driver_.RunFor(0.5);
  EXPECT_EQ(shake.x, 0);
}

TEST_F(BattleCameraTest, TurningItAttacksNoEnemy) {
  driver_.RunFor(2.5);
  engine::SceneObject& space = Screen().Space();
  CharacterSpawnController& enemy = *Screen().SpawnersOf(TeamType::Opponent)[0];
  int tapped = 0;
  const auto taps = EventManager::Listen<ClickedCharacterMessage>(
      [&](const auto& message) { tapped += message.uniqueID == enemy.character->uniqueID; });
  enemy.Spot().SetWorldPosition({0, 0, -0.4f});  // in the middle of the picture
  driver_.Step();
  ASSERT_TRUE(engine::Touch::ClickOn(space));
  EXPECT_EQ(tapped, 1);

  const engine::Vec3 aside{2, 0, -0.4f};
  enemy.Spot().SetWorldPosition(aside);
  driver_.Step();
  // ToPicture gives x as a fraction of the width, while the drag starts from a point measured from
  // the centre. A fraction of 0.7 becomes 0.2 of the width to the right of the middle.
  const float part = space.Get<engine::SpaceView>()->ShownCamera()->Look().ToPicture(aside).x;
  ASSERT_TRUE(engine::Touch::DragFrom(space, {(part - 0.5f) * space.Size().x, 0}));
  // The drag begins on the enemy itself, yet the count must stay at the one tap from before.
  EXPECT_EQ(tapped, 1);
}

}  // namespace
}  // namespace corvane
