/*
 * Checks that templates written as JSON become object trees whose components find their parts,
 * values and actions. The small component classes act as a game screen: each names in Bind what it
 * needs, and a build fills the fields from the data or from fallbacks. The fixture supplies the
 * data through a loader, so one test describes a whole page while another leaves it out and
 * expects the gaps to be filled. The last tests cover faulty data and captions made from names.
 */
#include "engine/Templates.h"

#include <gtest/gtest.h>

#include "engine/Binding.h"
#include "engine/Driver.h"
#include "engine/templates/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"
#include "foundation/Errors.h"
#include "support/LogLines.h"

namespace engine {
namespace {

class Badge : public Component {
 public:
  void Bind(Binding& bind) override {
    bind("count", count);
    bind.Value("limit", limit, 9);
  }
  Ref<Text> count;
  std::int32_t limit = 0;
};

/// A small version of the lists on the game's screens.
class Rows : public Component {
 public:
  class Cell : public Component {};
  class Source {
   public:
    virtual ~Source() = default;
    virtual void FillRow(Cell& row, int index) = 0;
  };
  void Bind(Binding& bind) override { bind("cell", cells); }
  // SetClass comes first, so that the copies carry the class that FillRow casts to. Each copy is
  // placed under this list's own object and handed to the source with its index, 0 to 2.
  void SetCells(const Prototype<Cell>& type, Source* source) {
    cells.SetClass(type);
    for (int i = 0; i < 3; ++i) source->FillRow(cells.Copy(&Object()), i);
  }
  Prototype<Cell> cells;
};

class Offer : public Rows::Cell {
 public:
  void Bind(Binding& bind) override { bind("name", name); }
  Ref<Text> name;
};

class Shop : public Component, public Rows::Source {
 public:
  enum class Mood { Calm, Busy };
  static constexpr std::pair<Mood, std::string_view> moods[] = {{Mood::Calm, "calm"}, {Mood::Busy, "busy"}};

  void Bind(Binding& bind) override {
    bind.PlaceRest("PlainPage");
    bind("title", title);
    bind("badge", badge);
    bind("stars", stars);
    bind("buyButton", buyButton);
    // The hint may be absent: in both builds below it stays empty, and the log says nothing about
    // it.
    bind("hint", hint, Need::Optional);
    bind.List("rows", rows).Cells<Offer>(this);
    bind.Value("price", price, 5);
    bind.Value("mood", mood, Mood::Calm, moods);
    bind.Value("tint", tint);
    bind.Action("OnBuyClicked", [this] { ++bought; });
    bind.Action("OnHelp", [this] { ++helped; });
  }
  void FillRow(Rows::Cell& row, int index) override {
    // The cast throws std::bad_cast if the cells were bound with a class other than Offer. The
    // name is used without a check, so it must be bound before a row arrives here.
    dynamic_cast<Offer&>(row).name->SetText("offer " + std::to_string(index));
  }

