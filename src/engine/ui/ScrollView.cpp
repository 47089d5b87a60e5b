/*
 * Moves a content object within a window by finger, mouse wheel or code, and lets it roll on and
 * spring back. The handlers and ScrollTo move the content at once, while OnLateStep measures the
 * velocity during a drag and otherwise applies it through Glide. The bounds are all worked out in
 * Correction from the content's lower left corner, but moves are made through its position. The
 * field before_ links the steps: it holds the position from which the next velocity is measured.
 */
#include "engine/ui/ScrollView.h"

#include "engine/Binding.h"
#include "engine/Driver.h"
#include "engine/ui/Touch.h"

namespace engine {

namespace {

constexpr std::pair<ScrollView::Movement, std::string_view> movements[] = {
    {ScrollView::Movement::Elastic, "elastic"},
    {ScrollView::Movement::Clamped, "clamped"},
    {ScrollView::Movement::Unrestricted, "unrestricted"}};

constexpr float WheelStep = 80;        // units per notch
constexpr float Rolling = 100;         // units per second; above this speed a tap only stops the list
constexpr float Slowing = 0.135f;      // fraction of the velocity left after one second
constexpr float SpringStiffness = 12;  // strength of the way back into the bounds, per second

/// The content follows the finger less, the further it is outside its bounds.
float Stretched(float beyond, float window) {
  if (window <= 0) return 0;
  // The result approaches the window's size but does not reach it, however far the finger goes.
  return std::copysign((1 - 1 / (std::abs(beyond) * 0.55f / window + 1)) * window, beyond);
}

/// Moves one axis without a finger for one step.
void Glide(float& position, float& velocity, float correction, ScrollView::Movement movement, float seconds) {
  if (movement == ScrollView::Movement::Elastic && correction != 0) {
    // A spring with critical damping, which returns quickly without swinging. At rest and 10 units
    // outside, the acceleration is 10 * 12 * 12 = 1440 units per second squared.
    velocity += (correction * SpringStiffness * SpringStiffness - velocity * 2 * SpringStiffness) * seconds;
    // Ends the approach, which would otherwise go on in ever smaller steps.
    if (std::abs(correction) < 0.5f && std::abs(velocity) < 20) velocity = 0, position += correction;
  } else {
    // The power makes the slowing independent of the frame rate: 1000 units per second become 135
    // after one second, whatever the steps.
    velocity *= std::pow(Slowing, seconds);
    if (std::abs(velocity) < 5) velocity = 0;
  }
  position += velocity * seconds;
}

}  // namespace

void ScrollView::Bind(Binding& bind) {
  bind("content", content_, Need::Optional);
  bind.Value("horizontal", horizontal_, horizontal_);
  bind.Value("vertical", vertical_, vertical_);
  bind.Value("cutsSides", cutsSides_, cutsSides_);
  bind.Value("movement", movement_, movement_, movements);
}

void ScrollView::OnDisabled() {
  dragging_ = false;
  velocity_ = {};
}

void ScrollView::Enter(Surroundings& surroundings, Rect pixels) const {
  Rect& clip = surroundings.clip;
  // Without cutsSides, the sides of the surrounding clip stay and only top and bottom are
  // narrowed.
  clip = clip.Intersected(cutsSides_ ? pixels : Rect{clip.x, pixels.y, clip.width, pixels.height});
}

void ScrollView::SetContent(SceneObject* content) { content_ = content; }

void ScrollView::SetAxes(bool horizontal, bool vertical) {
  horizontal_ = horizontal;
  vertical_ = vertical;
}

// The parent may be a viewport smaller than the view. Like the other private helpers for geometry,
// this needs a content, so callers check for it first.
Vec2 ScrollView::Window() const { return content_->Parent() ? content_->Parent()->Size() : Object().Size(); }

Vec2 ScrollView::Corner() const {
  // The rectangle is only current after the layout has been brought up to date.
  Layout::Ensure(*content_);
  const Rect& where = Layout::Where(*content_);
  return {where.x, where.y};
}

Vec2 ScrollView::Hidden() const {
  const Vec2 hidden = content_->Size() - Window();
  return {std::max(hidden.x, 0.0f), std::max(hidden.y, 0.0f)};
}

// With a window 300 high and content of 1000, y may run from -700, where the top is visible, to 0,
// where the bottom is. A corner at -750 gives 50. Content of 200 has the single valid place 100,
// where its top touches that of the window.
Vec2 ScrollView::Correction(Vec2 corner) const {
  const Vec2 window = Window(), hidden = Hidden();
  // Content that fits is at the top left.
  const float lowest = hidden.y > 0 ? -hidden.y : window.y - content_->Size().y;
  const float highest = hidden.y > 0 ? 0 : lowest;
  return {horizontal_ ? std::clamp(corner.x, -hidden.x, 0.0f) - corner.x : 0,
          vertical_ ? std::clamp(corner.y, lowest, highest) - corner.y : 0};
}

/// The pivot stays at the same place when the content grows, unlike the corners.
Vec2 ScrollView::Position() const { return content_->GetPlace().position; }

void ScrollView::MoveContent(Vec2 way) {
  if (way != Vec2{}) content_->SetPosition(Position() + way);
}

Vec2 ScrollView::NormalizedPosition() const {
  if (!content_) return {0, 1};
  const Vec2 corner = Corner(), hidden = Hidden();
  return {hidden.x > 0 ? -corner.x / hidden.x : 0, hidden.y > 0 ? -corner.y / hidden.y : 1};
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
  if (!content_) return;
  const Vec2 hidden = Hidden(), corner = Corner();
  const Vec2 fitting = corner + Correction(corner);
  // An axis on which the content fits ignores the wanted value and goes to its only valid place.
  MoveContent({horizontal_ ? (hidden.x > 0 ? -position.x * hidden.x : fitting.x) - corner.x : 0,
               vertical_ ? (hidden.y > 0 ? -position.y * hidden.y : fitting.y) - corner.y : 0});
  // Otherwise a drag in progress would take this jump for a fast movement of the finger.
  before_ = Position();
  velocity_ = {};
}

Vec2 ScrollView::Scrolled() const {
  if (!content_) return {};
  const Vec2 corner = Corner();
  return {-corner.x, corner.y + content_->Size().y - Window().y};
}

void ScrollView::ScrollTo(Vec2 distance) {
  if (!content_) return;
  const Vec2 way = Scrolled() - distance;
  // The corner rises as the view scrolls down, hence the changed sign of y. In the example at
  // Correction, a distance of 200 from the top moves the corner from -700 to -500.
  const Vec2 wanted = Corner() + Vec2{horizontal_ ? way.x : 0, vertical_ ? -way.y : 0};
  MoveContent(wanted + Correction(wanted) - Corner());
  before_ = Position();
  velocity_ = {};
}

void ScrollView::OnLateStep() {
  // A turn of the wheel therefore counts as dragging only until the next late step.
  wheeled_ = false;
  if (!content_) return;
  const float seconds = static_cast<float>(Driver::Current().UnscaledDeltaTime());
  if (dragging_) {
    // Blends the measured speed in gradually, so that one uneven step does not decide the throw: a
    // step of 0.02 seconds has a weight of 0.2.
    velocity_ = Lerp(velocity_, (Position() - before_) * (1 / seconds), std::min(1.0f, seconds * 10));
  } else {
    const Vec2 corner = Corner();
    const Vec2 correction = movement_ == Movement::Unrestricted ? Vec2{} : Correction(corner);
    if (velocity_ != Vec2{} || correction != Vec2{}) {
      Vec2 next = corner;
      Glide(next.x, velocity_.x, correction.x, movement_, seconds);
      Glide(next.y, velocity_.y, correction.y, movement_, seconds);
      if (movement_ == Movement::Clamped) {
        const Vec2 back = Correction(next);
        if (back.x != 0) velocity_.x = 0;
        if (back.y != 0) velocity_.y = 0;
        next += back;
      }
      MoveContent(next - corner);
    }
  }
  before_ = Position();
  Tell();
}

void ScrollView::Tell() {
  if (onMoved.Empty()) return;
  const Vec2 position = NormalizedPosition();
  // The new value is stored before the call, so that a callback that leads back here does not
  // report the same position again.
  if (std::exchange(told_, position) != position) onMoved(position);
}

bool ScrollView::TakesDrag(Vec2 way) const {
  // A view that scrolls on both axes takes every drag. A vertical one takes the way (3, 10) but
  // leaves (10, 3) to a listener above; equal parts count as vertical.
  return horizontal_ == vertical_ || horizontal_ == (std::abs(way.x) > std::abs(way.y));
}

void ScrollView::OnDragPossible(const PointerEvent&) {
  // Has to look at the velocity before it is cleared below.
  if (std::hypot(velocity_.x, velocity_.y) > Rolling) Touch::DropClicks();  // the tap was meant to stop the movement
  velocity_ = {};
}

void ScrollView::OnDragBegin(const PointerEvent& event) {
  if (!content_) return;
  dragging_ = true;
  // Start at the current position of the finger, so that the content does not jump.
  grabbed_ = Position() - event.position;
}

void ScrollView::OnDrag(const PointerEvent& event) {
  if (!dragging_ || !content_) return;
  // Worked out from the start of the drag and not from the last event, so that the content is back
  // in its place under the finger when the finger returns.
  Vec2 way = grabbed_ + event.position - Position();
  if (!horizontal_) way.x = 0;
  if (!vertical_) way.y = 0;
  if (movement_ != Movement::Unrestricted) {
    const Vec2 back = Correction(Corner() + way), window = Window();
    // First puts the content on the bound, then the elastic movement lets it out again by a
    // smaller amount. With a window of 300, a finger 100 units too far moves the content about 46
    // beyond the bound.
    way += back;
    if (movement_ == Movement::Elastic) way += Vec2{-Stretched(back.x, window.x), -Stretched(back.y, window.y)};
  }
  MoveContent(way);
}

// The velocity is kept, so the content rolls on from the next late step.
void ScrollView::OnDragEnd(const PointerEvent&) { dragging_ = false; }

void ScrollView::OnWheel(const PointerEvent& event) {
  if (!content_) return;
  velocity_ = {};
  wheeled_ = true;
  Vec2 way{-event.scroll.x * WheelStep, -event.scroll.y * WheelStep};
  // A view that scrolls only sideways also obeys an ordinary wheel: one notch down moves the
  // content 80 units to the left.
  if (!vertical_ && way.x == 0) way.x = -way.y;
  way = {horizontal_ ? way.x : 0, vertical_ ? way.y : 0};
  // The wheel stops at the bounds for every kind of movement, even the unrestricted one.
  MoveContent(way + Correction(Corner() + way));
}

}  // namespace engine
