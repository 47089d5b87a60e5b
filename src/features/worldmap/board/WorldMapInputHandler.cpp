/*
 * Turns fingers, the mouse wheel and CameraMoveToMessage into panning and zooming of the map
 * camera. One mode is active at a time: pointer events start a pinch or a drag, and OnStep runs
 * the current mode each frame and picks the next, so a released drag becomes a glide and then
 * idles. A movement by message outranks the player's input until it ends. The handlers finish with
 * CheckBounds, which needs the new zoom to be set first. View and zoom are saved when the map is
 * disabled and restored when it is enabled.
 */
#include "features/worldmap/board/WorldMapInputHandler.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "account/ClientAccountData.h"
#include "engine/Driver.h"
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/input/Input.h"
#include "engine/ui/Touch.h"
#include "features/quests/QuestManager.h"
#include "ui/CameraService.h"
#include "ui/screens/ScreenController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using engine::Input;
using engine::PointerEvent;
using engine::Preferences;
using engine::Vec2;
using engine::Vec3;

// OnDisabled puts the camera back to this size and position.
constexpr float startSize = 300;
constexpr Vec3 startPosition{0, 0, -700};

CameraService& Camera() { return Services::Get<CameraService>(); }

float Length(Vec3 v) { return std::hypot(v.x, v.y, v.z); }

/// Interpolates direction and distance around the origin.
Vec3 Slerp(Vec3 from, Vec3 to, float t) {
  const float a = Length(from), b = Length(to);
  // A vector of length zero has no direction, so the path is a straight line.
  if (a <= 0 || b <= 0) return from + (to - from) * t;
  const Vec3 u = from * (1 / a), v = to * (1 / b);
  // Rounding can push the product slightly past 1, for which acos would return NaN.
  const float angle = std::acos(std::clamp(u.x * v.x + u.y * v.y + u.z * v.z, -1.0f, 1.0f));
  // For nearly equal or opposite directions the sine is close to zero and the division below would
  // blow up.
  if (std::sin(angle) < 1e-4f) return from + (to - from) * t;
  const Vec3 way = (u * std::sin((1 - t) * angle) + v * std::sin(t * angle)) * (1 / std::sin(angle));
  return way * std::lerp(a, b, t);
}

/// Converts pixels to fractions of the display.
Vec2 ToViewport(Vec2 pixels) {
  const Vec3 point = Camera().ScreenToViewportPoint({pixels.x, pixels.y, 0});
  return {point.x, point.y};
}

Vec2 PointerInViewport() {
  const auto& pointers = Input::Current().Pointers();
  // Uses the first finger, or the mouse position if nothing is pressed.
  return ToViewport(pointers.empty() ? Input::Current().PointerPosition() : pointers.front().second);
}

const ScreenController* CurrentScreen() {
  return ScreenDirector::ScreenDirectorIsInitialized() ? ScreenDirector::Director().CurrentScreen() : nullptr;
}

const char* Name(bool value) { return value ? "True" : "False"; }

}  // namespace

void WorldMapInputHandler::Bind(engine::Binding& bind) {
  bind.Value("ownerScreen", ownerScreen_);
  // Falls back to the owner screen, which therefore has to be bound first.
  bind.Value("preferences", preferences_, ownerScreen_);
  bind.Value("panSpeed", panSpeed_, panSpeed_);
  bind.Value("maxZoom", maxZoom_, maxZoom_);
  bind.Value("minZoom", minZoom_, minZoom_);
  bind.Value("startZoom", startZoom_, startZoom_);
  bind.Value("maxZoomTransformSpeed", maxZoomTransformSpeed_, maxZoomTransformSpeed_);
  bind.Value("pinchZoomSpeed", pinchZoomSpeed_, pinchZoomSpeed_);
  bind.Value("decelFactor", decelFactor_, decelFactor_);
  bind.Value("maxDecelTime", maxDecelTime_, maxDecelTime_);
  bind.Value("boundsCenter", boundsCenter_);
  bind.Value("boundsSize", boundsSize_, {2400, 1200});
}

