/*
 * Turns raw input events into calls on the listener components of scene objects. TakeEvents drains
 * the input queue and Handle takes each event: keys and text go to registered callbacks, while
 * pointer events find the object under the pointer, update its hover list and go on to Down, Move,
 * Up or the wheel listeners. A Finger remembers between events which objects took the press, click
 * and drag. All of this lives in one State that exists from Start to Stop. The test helpers at the
 * end queue such events and step the driver, so they take the same path as a player's input.
 */
#include "engine/ui/Touch.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "foundation/Logger.h"

namespace engine {

namespace {

constexpr float Tremble = 10;  // units that a pointer can move before it starts a drag

// Collects references before anything is called, so a listener that adds or removes components
// does not disturb the loop in Tell.
template <class Listener>
std::vector<Ref<Component>> ListenersOn(const SceneObject& object) {
  std::vector<Ref<Component>> found;
  for (const auto& component : Layout::ComponentsOf(object))
    if (HearsPointers(*component) && dynamic_cast<Listener*>(component.get())) found.emplace_back(component.get());
  return found;
}

/// Returns the first object with such a listener, from the object upward.
template <class Listener>
SceneObject* Nearest(SceneObject* object) {
  while (object && ListenersOn<Listener>(*object).empty()) object = object->Parent();
  return object;
}

// Calls every matching listener on one object, each under its own guard. An empty reference is
// accepted and does nothing, so callers need not check whether a target was found or still exists.
template <class Listener, class Action>
void Tell(const Ref<SceneObject>& object, Action action) {
  if (!object) return;
  // The references are tested again just before use because an earlier listener may have destroyed
  // a later one.
  for (const Ref<Component>& component : ListenersOn<Listener>(*object))
    if (component) corvane::Logger::Guard([&] { action(dynamic_cast<Listener&>(*component)); });
}

// The press, click and drag targets are searched separately and may differ: a button inside a
// scrolling list can take the press and the click while the list takes the drag.
struct Finger {
  Vec2 start, last;  // in pixels
  int order = 0;     // higher for fingers that touched the display later
  bool down = false;
  bool dragging = false;
  Ref<SceneObject> press{}, click{}, drag{};
  std::vector<Ref<SceneObject>> hovered{};  // from the touched object upward
};

// Holds callbacks weakly. The hold returned by Add is the owner, so dropping it unregisters the
// callback.
template <class Callback>
class Askers {
 public:
  StepHold Add(Callback callback) {
    auto held = std::make_shared<Callback>(std::move(callback));
    held_.push_back(held);
    return held;
  }
  /// Calls the latest callback first, until one returns true.
  template <class... Args>
  bool Ask(const Args&... args) {
    std::erase_if(held_, [](const auto& weak) { return weak.expired(); });
    // Works on a copy because a callback may add another one while the loop runs. A callback
    // dropped meanwhile fails to lock and is skipped.
    const auto asked = held_;
    for (auto weak = asked.rbegin(); weak != asked.rend(); ++weak) {
      bool done = false;
      if (const auto callback = weak->lock()) corvane::Logger::Guard([&] { done = (*callback)(args...); });
      if (done) return true;
    }
    return false;
  }

