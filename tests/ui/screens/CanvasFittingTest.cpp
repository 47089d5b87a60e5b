/*
 * Checks how a canvas and its pages adapt to the display, which each test changes through the
 * driver before it compares the result.
 */
#include "ui/screens/CanvasFitting.h"

#include "engine/Templates.h"
#include "engine/ui/Stage.h"

namespace corvane {
namespace {

class CanvasFittingTest : public engine::Stage {};

TEST_F(CanvasFittingTest, WideDisplaysScaleByWidthAndHeight) {
  auto& canvas = *root.Get<engine::Canvas>();
  root.Add<ExtraWideScreenCanvasScaler>();
  // The match follows the aspect ratio: 1920 by 1080 is about 1.78 and gives 0, 2160 by 1080 is 2
  // and gives 0.5.
  for (const auto& [width, height, match] : {std::tuple{1920.0f, 1080.0f, 0.0f},
                                             {2160.0f, 1080.0f, 0.5f},
                                             {2340.0f, 1080.0f, 0.5f},
                                             {1024.0f, 768.0f, 0.0f}}) {
    driver.GetDisplay().SetSize({width, height});
    EXPECT_EQ(canvas.Match(), match) << width;
  }
}

TEST_F(CanvasFittingTest, PagesAvoidNotches) {
  engine::SceneObject& page = engine::Templates::Build("Page", &root);
  page.SetActive(true);
  driver.Step();
  const engine::SceneObject& inner = *page.Find("safeArea");
  EXPECT_EQ(inner.CanvasRect(), (engine::Rect{0, 0, 1280, 720}));
  driver.GetDisplay().SetSafeArea({60, 20, 1200, 700});
  // Holds without another step: the inner object follows at once, while the page keeps filling the
  // display.
  EXPECT_EQ(inner.CanvasRect(), (engine::Rect{60, 20, 1200, 700}));
  EXPECT_EQ(page.CanvasRect(), (engine::Rect{0, 0, 1280, 720}));
}

}  // namespace
}  // namespace corvane
