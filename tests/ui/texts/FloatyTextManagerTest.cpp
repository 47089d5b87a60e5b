#include "ui/texts/FloatyTextManager.h"

#include "account/Player.h"
#include "engine/Templates.h"
#include "engine/ui/Canvas.h"
#include "ui/Widgets.h"

namespace corvane {
namespace {

class FloatyTextManagerTest : public PlayerTest {
 protected:
  FloatyTextManagerTest() {
    RegisterWidgets();
    engine::Templates::Register<FloatyTextManager>("FloatyTextManager");
    texts = &engine::Templates::Build("FloatyTextManager", &canvas).GetOrAdd<FloatyTextManager>();
    texts->Object().SetActive(true);
  }
  int Shown() const {
    return static_cast<int>(std::ranges::count_if(unit.Children(), &engine::SceneObject::ActiveSelf));
  }
  void Ask(float delay) { texts->factory(FloatyTextType::Normal, "-7", delay, unit); }

  engine::SceneObject& canvas = []() -> engine::SceneObject& {
    engine::SceneObject& made = engine::SceneObject::Create("canvas");
    made.Add<engine::Canvas>();
    return made;
  }();
  engine::SceneObject& unit = engine::SceneObject::Create("unit", &canvas);
  FloatyTextManager* texts;
};

TEST_F(FloatyTextManagerTest, ThoseOverOneUnitComeOneAfterAnother) {
  for (int i = 0; i < 3; ++i) Ask(-1);
  EXPECT_EQ(Shown(), 1);
  driver.RunFor(0.2);
  EXPECT_EQ(Shown(), 1);
  driver.RunFor(0.2);
  EXPECT_EQ(Shown(), 2);
  driver.RunFor(0.3);
  EXPECT_EQ(Shown(), 3);
  driver.RunFor(3);
  EXPECT_EQ(Shown(), 0);
  Ask(0);
  Ask(-1);
  EXPECT_EQ(Shown(), 1) << "the second waits for the first, whatever that waited for";
  texts->clear();
  driver.RunFor(1);
  EXPECT_EQ(Shown(), 0);
}

}  // namespace
}  // namespace corvane
