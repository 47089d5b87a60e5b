/*
 * Checks how dragging, the wheel, pinching and flight messages move the world map's camera, and
 * how names fade near the edges of the display. Input is queued one event at a time with a driver
 * step after each, and the outcome is read from the camera service and from where the island
 * appears. The board itself stays put in the world while the camera moves, so a position on the
 * display and a position in the world are checked separately.
 */
#include "features/worldmap/board/WorldMapInputHandler.h"

#include "engine/Templates.h"
#include "engine/input/Input.h"
#include "engine/space/Spot.h"
#include "engine/templates/Template.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Touch.h"
#include "features/worldmap/board/WorldPlane.h"
#include "ui/CameraService.h"

namespace corvane {
namespace {

using engine::InputEvent;
using engine::Vec2;
using engine::Vec3;

/// At a camera size of 360, world units equal canvas units.
class WorldMapInputHandlerTest : public engine::Stage {
 protected:
  // The members below are initialized before this body runs, so the board is already built but not
  // yet active. The main camera has to be set before the board is activated and stepped.
  WorldMapInputHandlerTest() {
    engine::SceneObject& eye = engine::SceneObject::Create("eye");
    eye.Add<engine::Spot>();
    camera.SetMainCamera(&eye.Add<engine::Camera>());
    board.SetActive(true);
    driver.Step();
  }
  static engine::SceneObject& BuildBoard(engine::SceneObject& root) {
    engine::Templates::Component<WorldPlane>("WorldPlane");
    engine::Templates::Component<FadesAtEdges>("FadesAtEdges");
    engine::Templates::Component<WorldMapInputHandler>("WorldMapInputHandler");
    return engine::Templates::Build(*engine::Template::Parse("Board", R"({
      "place": {"anchors": "stretch"},
      "components": {"WorldPlane": {}, "WorldMapInputHandler": {"startZoom": 360, "boundsSize": [3000, 1600]}},
      "children": [{"name": "content", "place": {"size": 0},
                    "children": [{"name": "island", "place": {"size": 80, "position": [300, 100]},
                                  "components": {"FadesAtEdges": {}}}]}]})"),
                                    &root);
  }
  ~WorldMapInputHandlerTest() override { Services::DeleteAll(); }

  Vec2 At() const { return {camera.GetPosition().x, camera.GetPosition().y}; }
  static Vec2 Rounded(Vec2 v) { return {std::round(v.x), std::round(v.y)}; }
  /// Returns the position relative to the middle of the display.
  Vec2 SeenAt(engine::SceneObject& object) { return Rounded(object.CanvasRect().Center() - Vec2{640, 360}); }
  void Send(InputEvent event) {
    engine::Input::Current().Add(std::move(event));
    driver.Step();
  }

