/*
 * Paints a coloured box under a fade and reads a pixel back to see how much of the old picture
 * remains.
 */
#include "ui/screens/ScreenFade.h"

#include <gtest/gtest.h>

#include "engine/drawing/Display.h"
#include "engine/ui/Image.h"
#include "engine/ui/Stage.h"

namespace corvane {
namespace {

class ScreenFadeTest : public engine::Stage {
 protected:
  int Red() {
    const engine::Pixels picture = driver.GetDisplay().Picture();
    // Four bytes make a pixel. At 1280 by 720 the index is 460820, which is column 20 of row 360.
    return picture.data[(std::size_t(picture.width) * std::size_t(picture.height) / 2 + 20) * 4];
  }
};

TEST_F(ScreenFadeTest, ThePreviousPictureFadesOut) {
  auto& screen = *PutBox(root, {0, 0, 1280, 720}).Get<engine::Image>();
  screen.SetColor({250, 0, 0});
  auto& fade = PutBox(root, {0, 0, 1280, 720}).Add<ScreenFade>();
  driver.Step();
  fade.Cover(ScreenFade::Until::Painted);
  screen.SetColor({0, 0, 0});
  fade.Cover(ScreenFade::Until::Painted);  // a second change in the same frame keeps the first picture
  // The box is black now, but the kept red picture still covers it fully in the first frame.
  driver.Step();
  EXPECT_EQ(Red(), 250);
  driver.RunFor(0.1);
  EXPECT_GT(Red(), 20);
  EXPECT_LT(Red(), 230);
  driver.RunFor(0.2);
  EXPECT_EQ(Red(), 0);
}

}  // namespace
}  // namespace corvane