 private:
  std::vector<std::weak_ptr<Callback>> held_;
};

struct State {
  std::map<int, Finger> fingers;
  int touches = 0;
  Ref<SceneObject> focused;
  Askers<std::function<bool()>> back;
  Askers<std::function<bool(const InputEvent&)>> keys;
};
std::unique_ptr<State> state;

// Converts pixels to the units of the first canvas found among the touched, pressed and dragged
// objects, so a drag that leaves every object keeps its scale. At 2 pixels per unit, a move of 30
// pixels gives a delta of 15. It must run before Handle updates the finger's last position, or the
// delta would be zero.
PointerEvent Event(const InputEvent& input, const Finger& finger, SceneObject* over) {
  const Canvas* canvas = nullptr;
  for (SceneObject* object : {over, finger.press.Get(), finger.drag.Get()})
    if (object && !canvas) canvas = Canvas::Of(*object);
  const float units = canvas ? 1 / canvas->PixelsPerUnit() : 1;
  return {.pointer = input.pointer,
          .pixels = input.position,
          .position = input.position * units,
          .delta = (input.position - finger.last) * units,
          .pressed = finger.start * units,
          .scroll = input.scroll,
          .over = over};
}

// Compares the old and new chains of ancestors and tells only the difference. Moving from one
// button to its neighbour in the same panel exits the first and enters the second, while the panel
// hears nothing. Exits come before enters.
void Hover(Finger& finger, SceneObject* over, const PointerEvent& event) {
  std::vector<Ref<SceneObject>> now;
  for (SceneObject* object = over; object; object = object->Parent()) now.emplace_back(object);
  const auto before = std::exchange(finger.hovered, now);
  const auto in = [](const auto& list, const auto& object) {
    return std::find(list.begin(), list.end(), object) != list.end();
  };
  for (const auto& object : before)
    if (!in(now, object)) Tell<HoverListener>(object, [&](HoverListener& listener) { listener.OnPointerExit(event); });
  for (const auto& object : now)
    if (!in(before, object))
      Tell<HoverListener>(object, [&](HoverListener& listener) { listener.OnPointerEnter(event); });
}

void Down(Finger& finger, SceneObject* over, const PointerEvent& event) {
  // Touches are numbered upward so that TakeOver can tell which finger came later.
  finger.order = ++state->touches;
  finger.down = true;
  finger.dragging = false;
  finger.press = Nearest<PressListener>(over);
  finger.click = Nearest<ClickListener>(over);
  finger.drag = Nearest<DragListener>(over);
  // If nothing under the pointer takes focus, this passes null and so removes the focus.
  Touch::Focus(Nearest<FocusListener>(over));
  Tell<PressListener>(finger.press, [&](PressListener& listener) { listener.OnPointerDown(event); });
  Tell<DragListener>(finger.drag, [&](DragListener& listener) { listener.OnDragPossible(event); });
}

/// Returns the first object whose listeners accept a drag in this direction, from the object upward, or the object
/// itself.
SceneObject* DragTaker(const Ref<SceneObject>& from, Vec2 way) {
  for (SceneObject* at = from.Get(); at; at = Nearest<DragListener>(at->Parent())) {
    const auto listeners = ListenersOn<DragListener>(*at);
    const auto takes = [way](const auto& listener) { return dynamic_cast<DragListener&>(*listener).TakesDrag(way); };
    // All drag listeners on an object must accept the direction; one refusal passes the drag on to
    // the next ancestor with such listeners.
    if (std::all_of(listeners.begin(), listeners.end(), takes)) return at;
  }
  return from.Get();
}

/// Lets only the latest finger drag an object, which would otherwise jump to and fro between two fingers. Earlier ones
/// may be a resting thumb.
void TakeOver(Finger& finger, const PointerEvent& event) {
  for (auto& [pointer, other] : state->fingers) {
    if (&other == &finger || !other.dragging || other.drag != finger.drag.Get()) continue;
    // A later finger already drags this object, so this one gives up its own drag instead.
    if (other.order > finger.order) return void(finger.drag = nullptr);
    // The reference is cleared before the call, so the earlier finger sends no further drag events
    // and no second end when it is lifted.
    Tell<DragListener>(std::exchange(other.drag, nullptr), [&](DragListener& listener) { listener.OnDragEnd(event); });
  }
}

void Move(Finger& finger, PointerEvent event) {
  if (!finger.down || !finger.drag) return;
  const Vec2 way = event.position - event.pressed;
  // The distance is measured from the press, not from the last event. A way of (6, 8) is exactly
  // 10 units and does not start a drag; (6, 9) is about 10.8 and does.
  if (!finger.dragging && std::hypot(way.x, way.y) > Tremble) {
    finger.drag = DragTaker(finger.drag, way);
    finger.dragging = true;
    // Once a drag has begun, the release must not count as a click.
    finger.click = nullptr;
    // A pressed object other than the dragged one gets a cancelled release now and none later. If
    // both are the same, it stays pressed until the finger is lifted.
    if (finger.press != finger.drag.Get()) {
      event.cancelled = true;
      Tell<PressListener>(std::exchange(finger.press, nullptr),
                          [&](PressListener& listener) { listener.OnPointerUp(event); });
      event.cancelled = false;
    }
    // Must come before OnDragBegin, so that the object hears the end of the old drag first. It may
    // also clear this finger's drag, and then the calls below do nothing.
    TakeOver(finger, event);
    Tell<DragListener>(finger.drag, [&](DragListener& listener) { listener.OnDragBegin(event); });
  }
  if (finger.dragging) Tell<DragListener>(finger.drag, [&](DragListener& listener) { listener.OnDrag(event); });
}

void Up(Finger& finger, SceneObject* over, const PointerEvent& event) {
  // The finger is reset before any listener runs, so callbacks already see it as released. Only
  // its positions and hover list are kept.
  const Finger was = std::exchange(finger, {.start = finger.start, .last = finger.last, .hovered = finger.hovered});
  Tell<PressListener>(was.press, [&](PressListener& listener) { listener.OnPointerUp(event); });
  // A click needs the release to lead to the same click target as the press. The exact child under
  // the pointer may differ, such as the label and the edge of one button.
  if (!event.cancelled && was.click && Nearest<ClickListener>(over) == was.click.Get())
    Tell<ClickListener>(was.click, [&](ClickListener& listener) { listener.OnPointerClick(event); });
  if (was.dragging) Tell<DragListener>(was.drag, [&](DragListener& listener) { listener.OnDragEnd(event); });
}

void Handle(const InputEvent& input) {
  using enum InputEvent::Kind;
  if (input.kind == KeyDown || input.kind == KeyUp || input.kind == Text) {
    // The back callbacks are asked only if no key callback has claimed the event, and only when
    // the key goes down.
    if (!state->keys.Ask(input) && input.kind == KeyDown && input.key == Key::Back) state->back.Ask();
    return;
  }
  Finger& finger = state->fingers[input.pointer];
  // Setting both positions gives the press a delta of zero, wherever the pointer was before.
  if (input.kind == PointerDown) finger.start = finger.last = input.position;
  SceneObject* over = Canvas::ObjectAt(input.position);
  PointerEvent event = Event(input, finger, over);
  event.cancelled = input.kind == PointerCancel;
  finger.last = input.position;
  Hover(finger, over, event);
  switch (input.kind) {
    case PointerDown:
      return Down(finger, over, event);
    case PointerMove:
      return Move(finger, event);
    case Wheel:
      return Tell<WheelListener>(Nearest<WheelListener>(over),
                                 [&](WheelListener& listener) { listener.OnWheel(event); });
    default:
      // Releases and cancels both end here; Up tells them apart by event.cancelled.
      Up(finger, over, event);
      // The mouse still points somewhere after a release, a finger does not.
      if (input.pointer != 0) Hover(finger, nullptr, event), state->fingers.erase(input.pointer);
  }
}

/// Returns a position in pixels at which pointers reach the object itself, or nothing if it is covered.
std::optional<Vec2> Reach(SceneObject& object) {
  const Canvas* canvas = Canvas::Of(object);
  if (!canvas || !object.ActiveInTree()) return std::nullopt;
  const Vec2 center = canvas->ToPixels(object.CanvasRect().Center());
  // Finds the nearest ancestor that listens to pointers. Comparing these instead of the objects
  // themselves lets a label on top of its button count as the button.
  const auto receiver = [](SceneObject* from) {
    for (SceneObject* at = from; at; at = at->Parent())
      for (const auto& component : Layout::ComponentsOf(*at))
        if (IsPointerListener(*component)) return at;
    return from;
  };
  SceneObject* met = Canvas::ObjectAt(center);
  return met && receiver(met) == receiver(&object) ? std::optional(center) : std::nullopt;
}

// Steps once per event, so that each one is handled before the next is queued.
void Send(InputEvent event) {
  Input::Current().Add(std::move(event));
  Driver::Current().Step();
}

}  // namespace

void Touch::Start() { state = std::make_unique<State>(); }
void Touch::Stop() { state = nullptr; }

void Touch::TakeEvents() {
  for (const InputEvent& event : Input::Current().Take()) Handle(event);
}

SceneObject* Touch::Focused() { return state ? state->focused.Get() : nullptr; }

void Touch::Focus(SceneObject* object) {
  if (!state || state->focused == object) return;
  // The new focus is stored before OnFocusLost runs, so Focused already returns it there.
  const Ref<SceneObject> before = std::exchange(state->focused, object);
  Tell<FocusListener>(before, [](FocusListener& listener) { listener.OnFocusLost(); });
  // A callback may have moved the focus.
  if (state->focused == object)
    Tell<FocusListener>(state->focused, [](FocusListener& listener) { listener.OnFocus(); });
}

int Touch::Count() {
  return state ? static_cast<int>(std::ranges::count_if(state->fingers, [](const auto& f) { return f.second.down; }))
               : 0;
}

void Touch::DropClicks() {
  if (!state) return;
  // Presses and drags go on; only the click at the release is dropped.
  for (auto& [pointer, finger] : state->fingers) finger.click = nullptr;
}

StepHold Touch::OnBackKey(std::function<bool()> callback) { return state->back.Add(std::move(callback)); }

StepHold Touch::OnKey(std::function<bool(const InputEvent&)> callback) { return state->keys.Add(std::move(callback)); }

bool Touch::ClickOn(SceneObject& object) {
  const std::optional<Vec2> at = Reach(object);
  if (!at) return false;
  Send({.kind = InputEvent::Kind::PointerDown, .position = *at});
  Send({.kind = InputEvent::Kind::PointerUp, .position = *at});
  return true;
}

bool Touch::Hold(SceneObject& object) {
  const std::optional<Vec2> at = Reach(object);
  if (!at) return false;
  Send({.kind = InputEvent::Kind::PointerDown, .position = *at});
  Driver::Current().RunFor(1);
  Send({.kind = InputEvent::Kind::PointerUp, .position = *at});
  return true;
}

bool Touch::DragFrom(SceneObject& object, Vec2 way, int steps) {
  const std::optional<Vec2> from = Reach(object);
  if (!from) return false;
  const Vec2 pixels = Canvas::Of(object)->ToPixels(way);
  Send({.kind = InputEvent::Kind::PointerDown, .position = *from});
  // Moves in equal parts: with 5 steps, a way of 100 pixels passes 20, 40, 60, 80 and 100.
  for (int i = 1; i <= steps; ++i)
    Send({.kind = InputEvent::Kind::PointerMove,
          .position = *from + pixels * (static_cast<float>(i) / static_cast<float>(steps))});
  Send({.kind = InputEvent::Kind::PointerUp, .position = *from + pixels});
  return true;
}

void Touch::Type(std::string_view text) { Send({.kind = InputEvent::Kind::Text, .text = std::string(text)}); }

void Touch::Press(Key key) {
  Send({.kind = InputEvent::Kind::KeyDown, .key = key});
  Send({.kind = InputEvent::Kind::KeyUp, .key = key});
}

}  // namespace engine