  // Declaration order matters here: the camera service is set before the board is built, and the
  // island is looked up in the finished board.
  CameraService& camera = Services::Set(std::make_shared<CameraService>());
  engine::SceneObject& board = BuildBoard(root);
  engine::SceneObject& island = *board.Find("island");
};

TEST_F(WorldMapInputHandlerTest, TheBoardFollowsTheFingerGlidesOnAndStopsAtItsEdge) {
  EXPECT_EQ(SeenAt(island), (Vec2{300, 100}));
  EXPECT_EQ(Rounded(WorldPlane::PositionOf(island)), (Vec2{300, 100}));
  Send({.kind = InputEvent::Kind::PointerDown, .position = {600, 300}});
  Send({.kind = InputEvent::Kind::PointerMove, .position = {580, 300}});  // from here on it is a drag
  // The first move of 20 units only starts the drag and does not shift the board. Counting from
  // there the finger goes by (-100, 30), which takes the island from (300, 100) to (200, 130).
  Send({.kind = InputEvent::Kind::PointerMove, .position = {480, 330}});
  EXPECT_EQ(SeenAt(island), (Vec2{200, 130}));
  EXPECT_EQ(Rounded(WorldPlane::PositionOf(island)), (Vec2{300, 100}));
  Send({.kind = InputEvent::Kind::PointerUp, .position = {480, 330}});
  // Taken after the finger is up, so any further movement is the glide alone.
  const float released = At().x;
  driver.RunFor(1);
  EXPECT_GT(At().x, released + 5);

  // Eight long drags ask for far more than the bounds allow. The camera stops where the display
  // meets the edge: half of 3000 less half the display width is 860, and half of 1600 less half
  // its height is 440.
  for (int i = 0; i < 8; ++i) engine::Touch::DragFrom(board, {-500, -300});
  driver.RunFor(1);
  EXPECT_NEAR(At().x, 1500 - 640, 20);
  EXPECT_NEAR(At().y, 800 - 360, 20);
}

TEST_F(WorldMapInputHandlerTest, NamesFadeOutBehindTheButtons) {
  // Moves the camera without a flight, then leaves a moment for the opacity to follow. The island
  // appears at its own position less the camera's.
  const auto opacityFrom = [this](Vec2 camera) {
    EventManager::Fire(CameraMoveToMessage(camera, 0));
    driver.RunFor(0.1);
    return island.Get<engine::CanvasGroup>()->Opacity();
  };
  // The island appears at (300, 100) here, well inside. The cases below put it at (500, 100),
  // (-500, 100), (0, 300) and (0, -250) from the middle.
  EXPECT_EQ(opacityFrom({0, 0}), 1);
  EXPECT_EQ(opacityFrom({-200, 0}), 0) << "at the right edge";
  EXPECT_EQ(opacityFrom({800, 0}), 0) << "at the left edge";
  EXPECT_EQ(opacityFrom({300, -200}), 0) << "behind the upper bar";
  EXPECT_EQ(opacityFrom({300, 350}), 0) << "behind the lower bar";
}

TEST_F(WorldMapInputHandlerTest, TheCameraFliesToAPlaceWithinTheBounds) {
  struct Flight {
    Vec2 point;
    float time, zoom;
    Vec2 arrivesAt;
    float size;
  };
  // A zoom of -1 leaves the size to the player's setting. A requested 1000 ends at 360 and a
  // requested 60 at 120, so both ends are limited. The point 9999 ends at 860, the limit for a
  // display 1280 wide at this size.
  for (const Flight& flight : {Flight{{200, 50}, 0.2f, -1, {200, 50}, 360},
                               {{0, 0}, 0, 1000, {0, 0}, 360},
                               {{9999, 0}, 0.2f, -1, {860, 0}, 360},
                               {{-100, 40}, 0.2f, 60, {-100, 40}, 120}}) {
    EventManager::Fire(CameraMoveToMessage(flight.point, flight.time, flight.zoom));
    driver.RunFor(0.4);
    EXPECT_NEAR(At().x, flight.arrivesAt.x, 0.5);
    EXPECT_NEAR(At().y, flight.arrivesAt.y, 0.5);
    EXPECT_NEAR(camera.GetOrthographicSize(), flight.size, 0.5);
  }
  // The last flight left the size at 120. A message without a zoom brings back 360, so a requested
  // zoom does not replace the player's own.
  EventManager::Fire(CameraMoveToMessage({0, 0}, 0.2f));
  driver.RunFor(0.4);
  EXPECT_EQ(camera.GetOrthographicSize(), 360) << "the player's zoom is restored";
}

TEST_F(WorldMapInputHandlerTest, TheWheelAndTwoFingersZoomIn) {
  const Vec2 pointer{940, 460};  // over the island
  Send({.kind = InputEvent::Kind::Wheel, .position = pointer, .scroll = {0, 2}});
  driver.RunFor(1);
  EXPECT_LT(camera.GetOrthographicSize(), 300);
  // Zooming keeps the point under the pointer in place. The pointer is at the middle plus (300,
  // 100), exactly where the island is, so the island must not move.
  EXPECT_NEAR(SeenAt(island).x, 300, 2);
  EXPECT_NEAR(SeenAt(island).y, 100, 2);

  const float before = camera.GetOrthographicSize();
  Send({.kind = InputEvent::Kind::PointerDown, .pointer = 0, .position = {600, 300}});
  Send({.kind = InputEvent::Kind::PointerDown, .pointer = 1, .position = {700, 300}});
  // The fingers go from 100 to 180 units apart, which zooms in and makes the camera size smaller.
  Send({.kind = InputEvent::Kind::PointerMove, .pointer = 1, .position = {780, 300}});
  const float zoomed = camera.GetOrthographicSize();
  EXPECT_LT(zoomed, before - 20);
  // A third finger changes nothing, even if the first one is lifted.
  Send({.kind = InputEvent::Kind::PointerDown, .pointer = 2, .position = {200, 600}});
  Send({.kind = InputEvent::Kind::PointerMove, .pointer = 1, .position = {782, 300}});
  Send({.kind = InputEvent::Kind::PointerUp, .pointer = 0, .position = {600, 300}});
  // With finger 0 lifted, fingers 1 and 2 are about 650 units apart. Had they been taken as a new
  // pair measured against the old distance, the size would jump. The tolerance of 3 just covers
  // the small move to 782.
  Send({.kind = InputEvent::Kind::PointerMove, .pointer = 1, .position = {780, 300}});
  EXPECT_NEAR(camera.GetOrthographicSize(), zoomed, 3);
  Send({.kind = InputEvent::Kind::PointerUp, .pointer = 2, .position = {200, 600}});
  Send({.kind = InputEvent::Kind::PointerUp, .pointer = 1, .position = {780, 300}});
}

}  // namespace
}  // namespace corvane
