/*
 * Builds a small 3D scene inside a canvas and checks it through projected points, picked objects
 * and colours read back from the picture. The fixture provides an 800 by 400 view and a camera at
 * z = -5 that looks towards larger z. Objects placed with Stand lie under the view, and At ties
 * world points to pixels. The puppet tests use one short rig and its clips, the rest use boxes,
 * water and trails.
 */
#include <gtest/gtest.h>

#include "engine/Driver.h"
#include "engine/Templates.h"
#include "engine/drawing/Display.h"
#include "engine/space/Puppet.h"
#include "engine/space/SpaceView.h"
#include "engine/space/Water.h"
#include "engine/templates/Template.h"
#include "engine/ui/Canvas.h"
#include "foundation/Errors.h"

namespace engine {
namespace {

// The arm hangs at the right edge of the body and turns about its left end, so "hand" marks the
// free end, one unit from the joint.
constexpr const char* rigText = R"({ "clips": "test", "height": 2, "parts": [
  { "name": "body", "at": [0, 1], "size": [1, 1] },
  { "name": "arm", "on": "body", "at": [0.5, 0], "size": [1, 0.2], "pivot": [0, 0.5] } ],
  "locators": { "locator_hit": ["body", 0, 0.5], "hand": ["arm", 1, 0] } })";
// The blow swings the arm up to 90 degrees at half time and back; "shot" has a different event,
// which tells the two clips apart.
constexpr const char* clipsText = R"({
  "idle": { "length": 1, "loop": true },
  "blow": { "length": 1, "events": [[0.5, "hit"], [1, "animComplete"]],
            "parts": { "arm": { "angle": [[0, 0], [0.5, 90], [1, 0]] } } },
  "shot": { "length": 1, "events": [[0.4, "cameraFlip"]] } })";

class SpaceTest : public ::testing::Test {
 protected:
  SpaceTest() : driver_({.offScreen = true, .size = {800, 400}}) {
    SceneObject& canvas = SceneObject::Create("canvas");
    canvas.Add<Canvas>();
    SceneObject& view = SceneObject::Create("view", &canvas);
    view.SetPlace(Place::Stretched());
    view_ = &view.Add<SpaceView>();
    SceneObject& eye = Stand("eye", {0, 1, -5});
    eye.tag = "MainCamera";
    camera_ = &eye.Add<Camera>();
  }
  SceneObject& Stand(const char* name, Vec3 where) {
    SceneObject& object = SceneObject::Create(name, &view_->Object());
    object.Add<Spot>().position = where;
    return object;
  }
  SceneObject& Box(const char* name, Vec3 where, Color color) {
    SceneObject& object = Stand(name, where);
    object.SetLayer(Layers::Rift);
    object.Add<SpaceImage>().color = color;
    return object;
  }
  Puppet& Figure(Vec3 where) {
    Puppet& puppet = Stand("figure", where).Add<Puppet>();
    puppet.SetRig(PuppetRig::Parse("test", rigText), PuppetClips::Parse("test", clipsText));
    return puppet;
  }
  // Returns the colour shown at a world point. It first runs 0.1 seconds so that changes are
  // painted, which also moves animations and trails on by that time.
  Color At(Vec3 world) {
    driver_.RunFor(0.1);
    const Vec3 pixel = camera_->WorldToScreenPoint(world);
    const Pixels picture = driver_.GetDisplay().Picture();
    // Screen points count y from the bottom, but the picture starts with its top row; a pixel has
    // 4 bytes.
    const auto at = (static_cast<std::size_t>(400 - pixel.y) * 800 + static_cast<std::size_t>(pixel.x)) * 4;
    return {picture.data[at], picture.data[at + 1], picture.data[at + 2], picture.data[at + 3]};
  }

  Driver driver_;
  SpaceView* view_;
  Camera* camera_;
};

