/*
 * Checks that a lift brings one object through a shade that covers it, for the eye as well as for
 * taps, and only while the lift lives. The fixture puts a red button in a masked screen and a
 * black shade over everything, then reads one pixel of the rendered picture to see which of them
 * is in front.
 */
#include "engine/ui/Lift.h"

#include <optional>

#include "engine/ui/Button.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Touch.h"

namespace engine {
namespace {

class LiftTest : public Stage {
 protected:
  LiftTest() {
    screen.Add<Mask>();
    part.GetOrAdd<Button>().onClick.Add([this] { ++clicks; });
    part.Get<Image>()->SetColor({255, 0, 0, 255});
    shade.Get<Image>()->SetColor({0, 0, 0, 255});
  }
  bool ShowsPart() {
    driver.Step();
    const Pixels picture = driver.GetDisplay().Picture();
    // Samples canvas point (130, 130), the centre of the part. Picture rows run from the top while
    // canvas y runs upward, hence 720 - 1 - 130; a pixel has four bytes and red is the first, 255
    // for the part and 0 for the shade.
    return picture.data[static_cast<std::size_t>(((720 - 1 - 130) * 1280 + 130) * 4)] == 255;
  }

  SceneObject& screen = PutBox(root, {0, 0, 400, 400});
  SceneObject& part = PutBox(screen, {100, 100, 60, 60});
  // Has to be created after the screen, since later siblings cover earlier ones.
  SceneObject& shade = PutBox(root, {0, 0, 1280, 720});
  int clicks = 0;
};

TEST_F(LiftTest, APartUnderAShadeIsVisibleAndClickable) {
  SceneObject& neighbour = PutBox(screen, {200, 100, 60, 60});
  neighbour.Add<Button>();
  // Optional, so that the test can end the lift early and see the shade cover the part again.
  std::optional<Lift> lift;
  EXPECT_FALSE(ShowsPart());
  EXPECT_FALSE(Touch::ClickOn(part));
  lift.emplace(part, shade);
  EXPECT_TRUE(ShowsPart());
  EXPECT_TRUE(Touch::ClickOn(part));
  EXPECT_EQ(clicks, 1);
  EXPECT_FALSE(Touch::ClickOn(neighbour));

  SceneObject& arrow = PutBox(root, {110, 110, 60, 60});  // objects after the shade stay in front
  EXPECT_FALSE(Touch::ClickOn(part));
  arrow.Destroy();
  lift.reset();
  EXPECT_FALSE(ShowsPart());
  EXPECT_FALSE(Touch::ClickOn(part));
}

TEST_F(LiftTest, WorksOnlyWhileThePartAndTheShadeAreVisible) {
  const Lift lift(part, shade);
  shade.SetActive(false);
  EXPECT_TRUE(ShowsPart());  // without the shade it is visible anyway
  shade.SetActive(true);
  screen.SetActive(false);
  EXPECT_FALSE(ShowsPart());
  screen.SetActive(true);
  // The mask ends at x = 120 while the part spans 100 to 160, so the sampled pixel at 130 is cut
  // off too.
  screen.SetSize({120, 400});  // the mask now cuts off a bit of the part
  EXPECT_FALSE(ShowsPart());
  EXPECT_FALSE(Touch::ClickOn(part));
  // The lift outlives its part here, and is itself destroyed only at the end of the test.
  part.Destroy();
  EXPECT_FALSE(ShowsPart());
}

TEST_F(LiftTest, WorksAcrossCanvases) {
  SceneObject& map = SceneObject::Create("map");
  Canvas& canvas = map.Add<Canvas>();
  canvas.SetOrder(-1);
  // Half the stage's resolution makes a unit two pixels, so the box at 50 to 80 covers pixels 100
  // to 160, the ones that ShowsPart samples.
  canvas.SetReferenceResolution({640, 360});
  SceneObject& place = PutBox(map, {50, 50, 30, 30});
  place.Get<Image>()->SetColor({255, 0, 0, 255});
  place.Add<Button>().onClick.Add([this] { ++clicks; });
  screen.Destroy();
  EXPECT_FALSE(ShowsPart());
  const Lift lift(place, shade);
  EXPECT_TRUE(ShowsPart());
  EXPECT_TRUE(Touch::ClickOn(place));
  EXPECT_EQ(clicks, 1);
}

}  // namespace
}  // namespace engine