void WorldMapInputHandler::OnCreated() {
  // Tablets show the same width of the board as phones.
  const Vec2 view = ViewSize(startZoom_);
  // Compares the display with 16:9. A 4:3 display gives a factor of 1.33, so a start zoom of 300
  // becomes 400, and both displays show a width of about 1067. Wider displays keep the factor 1.
  const float narrowness = view.x > 0 ? std::max(1.0f, 16.0f / 9 * view.y / view.x) : 1;
  // The limit is never below the start zoom itself, even if maxZoom is smaller.
  prevSize_ = userSetSize_ = std::min(startZoom_ * narrowness, std::max(startZoom_, maxZoom_));
  prevPos_ = startPosition;
}

void WorldMapInputHandler::OnEnabled() {
  mode_ = Mode::Idle;
  wheel_.size = 0;
  float size = prevSize_;
  Vec3 position = prevPos_;
  const ScreenController* screen = CurrentScreen();
  const bool hasPlayer = Session::Current().HasLocalPlayer();
  if (hasPlayer && screen) {
    const std::string key = PreferencesOf(*screen);
    // Tutorials expect the initial position.
    if (LocalPlayer().Get<QuestManager>().IntroTutorialsCompleted() &&
        (ownerScreen_.empty() || ownerScreen_ == screen->ScreenKey())) {
      size = Preferences::GetFloat(key + "_orthographicSize", size);
      // Testing one key is enough, because OnDisabled writes all three coordinates together.
      if (Preferences::Has(key + "_positionX"))
        position = {Preferences::GetFloat(key + "_positionX"), Preferences::GetFloat(key + "_positionY"),
                    Preferences::GetFloat(key + "_positionZ")};
    }
  } else {
    Logger::Error("error in worldmap input handler enable", Logger::LocalAndRemote,
                  {{"nullLocalPlayer", Name(!hasPlayer)}, {"nullScreen", Name(!screen)}});
  }
  // Saved values are clamped too, since the limits may differ from those in force when they were
  // stored.
  userSetSize_ = std::clamp(size, minZoom_, maxZoom_);
  Camera().SetOrthographicSize(userSetSize_);
  Camera().SetPosition(position);
  CheckBounds();
  moveTo_ = EventManager::Listen<CameraMoveToMessage>([this](const auto& message) { OnCameraMoveTo(message); });
}

void WorldMapInputHandler::OnDisabled() {
  moveTo_.Cancel();
  if (!Services::Has<CameraService>()) return;  // the program is ending
  const ScreenController* screen = CurrentScreen();
  if (screen && (ownerScreen_.empty() || ownerScreen_ == screen->ScreenKey())) {
    const std::string key = PreferencesOf(*screen);
    prevSize_ = Camera().GetOrthographicSize();
    prevPos_ = Camera().GetPosition();
    // Stores the zoom chosen by the player and not the camera's current one, so a zoom that came
    // with a camera message does not become permanent.
    Preferences::SetFloat(key + "_orthographicSize", userSetSize_);
    Preferences::SetFloat(key + "_positionX", prevPos_.x);
    Preferences::SetFloat(key + "_positionY", prevPos_.y);
    Preferences::SetFloat(key + "_positionZ", prevPos_.z);
  }
  Camera().SetOrthographicSize(startSize);
  Camera().SetPosition(startPosition);
}

std::string WorldMapInputHandler::PreferencesOf(const ScreenController& screen) const {
  return preferences_.empty() ? screen.ScreenKey() : preferences_;
}

// --- limits ---

Vec2 WorldMapInputHandler::ViewSize(float size) const {
  const auto width = static_cast<float>(Camera().GetPixelWidth()),
             height = static_cast<float>(Camera().GetPixelHeight());
  // The orthographic size is half the visible height. A size of 300 on 1600 by 900 pixels shows
  // 600 units in height and about 1067 in width.
  return {height > 0 ? 2 * size * width / height : 0, 2 * size};
}