  Ref<Text> title, hint;
  Ref<Badge> badge;
  std::vector<Ref<SceneObject>> stars;
  Ref<Button> buyButton;
  Ref<Rows> rows;
  std::int32_t price = 0;
  Mood mood{};
  Color tint;
  int bought = 0;
  int helped = 0;
};

class TemplatesTest : public testing::Test {
 protected:
  void SetUp() override {
    Templates::Register<Shop>("Shop");
    canvas.Add<Canvas>();
  }
  // The loader is shared by all users of Templates. Left in place, the files of one test would
  // still answer in the next.
  void TearDown() override { Templates::SetLoader({}); }
  /// Adds templates to the built-in ones.
  void Provide(std::map<std::string, std::string, std::less<>> files) {
    Templates::SetLoader([files = std::move(files)](std::string_view key) -> std::optional<std::string> {
      const auto found = files.find(key);
      return found == files.end() ? std::nullopt : std::optional(found->second);
    });
  }
  Driver driver{{.offScreen = true}};
  SceneObject& canvas = SceneObject::Create("canvas");
  const corvane::LogLines log;
};

TEST_F(TemplatesTest, BuildsObjectsFromData) {
  // Shop uses Panel and changes its title: the text becomes "Shop", while the size of 30 is kept
  // from Panel. "$gold" refers to the entry in look, and parts leads buyButton to foot/go, because
  // no object has the field's own name.
  Provide({{"look", R"({"gold": "#FFCC00"})"},
           {"Panel", R"({"children": [{"name": "title", "components": {"Text": {"text": "plain", "size": 30}}},
                                      {"name": "inner", "place": {"anchors": "stretch", "margins": 10}}]})"},
           {"Shop", R"({"use": "Panel", "place": {"anchors": "topLeft", "size": [400, 300], "position": [20, -10]},
              "change": {"title": {"components": {"Text": {"text": "Shop"}}}},
              "components": {"Shop": {"price": 7, "mood": "busy", "tint": "$gold", "parts": {"buyButton": "foot/go"}}},
              "children": [
                {"name": "stars", "children": [{"name": "a"}, {"name": "b"}]},
                {"name": "badge", "components": {"Badge": {"limit": 3}},
                 "children": [{"name": "count", "components": {"Text": {}}}]},
                {"name": "rows", "components": {"Rows": {"cell": {"children": [{"name": "name", "components": {"Text": {"size": 20}}}]}}}},
                {"name": "foot", "children": [{"name": "go", "text": "Go", "components": {"Button": {"onClick": "OnBuyClicked"}},
                                               "children": [{"name": "words", "components": {"Text": {"size": 9}}}]},
                                              {"name": "help", "components": {"Button": {"onClick": "OnHelp"}}}]}]})"}});
  SceneObject& object = Templates::Build("Shop", &canvas);
  EXPECT_EQ(log.Text(), "");
  // A build returns the object inactive; the caller has to switch it on.
  EXPECT_FALSE(object.ActiveSelf());
  object.SetActive(true);
  Shop& shop = *object.Get<Shop>();
  EXPECT_EQ(shop.title->GetText(), "Shop");
  EXPECT_EQ(shop.title->FontSize(), 30);
  EXPECT_EQ(shop.badge->limit, 3);
  EXPECT_EQ(shop.stars.size(), 2u);
  EXPECT_EQ(shop.price, 7);
  EXPECT_EQ(shop.mood, Shop::Mood::Busy);
  EXPECT_EQ(shop.tint, (Color{255, 204, 0, 255}));
  EXPECT_FALSE(shop.hint);
  ASSERT_EQ(shop.rows->Object().Children().size(), 3u);
  const Text& offer = *shop.rows->Object().Children()[2]->Get<Offer>()->name;
  EXPECT_EQ(offer.GetText(), "offer 2");
  EXPECT_EQ(offer.FontSize(), 20);
  EXPECT_EQ(object.Children().size(), 6u);  // no missing parts were added
  // The margins of 10 apply on both sides: 400 - 20 = 380 and 300 - 20 = 280.
  EXPECT_EQ(object.Find("inner")->Size(), (Vec2{380, 280}));
  EXPECT_EQ(shop.buyButton->Caption()->GetText(), "Go");
  shop.buyButton->Click();
  EXPECT_EQ(shop.bought, 1);
  // The action belongs to Shop, two levels above help, and is still found from there. An unknown
  // name gives false, and the count stays at 1.
  EXPECT_TRUE(Templates::CallAction(*object.Find("help"), "OnHelp"));
  EXPECT_FALSE(Templates::CallAction(*object.Find("help"), "OnSing"));
  EXPECT_EQ(shop.helped, 1);
}

TEST_F(TemplatesTest, MissingPartsAreAddedAndWork) {
  // No loader is set here, so the required parts have to be made up: references and lists are
  // filled, and values take the fallbacks given in Bind, 9 for limit and 5 for price.
  SceneObject& object = Templates::Build("Shop", &canvas);
  object.SetActive(true);
  driver.Step();
  EXPECT_EQ(log.Text(), "");
  Shop& shop = *object.Get<Shop>();
  EXPECT_EQ(shop.title->Object().Find("caption")->Get<Text>()->GetText(), "Title");
  EXPECT_TRUE(shop.badge->count);
  EXPECT_EQ(shop.badge->limit, 9);
  EXPECT_FALSE(shop.stars.empty());
  EXPECT_EQ(shop.price, 5);
  EXPECT_FALSE(shop.hint);

  EXPECT_TRUE(Touch::ClickOn(shop.buyButton->Object()));
  EXPECT_EQ(shop.bought, 1);  // buyButton got the action OnBuyClicked
  // No field stands for a button with this action, so the one added for it is found by the
  // action's name.
  ASSERT_TRUE(object.Find("OnHelp"));
  EXPECT_TRUE(Touch::ClickOn(*object.Find("OnHelp")));
  EXPECT_EQ(shop.helped, 1);
}

TEST_F(TemplatesTest, ErrorsNameTheFaultAndItsPlace) {
  // Each case pairs faulty data with words the message must contain, such as the path to an
  // unknown key in the first child. For JSON that breaks off, only the template's name is
  // expected.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"children": [{"name": "a", "place": {"anchors": "middle"}}]})", "T/children/0/place/anchors"},
      {R"({"children": [{"plaice": {}}]})", "T/children/0/plaice"},
      {R"({"use": "T"})", "'T'"},
      {R"({"change": {"a": {}}})", "'a'"},
      {R"({"components": {"Text": {"color": "$none"}}})", "$none"},
      {R"({"text": "x", "components": {"Image": {}}})", "T/text"},
      {R"({"components": [)", "Template T"},
  };
  for (const auto& [json, where] : cases) {
    try {
      Template::Parse("T", json);
      ADD_FAILURE() << json;
    } catch (const corvane::FormatError& error) {
      EXPECT_NE(std::string_view(error.what()).find(where), std::string_view::npos) << error.what();
    }
  }
  // Wrong values are reported, but the object is still built.
  Provide({{"T", R"({"components": {"Text": {"siez": 3, "size": "large"}, "Txet": {}}})"}});
  Templates::Build("T", &canvas);
  for (const char* told : {"'siez'", "'size'", "Txet"}) EXPECT_TRUE(log.Contain(told)) << log.Text();
  EXPECT_THROW(Templates::Build("Nowhere", &canvas), corvane::KeyError);
}

TEST(Templates, MakesCaptionsFromNames) {
  EXPECT_EQ(Templates::Caption("heroTypeTabGroup"), "Hero type tab group");
  // The prefix On and the suffix Clicked are dropped, as are m_ and ScreenController below. A run
  // of capitals such as VIP stays whole, and digits become a word of their own.
  EXPECT_EQ(Templates::Caption("OnPowerUpClicked"), "Power up");
  EXPECT_EQ(Templates::Caption("m_isVIPMember"), "Is VIP member");
  EXPECT_EQ(Templates::Caption("offers12"), "Offers 12");
  EXPECT_EQ(Templates::Caption("BarracksScreenController"), "Barracks");
}

}  // namespace
}  // namespace engine
