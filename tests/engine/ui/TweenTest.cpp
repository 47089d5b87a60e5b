/*
 * Checks tweens by letting the stage's driver run for a while and then reading back the value they
 * changed. A factory starts the tween on a box, chained calls add options, and GoTo, Complete and
 * Restart move its time directly. Easing curves are tested apart, as plain functions from 0 to 1.
 */
#include "engine/ui/Tween.h"

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Stage.h"
#include "foundation/Errors.h"

namespace engine {
namespace {

class TweenTest : public Stage {
 protected:
  SceneObject& box = PutBox(root, {0, 0, 100, 100});
};

TEST(EasingTest, EveryCurveIsSmoothFromZeroToOne) {
  for (const std::string way : {"In", "Out", "InOut"})
    for (const std::string curve :
         {"Sine", "Quad", "Cubic", "Quart", "Quint", "Expo", "Circ", "Back", "Elastic", "Bounce"}) {
      const Easing easing = EasingNamed(way + curve);
      EXPECT_NEAR(easing(0), 0, 0.002) << way << curve;
      EXPECT_NEAR(easing(1), 1, 0.002) << way << curve;
      // Neighbouring samples may differ by at most 0.2, which catches a jump but leaves room for
      // steep curves.
      for (float t = 0; t < 1; t += 0.01f) EXPECT_NEAR(easing(t), easing(t + 0.01f), 0.2) << way << curve << " " << t;
    }
  EXPECT_LT(EasingNamed("InQuad")(0.5f), EasingNamed("OutQuad")(0.5f));
  EXPECT_THROW(EasingNamed("OutQuadd"), corvane::KeyError);
}

TEST_F(TweenTest, ReachesItsEndAndReportsItOnce) {
  int ended = 0;
  Tween tween = Tween::Position(box, {300, 0}, 1).Ease("Linear").Delay(0.5f).Then([&] { ++ended; });
  driver.RunFor(0.5);
  EXPECT_EQ(box.GetPlace().position.x, 0);
  driver.RunFor(0.5);
  // Linear, so 0.5 s of 1 s gives 300 * 0.5 = 150. The tolerance of 11 is about 0.04 s of
  // movement.
  EXPECT_NEAR(box.GetPlace().position.x, 150, 11);
  driver.RunFor(2);
  EXPECT_EQ(box.GetPlace().position, (Vec2{300, 0}));
  EXPECT_EQ(ended, 1);
  EXPECT_FALSE(tween.Playing());

  tween.Restart();
  EXPECT_EQ(box.GetPlace().position.x, 0);
  tween.Complete();
  EXPECT_EQ(box.GetPlace().position.x, 300);
  EXPECT_EQ(ended, 2);
}

TEST_F(TweenTest, EndsWithItsTarget) {
  int ended = 0;
  const Tween tween = Tween::Opacity(box, 0, 1).Then([&] { ++ended; });
  driver.RunFor(0.5);
  // No Ease is set: a linear fade would be near 0.5 here, so the default curve runs ahead of it.
  EXPECT_NEAR(box.Get<CanvasGroup>()->Opacity(), 0.25, 0.1);
  box.Destroy();
  driver.RunFor(2);
  EXPECT_EQ(ended, 0);
  EXPECT_FALSE(tween.Playing());
}

TEST_F(TweenTest, LoopsCanSwingBackAndForth) {
  Tween tween = Tween::Size(box, {200, 100}, 1).Ease("Linear").Loop(-1, true);
  // Odd passes run backwards: 1.25 is a quarter of the way back, 200 - 25 = 175, and 101.5 is
  // halfway through pass 101.
  const std::pair<float, float> cases[] = {{0.25f, 125}, {1.25f, 175}, {2.25f, 125}, {101.5f, 150}};
  for (const auto& [time, width] : cases) {
    tween.GoTo(time);
    EXPECT_NEAR(box.Size().x, width, 0.1);
  }
  driver.RunFor(10);
  EXPECT_TRUE(tween.Playing());
  tween.Stop();
  const float width = box.Size().x;
  driver.RunFor(0.5);
  EXPECT_EQ(box.Size().x, width);
}

TEST_F(TweenTest, RealTimeTweensContinueWhileTheGameIsPaused) {
  driver.SetTimeScale(0);
  float game = 0, real = 0;
  Tween::Number(box, 0, 1, 0.5f, [&](float value) { game = value; });
  Tween::Number(box, 0, 1, 0.5f, [&](float value) { real = value; }).RealTime();
  driver.RunFor(1);
  EXPECT_EQ(game, 0);
  EXPECT_EQ(real, 1);
}

}  // namespace
}  // namespace engine