std::pair<Vec3, std::int32_t> WorldMapInputHandler::Fitted(Vec3 position, float size) const {
  std::int32_t edges = 0;
  const auto fit = [&](float& at, float view, float middle, float room, Edge tooLarge, Edge low, Edge high) {
    // The distance the camera may move from the middle. With 2400 units of room and a view of 1000
    // it is 700 to each side. A negative value means that the view is larger than the board, and
    // the camera is centred.
    const float most = (room - view) / 2;
    if (most < 0)
      at = middle, edges |= tooLarge;
    else if (at > middle + most)
      at = middle + most, edges |= high;
    else if (at < middle - most)
      at = middle - most, edges |= low;
  };
  const Vec2 view = ViewSize(size);
  fit(position.x, view.x, boundsCenter_.x, boundsSize_.x, TooWide, Left, Right);
  fit(position.y, view.y, boundsCenter_.y, boundsSize_.y, TooHigh, Bottom, Top);
  return {position, edges};
}

std::int32_t WorldMapInputHandler::CheckBounds() {
  if (!Camera().HasCamera()) return 0;
  const auto [position, edges] = Fitted(Camera().GetPosition(), Camera().GetOrthographicSize());
  if (edges != 0) Camera().SetPosition(position);
  return edges;
}

// --- input ---

void WorldMapInputHandler::ChangeInputMode(Mode mode) {
  // A movement by message cannot be left this way. HandleMoveTo ends it by setting the mode
  // directly.
  if (mode == mode_ || mode_ == Mode::MoveTo) return;
  mode_ = mode;
  Enter(mode);
}

void WorldMapInputHandler::Enter(Mode mode) {
  // Drag and pinch compute each position from this start instead of adding up small steps, so
  // rounding errors do not accumulate.
  startPos_ = Camera().GetPosition();
  wheel_.size = 0;
  if (mode == Mode::Pinch) {
    engine::Touch::DropClicks();
    const auto& fingers = Input::Current().Pointers();
    // Needs two pointers. The callers enter this mode only with at least two fingers down.
    std::copy_n(fingers.begin(), 2, pinchFingers_.begin());
    const Vec2 middle = (pinchFingers_[0].second + pinchFingers_[1].second) * 0.5f;
    Vec3 center = Camera().ScreenToWorldPoint({middle.x, middle.y, 0});
    // Keeps the camera's depth, so the zoom shifts it only within the plane of the board.
    center.z = startPos_.z;
    pinchStartSize_ = Camera().GetOrthographicSize();
    const float steps = pinchStartSize_ - minZoom_;
    // Camera shift per unit of zoom, chosen so that the camera reaches the point between the
    // fingers at minZoom. Starting at size 400 with a minimum of 200 and that point 100 to the
    // right, the step is -0.5, and at size 300 the camera has moved 50 to the right.
    transformPerZoomStep_ = steps > 0 ? (startPos_ - center) * (1 / steps) : Vec3();
    if (const float length = Length(transformPerZoomStep_); length > maxZoomTransformSpeed_)
      transformPerZoomStep_ = transformPerZoomStep_ * (maxZoomTransformSpeed_ / length);
  } else if (mode == Mode::Drag) {
    velocityHistory_.clear();
    panOrigin_ = PointerInViewport();
  } else if (mode == Mode::Glide) {
    decelTime_ = maxDecelTime_;
    // A drag that ended before any velocity was recorded has nothing to glide with, and the
    // average below would divide by zero.
    if (velocityHistory_.empty()) return void(mode_ = Mode::Idle);
    avgVelocity_ = std::accumulate(velocityHistory_.begin(), velocityHistory_.end(), Vec3()) *
                   (decelFactor_ / static_cast<float>(velocityHistory_.size()));
  }
}

void WorldMapInputHandler::OnDragPossible(const PointerEvent&) {
  if ((mode_ == Mode::Idle || mode_ == Mode::Glide) && Input::Current().PointerCount() == 2)
    ChangeInputMode(Mode::Pinch);
}

