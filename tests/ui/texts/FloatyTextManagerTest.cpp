/*
 * Checks when and where floating texts appear over a unit. The fixture builds a canvas with one
 * unit and a text manager; texts become children of the unit, so the tests count or read those
 * children while the driver moves time on. Covered are the queue of texts over one unit, the room
 * they make for each other, units that are hidden for a while, and rewards that are summed by
 * currency.
 */
#include "ui/texts/FloatyTextManager.h"

#include "account/Player.h"
#include "engine/Templates.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "protocol/currency.h"
#include "ui/Widgets.h"
#include "ui/Words.h"
#include "ui/texts/FloatyTextManagerReward.h"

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
  // Counts by each child's own active flag, which hiding the unit does not change. The unit must
  // get no other children, or they would be counted as texts.
  int Shown() const {
    return static_cast<int>(std::ranges::count_if(unit.Children(), &engine::SceneObject::ActiveSelf));
  }
  // A negative delay queues the text behind those already over the unit, while 0 asks for it at
  // once.
  void Ask(float delay) { texts->factory(FloatyTextType::Normal, "-7", delay, unit); }

  // Declared before unit because members are initialised in this order and unit needs its parent.
  engine::SceneObject& canvas = []() -> engine::SceneObject& {
    engine::SceneObject& made = engine::SceneObject::Create("canvas");
    made.Add<engine::Canvas>();
    return made;
  }();
  engine::SceneObject& unit = engine::SceneObject::Create("unit", &canvas);
  FloatyTextManager* texts;
};

TEST_F(FloatyTextManagerTest, TextsOverTheSameUnitAppearOneAfterAnother) {
  for (int i = 0; i < 3; ++i) Ask(-1);
  EXPECT_EQ(Shown(), 1);
  // The second text comes between 0.2 and 0.4 seconds after the first and the third by 0.7, so the
  // gaps are checked from both sides.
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
  EXPECT_EQ(Shown(), 1) << "the second waits even if the first had no delay";
  // Also drops the text that is still waiting, otherwise it would appear during the next second.
  texts->clear();
  driver.RunFor(1);
  EXPECT_EQ(Shown(), 0);
}

TEST_F(FloatyTextManagerTest, TextsDoNotOverlap) {
  engine::SceneObject& neighbour = engine::SceneObject::Create("neighbour", &canvas);
  neighbour.SetPosition({70, 12});
  const std::pair<engine::SceneObject*, const char*> begun[] = {
      {&unit, "1,118"}, {&neighbour, "1,076"}, {&unit, "884"}, {&neighbour, "2,480"}};
  std::vector<const FloatyTextPrefab*> all;
  for (int frame = 0; frame < 40; ++frame) {
    // A new text begins in frames 0, 5, 10 and 15, alternating between two units that are close
    // enough for their texts to collide.
    if (frame % 5 == 0 && all.size() < std::size(begun)) {
      const auto& [over, text] = begun[all.size()];
      all.push_back(&texts->factory(FloatyTextType::Normal, text, 0, *over));
    }
    driver.RunFor(1 / 30.0);
    if (frame % 5 < 4) continue;  // earlier texts need time to make room
    std::vector<engine::Rect> letters;
    for (const FloatyTextPrefab* text : all) {
      if (!text->Object().ActiveSelf()) continue;
      const engine::Vec2 middle = text->Object().CanvasRect().Center();
      // The box compared is a little narrower than the text and 30 high around its middle, so
      // texts may touch slightly at their sides.
      const engine::Vec2 size = text->Object().Find("text")->Get<engine::Text>()->PreferredSize() * 0.9f;
      for (const engine::Rect& other : letters)
        EXPECT_TRUE(other.Intersected({middle.x - size.x / 2, middle.y - 15, size.x, 30}).IsEmpty())
            << "in frame " << frame;
      letters.push_back({middle.x - size.x / 2, middle.y - 15, size.x, 30});
    }
  }
}

TEST_F(FloatyTextManagerTest, TextsOfAHiddenUnitAreShownLater) {
  Ask(0);
  unit.SetActive(false);
  // Longer than the 3 seconds in which a visible text is gone, so the text survives only if its
  // time stands still while the unit is hidden.
  driver.RunFor(4);
  unit.SetActive(true);
  EXPECT_EQ(Shown(), 1);
  driver.RunFor(3);
  EXPECT_EQ(Shown(), 0);
}

TEST_F(FloatyTextManagerTest, RewardsOfTheSameCurrencyAreAdded) {
  engine::Templates::Build("FloatyTextManagerReward", &canvas).SetActive(true);
  std::vector<QxCurrency_Pair> pairs;
  for (const auto& [key, amount] :
       {std::pair("hard_currency", 5), {"cash", 100}, {"energy", 0}, {"temple_key", 9}, {"cash", 50}}) {
    pairs.emplace_back().currencyKey = key;
    pairs.back().currencyAmount = amount;
  }
  const std::string keys[] = {"energy", "cash", "hard_currency"};
  // The pattern leaves out argument 0 and prints just the quantity, which keeps the expected
  // string short.
  SpeakWords({{"rewardVis_item_with_quantity", "{1}"}});
  FloatyTextManagerReward::Instance()->factoryCurrency(pairs, keys, &unit);
  driver.RunFor(1.2);
  std::string seen;
  for (engine::SceneObject* text : unit.Children()) seen += text->Find("text")->Get<engine::Text>()->GetText() + ' ';
  // The two cash entries add up to 150. Energy is left out because its amount is 0, and temple_key
  // because it is not among the keys. The 5 comes first, as hard_currency does in pairs, though
  // keys has it last.
  EXPECT_EQ(seen, "5 150 ");
}

}  // namespace
}  // namespace corvane