TEST_F(SpaceTest, ScreenPositionsConvertBackToWorldPositions) {
  for (const float size : {0.0f, 3.0f}) {
    camera_->orthographicSize = size;
    camera_->pitch = -20;
    Spot::Of(camera_->Object())->yaw = 30;
    for (const Vec3 point : {Vec3{0, 0, 0}, Vec3{-2, 1, 3}, Vec3{1, 2, -1}}) {
      // The way back works only if the screen point keeps its depth, since one pixel stands for a
      // whole line of world points.
      const Vec3 back = camera_->ScreenToWorldPoint(camera_->WorldToScreenPoint(point));
      EXPECT_NEAR(back.x, point.x, 1e-3);
      EXPECT_NEAR(back.y, point.y, 1e-3);
      EXPECT_NEAR(back.z, point.z, 1e-3);
    }
  }
}

TEST_F(SpaceTest, CloserObjectsCoverOthersAndReceiveTaps) {
  SceneObject& near = Box("near", {0, 0.5f, 0}, {255, 0, 0, 255});
  Box("far", {0.2f, 0.5f, 1}, {0, 0, 255, 255});
  EXPECT_EQ(At({0.2f, 1, 0}).r, 255);
  const Vec3 tap = camera_->WorldToScreenPoint({0.2f, 1, 0});
  EXPECT_EQ(view_->ObjectAt({tap.x, tap.y}, Layers::Rift), &near);
  // The same spot on another layer finds nothing, so the layer filters taps.
  EXPECT_EQ(view_->ObjectAt({tap.x, tap.y}, 3), nullptr);
  near.SetActive(false);
  EXPECT_EQ(At({0.2f, 1, 0}).b, 255);
  EXPECT_EQ(view_->ObjectAt({1, 1}, Layers::Rift), nullptr);
}

TEST_F(SpaceTest, WaterDistortsWhatIsBeneathIt) {
  // Templates name their components as texts, so the types must be registered before Build.
  Templates::Component<Spot>("Spot");
  Templates::Component<SpaceImage>("SpaceImage");
  Templates::Component<WaterRefract>("WaterRefract");
  const auto lay = [this](const char* text) {
    return Templates::Build(*Template::Parse("test", text), &view_->Object()).SetActive(true);
  };
  lay(R"({ "components": { "Spot": {}, "SpaceImage": {
           "flat": true, "size": [2, 1], "pivot": [0.5, 0], "color": "#FF0000", "sortingOrder": -2 } } })");
  // The red strip lies on the ground from z = 0 backwards, so this point just in front of it is
  // not red until the water bends the view.
  const Vec3 before{0, 0, -0.4f};
  EXPECT_EQ(At(before).r, 0);
  // A wave of infinite length shifts everything in the same direction.
  lay(R"({ "components": { "Spot": {}, "WaterRefract": {
           "size": [4, 4], "pull": 5, "color": "#0000FF40", "sortingOrder": -1 } } })");
  // The water's alpha 0x40 is about a quarter, which leaves roughly 191 of the red and adds 64 of
  // blue.
  EXPECT_GT(At(before).r, 150);
  EXPECT_GT(At(before).b, 50) << "the water's own colour lies on top";
  // This pool's square covers the point, but its circle does not: the distance is about 2.5 from
  // the centre, and the radius is 2. Drawn there, it would hide the blue of the first pool.
  lay(R"({ "components": { "Spot": { "x": 1.9, "z": 1.3 }, "WaterRefract": {
           "size": [4, 4], "soft": 0.1, "color": "#FFFFFF00" } } })");
  EXPECT_GT(At(before).b, 50) << "the corner of a round pool hides other water";
}

TEST_F(SpaceTest, ASpotMovesWithItsParent) {
  SceneObject& cart = Stand("cart", {2, 0, 1});
  Spot& below = *cart.Get<Spot>();
  below.yaw = 90;
  below.scale = 2;
  Spot& rider = SceneObject::Create("rider", &cart).Add<Spot>();
  rider.position = {1, 0, 0};
  // The cart's turn of 90 degrees points the rider's x along world z, and its scale doubles it: 1
  // + 2 * 1 = 3.
  EXPECT_NEAR(rider.WorldPosition().z, 3, 1e-4);  // the cart faces away from the viewer
  rider.SetWorldPosition({0, 0, 0});
  EXPECT_NEAR(rider.WorldPosition().x, 0, 1e-4);
  rider.Face({-5, 0, 0});
  // Yaw 0 looks along positive x, so looking at negative x is 180; the cart's own 90 is included.
  EXPECT_NEAR(rider.WorldYaw(), 180, 1e-3);
}