void WorldMapInputHandler::OnDrag(const PointerEvent&) {
  // Two fingers can also start a drag here. OnStep then switches to the pinch.
  if ((mode_ == Mode::Idle || mode_ == Mode::Glide) && Input::Current().PointerCount() > 0) ChangeInputMode(Mode::Drag);
}

void WorldMapInputHandler::OnWheel(const PointerEvent& event) {
  if (mode_ == Mode::MoveTo || event.scroll.y == 0) return;
  constexpr float perNotch = 0.86f;
  // Further notches build on the pending target, not on the camera's current size. From 400, one
  // notch aims at 344, and a second one right after it at about 296.
  const float from = wheel_.size > 0 ? wheel_.size : Camera().GetOrthographicSize();
  wheel_.size = std::clamp(from * std::pow(perNotch, event.scroll.y), minZoom_, maxZoom_);
  wheel_.pixels = event.pixels;
}

void WorldMapInputHandler::OnStep() {
  const int fingers = Input::Current().PointerCount();
  switch (mode_) {
    case Mode::Idle:
      return HandleWheel();
    case Mode::Pinch:
      // Ends without a glide, because velocities are recorded only while dragging.
      if (fingers == 0) return void(mode_ = Mode::Idle);
      // The change to a drag takes a new origin from the remaining finger, so the map does not
      // jump.
      return fingers == 1 ? ChangeInputMode(Mode::Drag) : HandlePinch();
    case Mode::Drag:
      if (fingers == 0) return ChangeInputMode(Mode::Glide);
      return fingers > 1 ? ChangeInputMode(Mode::Pinch) : HandleDrag();
    case Mode::Glide:
      return HandleGlide();
    case Mode::MoveTo:
      return HandleMoveTo();
  }
}

void WorldMapInputHandler::HandleDrag() {
  // Converts the finger's way from fractions of the display to world units. At a pan speed of 1, a
  // tenth of a view 1000 wide is 100 units, and the camera moves that far the opposite way.
  const Vec2 way = (PointerInViewport() - panOrigin_) * ViewSize(Camera().GetOrthographicSize()) * panSpeed_;
  const Vec3 position = startPos_ - Vec3{way.x, way.y, 0}, before = Camera().GetPosition();
  Camera().SetPosition(position);
  CheckBounds();
  const double frame = engine::Driver::Current().DeltaTime();
  // A frame without duration gives no velocity and would divide by zero.
  if (frame <= 0) return;
  constexpr std::size_t maxHistory = 5;
  velocityHistory_.push_back((position - before) * static_cast<float>(1 / frame));
  // Keeps the last five frames, so the glide follows the end of the gesture and not its whole
  // course.
  if (velocityHistory_.size() > maxHistory) velocityHistory_.pop_front();
}

void WorldMapInputHandler::HandleGlide() {
  const auto frame = static_cast<float>(engine::Driver::Current().DeltaTime());
  decelTime_ -= frame;
  if (decelTime_ < 0) return void(mode_ = Mode::Idle);
  // The speed fades with the square of the remaining time: with 1 second left it is full, with 0.5
  // seconds a quarter.
  Camera().SetPosition(Camera().GetPosition() + avgVelocity_ * (decelTime_ * decelTime_ * frame));
  constexpr float bounce = -0.125f;
  const std::int32_t edges = CheckBounds();
  // At an edge the map rebounds with an eighth of its speed, so 800 becomes -100. In a corner,
  // only the vertical part turns in this frame.
  if (edges & (Top | Bottom))
    avgVelocity_ = {avgVelocity_.x, avgVelocity_.y * bounce, 0};
  else if (edges & (Left | Right))
    avgVelocity_ = {avgVelocity_.x * bounce, avgVelocity_.y, 0};
}

