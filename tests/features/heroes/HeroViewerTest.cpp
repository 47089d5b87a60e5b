/*
 * Runs a hero viewer in an off-screen engine and checks what it shows as simulated time passes.
 * The fixture connects the asset catalogue, loads the game data and builds the viewer under the
 * current screen. The tests then set a hero and advance the driver, because a figure appears only
 * while the driver runs. Taking the catalogue away and connecting it again plays the part of a
 * lost network.
 */
#include "features/heroes/HeroViewer.h"

#include <gtest/gtest.h>

#include "app/Screens.h"
#include "assets/Assets.h"
#include "battle/units/Character.h"
#include "content/GameContent.h"
#include "engine/Templates.h"
#include "engine/space/Puppet.h"
#include "engine/space/SpaceGraphic.h"
#include "support/LogLines.h"
#include "ui/screens/ScreenController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

// The driver and the screens are members declared before the viewer, so they exist when the
// constructor body looks up the current screen.
class HeroViewerTest : public testing::Test {
 protected:
  HeroViewerTest() {
    Connect();
    GameData::SetCurrent(std::make_shared<const GameData>(
        [bundle = GameContent::Open("gamedata")](std::string_view name) { return bundle->Read(name); }));
    // The viewer's parent is taken from CurrentScreen() without a null check, so the director must
    // have a screen by the end of this run.
    driver_.RunFor(0.5);
    engine::Templates::Register<HeroViewer>("HeroViewer");
    engine::SceneObject& object =
        engine::Templates::Build("HeroViewer", &ScreenDirector::Director().CurrentScreen()->Object());
    object.SetActive(true);
    viewer_ = object.Get<HeroViewer>();
  }
  ~HeroViewerTest() override { GameData::SetCurrent(nullptr); }
  static void Connect() {
    Assets::SetCatalogue(BundleCatalogue::OfFolder(engine::Files::BuiltInFolder().parent_path() / "bundles"));
  }
  engine::Puppet* Figure() { return viewer_->Object().GetInChildren<engine::Puppet>(); }
  /// Returns whether the circle on the ground is visible, which is part of a fire hero's celebration.
  bool CircleShows() {
    // Without a figure there may be no circle at all, so a null result counts as not visible.
    const engine::SceneObject* circle = viewer_->Object().Find("circle");
    return circle && circle->ActiveInTree();
  }

  engine::Driver driver_{{.offScreen = true}};
  const Screens screens_{"StyleSheet"};
  engine::Ref<HeroViewer> viewer_;
};

TEST_F(HeroViewerTest, OnlyTheLastHeroAppearsAndCelebrates) {
  std::string appeared;
  // Both heroes are requested before the driver runs. The second request replaces the first, whose
  // callback must never fire, or the text would contain both keys.
  for (const char* key : {"lampwright_fire", "knight_fire"})
    viewer_->SetHero(Character::FromHeroKey(key), true, [&appeared, key] { appeared += key; });
  EXPECT_TRUE(viewer_->IsLoadingHero());
  driver_.RunFor(0.5);
  EXPECT_EQ(appeared, "knight_fire");
  EXPECT_FALSE(viewer_->IsLoadingHero());
  EXPECT_TRUE(Figure()->IsPlaying("celebrate"));
  EXPECT_TRUE(CircleShows());
  driver_.RunFor(2);
  EXPECT_FALSE(CircleShows());
  viewer_->PlayCelebrate();
  driver_.RunFor(0.1);
  EXPECT_TRUE(CircleShows()) << "the effect can be repeated";
  viewer_->SetHero(nullptr);
  driver_.RunFor(0.1);
  EXPECT_FALSE(Figure());
}

TEST_F(HeroViewerTest, AHeroAppearsWhenTheNetworkIsBack) {
  const LogLines log;
  // Without a catalogue no figure can be loaded, yet the callback must still come so that callers
  // are not left waiting.
  Assets::SetCatalogue(nullptr);
  int calls = 0;
  viewer_->SetHero(Character::FromHeroKey("knight_fire"), true, [&] { ++calls; });
  driver_.RunFor(1);
  EXPECT_EQ(calls, 1) << "screens show the hero's name";
  EXPECT_FALSE(viewer_->IsLoadingHero()) << "nobody waits for the hero";
  EXPECT_FALSE(Figure());
  Connect();
  // SetHero is not called again: the viewer retries by itself within this time. The late figure
  // does not fire the callback a second time, so calls stays 1.
  driver_.RunFor(11);
  EXPECT_TRUE(Figure());
  EXPECT_EQ(calls, 1);
}

TEST_F(HeroViewerTest, HidingTheViewerEndsLoading) {
  viewer_->SetHero(Character::FromHeroKey("knight_fire"));
  ASSERT_TRUE(viewer_->IsLoadingHero());
  // The driver does not run between hiding and the check, so loading has to end within SetActive
  // itself.
  viewer_->Object().SetActive(false);
  EXPECT_FALSE(viewer_->IsLoadingHero());
}

}  // namespace
}  // namespace corvane
