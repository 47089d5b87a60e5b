/*
 * Opens a dropdown on a simulated display and checks how its list closes, what it reports and
 * where it is placed. The fixture builds the dropdown at a given point and collects the reported
 * choices in a string, while the list's window and entries are looked up by name from the root.
 * Input and layout take effect as the driver steps, so the tests step between opening a list and
 * judging it.
 */
#include "ui/controls/Dropdown.h"

#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"
#include "ui/Widgets.h"

namespace corvane {
namespace {

using engine::Touch;

class DropdownTest : public engine::Stage {
 protected:
  DropdownTest() { RegisterWidgets(); }

  // Anchors and pivot at zero make `at` the lower left corner of the button. The last option but
  // one starts selected, index 1 of 3 or 38 of 40, so `options` must be at least 2.
  Dropdown& Build(engine::Vec2 at, int options = 3) {
    engine::SceneObject& object = engine::Templates::Build("Dropdown", &root);
    engine::Place place = object.GetPlace();
    place.anchorMin = place.anchorMax = place.pivot = {0, 0};
    place.position = at;
    object.SetPlace(place);
    object.SetActive(true);
    auto& dropdown = *object.Get<Dropdown>();
    std::vector<std::string> texts;
    for (int i = 0; i < options; ++i) texts.push_back("Option " + std::to_string(i));
    dropdown.SetOptions(texts, options - 2);
    dropdown.onChosen.Add([this](int index) { chosen += std::to_string(index) + ' '; });
    return dropdown;
  }
  engine::SceneObject& Entry(std::size_t index) { return *root.Find("options")->Children().at(index); }

  std::string chosen;
};

TEST_F(DropdownTest, ATapSelectsAnOptionOrClosesTheList) {
  Dropdown& dropdown = Build({400, 500});
  const auto caption = [&] { return dropdown.Object().GetInChildren<engine::Text>()->GetText(); };
  EXPECT_EQ(caption(), "Option 1");
  EXPECT_TRUE(Touch::ClickOn(dropdown.Object()));
  ASSERT_TRUE(dropdown.IsOpen());
  EXPECT_TRUE(Touch::ClickOn(Entry(2)));
  EXPECT_EQ(caption(), "Option 2");

  // None of these ways out may report a choice, so `chosen` still holds just the "2 " of the first
  // tap at the end.
  const std::function<void()> waysOut[] = {
      [&] { Touch::ClickOn(Entry(2)); },  // already selected
      [&] { Touch::Press(engine::Key::Back); },
      [&] {
        for (const auto kind : {engine::InputEvent::Kind::PointerDown, engine::InputEvent::Kind::PointerUp})
          engine::Input::Current().Add({.kind = kind, .position = {1200, 40}});
        driver.Step();
      },
      [&] { dropdown.Object().SetActive(false); }};
  for (const auto& leave : waysOut) {
    dropdown.Open();
    driver.Step();
    leave();
    // The loop runs by reference, so this difference is the index of the way out that failed.
    EXPECT_FALSE(dropdown.IsOpen()) << &leave - waysOut;
  }
  EXPECT_EQ(chosen, "2 ");
}

TEST_F(DropdownTest, TheListStaysWithinTheDisplay) {
  // Little room above the button, little room below it, and a list too long to show whole.
  for (const auto& [at, options] : {std::pair(engine::Vec2{100, 600}, 3), {{100, 20}, 3}, {{100, 300}, 40}}) {
    Dropdown& dropdown = Build(at, options);
    dropdown.Open();
    driver.Step();
    const engine::Rect window = root.Find("window")->CanvasRect(), button = dropdown.Object().CanvasRect();
    EXPECT_GE(window.y, -0.1f);
    EXPECT_LE(window.Top(), 720.1f);
    // The list must lie wholly below or wholly above its button; 0.1 allows for rounding.
    EXPECT_TRUE(window.Top() <= button.y + 0.1f || window.y >= button.Top() - 0.1f);
    EXPECT_GT(window.height, 200);
    EXPECT_TRUE(window.Contains(Entry(static_cast<std::size_t>(options) - 2).CanvasRect().Center()))
        << "the selected option is in view";
    // The old list has to go before the next case, because the lookups by name start at the root.
    dropdown.Object().Destroy();
    driver.Step();
  }
}

}  // namespace
}  // namespace corvane