void WorldMapInputHandler::HandlePinch() {
  const auto& fingers = Input::Current().Pointers();
  // Compares the identities of the fingers. Starting over takes new distances, so a different pair
  // of fingers does not make the zoom jump.
  if (fingers[0].first != pinchFingers_[0].first || fingers[1].first != pinchFingers_[1].first)
    return Enter(Mode::Pinch);  // one of three fingers was lifted
  const auto distance = [](const auto& two) {
    const Vec2 way = two[0].second - two[1].second;
    return std::hypot(way.x, way.y);
  };
  const float previous = distance(pinchFingers_), current = distance(fingers);
  std::copy_n(fingers.begin(), 2, pinchFingers_.begin());
  const float dots = engine::Device::Current().dotsPerInch;
  // Spreading the fingers makes the difference negative, so the size shrinks and the map comes
  // closer.
  const float size =
      Camera().GetOrthographicSize() + (previous - current) * (dots / 300) * pinchZoomSpeed_ * dots / 326;
  userSetSize_ = std::clamp(size, minZoom_, maxZoom_);
  Camera().SetOrthographicSize(userSetSize_);
  // Uses the clamped size, so the camera also stops shifting when the zoom reaches its limit.
  Camera().SetPosition(startPos_ + transformPerZoomStep_ * (userSetSize_ - pinchStartSize_));
  CheckBounds();
}

/// Zooms smoothly to the target of the mouse wheel and keeps the point under the pointer in place.
void WorldMapInputHandler::HandleWheel() {
  if (wheel_.size <= 0) return;
  const float before = Camera().GetOrthographicSize(), way = wheel_.size - before;
  // Covers 35 percent of the remaining way per frame: from 400 towards 344 the first step ends at
  // 380.4. With less than 1 left it takes the target itself and clears it, which ends the zoom.
  userSetSize_ = std::abs(way) < 1 ? std::exchange(wheel_.size, 0) : before + way * 0.35f;
  const Vec2 fromMiddle = ToViewport(wheel_.pixels) - Vec2{0.5f, 0.5f};
  // The shift makes up for the change of the view around the pointer. With the pointer a quarter
  // of the width right of the middle and the view shrinking from 1000 to 900, the camera moves 25
  // to the right.
  const Vec2 shift = fromMiddle * (ViewSize(before) - ViewSize(userSetSize_));
  Camera().SetOrthographicSize(userSetSize_);
  Camera().SetPosition(Camera().GetPosition() + Vec3{shift.x, shift.y, 0});
  CheckBounds();
}

// --- camera movements ---

void WorldMapInputHandler::OnCameraMoveTo(const CameraMoveToMessage& message) {
  move_.from = Camera().GetPosition();
  move_.fromSize = Camera().GetOrthographicSize();
  // A size of -1 in the message stands for the zoom the player has chosen.
  move_.toSize = std::clamp(message.zoomSize == -1 ? userSetSize_ : message.zoomSize, minZoom_, maxZoom_);
  // The target is fitted with the final zoom, so CheckBounds does not have to shift the camera at
  // the end.
  move_.to = Fitted({message.point.x, message.point.y, move_.from.z}, move_.toSize).first;
  move_.time = message.time;
  wheel_.size = 0;
  // Sets the mode directly, so a message interrupts a drag, pinch or glide.
  if (std::exchange(mode_, Mode::MoveTo) != Mode::MoveTo) move_.elapsed = 0;
}

void WorldMapInputHandler::HandleMoveTo() {
  move_.elapsed += static_cast<float>(engine::Driver::Current().DeltaTime());
  const auto isThere = [this] {
    return Length(Camera().GetPosition() - move_.to) < 1 && std::abs(Camera().GetOrthographicSize() - move_.toSize) < 1;
  };
  // A time of 0 counts as finished and skips the interpolation, so the camera goes straight to the
  // target below.
  if (const float part = move_.time > 0 ? move_.elapsed / move_.time : 1; part < 1) {
    Camera().SetPosition(Slerp(move_.from, move_.to, part));
    Camera().SetOrthographicSize(std::lerp(move_.fromSize, move_.toSize, part));
  }
  // Ends early once position and zoom are both within 1 unit, then sets the exact values so that
  // no remainder is left.
  if (move_.elapsed >= move_.time || isThere()) {
    Camera().SetPosition(move_.to);
    Camera().SetOrthographicSize(move_.toSize);
    mode_ = Mode::Idle;
  }
  CheckBounds();
}

}  // namespace corvane