TEST_F(SpaceTest, AnimationEventsFireOnce) {
  Puppet& puppet = Figure({});
  std::string told;
  puppet.OnEvent.Add([&](const std::string& event) { told += event + ' '; });
  // At speed 4 the clip ends after 0.25 seconds, so the remaining time would reveal repeated
  // events; afterwards the puppet returns to idle.
  puppet.Play("blow", 4);
  driver_.RunFor(1);
  EXPECT_EQ(told, "hit animComplete ");
  EXPECT_TRUE(puppet.IsPlaying("idle"));
  told.clear();
  puppet.Play("nobody knows this");  // an unknown animation fires every event, so that nothing waits for ever
  driver_.RunFor(1.2);
  EXPECT_NE(told.find("hit"), told.npos);
  EXPECT_NE(told.find("cameraFlip"), told.npos);
}

TEST_F(SpaceTest, PartsMoveWithTheirParent) {
  Puppet& puppet = Figure({1, 0, 0});
  // Figure 1, arm joint 0.5 and arm length 1 add up to 2.5.
  EXPECT_NEAR(puppet.LocatorPoint("hand").x, 2.5f, 1e-3);
  EXPECT_NEAR(puppet.LocatorPoint("hand").y, 1, 1e-3);
  puppet.Play("blow");
  driver_.RunFor(0.5);
  // At 90 degrees the arm points straight up, one unit above its joint at height 1.
  EXPECT_NEAR(puppet.LocatorPoint("hand").y, 2, 0.05);
  // An unknown locator falls back to the figure's own position.
  EXPECT_EQ(puppet.LocatorPoint("tail").x, 1);
  Spot::Of(puppet.Object())->yaw = 180;
  EXPECT_LT(puppet.LocatorPoint("hand").x, 1);
}

TEST_F(SpaceTest, ATrailRestartsWhenItIsShownAgain) {
  Templates::Component<Spot>("Spot");
  Templates::Component<SpaceLine>("SpaceLine");
  const auto trail = Template::Parse("trail", R"({ "components": {
      "Spot": {}, "SpaceLine": { "trail": 0.5, "startWidth": 0.5, "endWidth": 0.5 } } })");
  SceneObject& object = Templates::Build(*trail, &view_->Object());
  Spot& spot = *object.Get<Spot>();
  const Vec3 left{-1, 1, 0}, middle{0, 1, 0}, right{1, 1, 0};
  // The second round starts with the object hidden on the right. A trail that remembered this
  // would draw a line through the middle at once.
  for (int time = 0; time < 2; ++time) {
    spot.position = left;
    object.SetActive(true);
    EXPECT_EQ(At(middle).r, 0) << "no line from where it was hidden";
    spot.position = right;
    EXPECT_EQ(At(middle).r, 255);
    // Longer than the trail's 0.5 seconds, so no old point is left.
    driver_.RunFor(1);
    EXPECT_EQ(At(middle).r, 0) << "the trail is over";
    object.SetActive(false);
  }
}

TEST(PuppetRigTest, RefusesBrokenRigs) {
  // The cases are no JSON at all, missing entries, a part on an unknown parent, and a locator on
  // an unknown part.
  for (const char* text : {"", "{}", R"({ "clips": "a", "parts": [ { "name": "a", "on": "b" } ] })",
                           R"({ "clips": "a", "parts": [], "locators": { "x": ["nobody", 0, 0] } })"})
    EXPECT_THROW(PuppetRig::Parse("bad", text), corvane::FormatError) << text;
}

}  // namespace
}  // namespace engine
