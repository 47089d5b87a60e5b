#pragma once

#include "engine/Callbacks.h"
#include "engine/ui/Element.h"
#include "engine/ui/Pointer.h"

namespace engine {

/// Shows a part of a larger content, which the player drags. The content lies beneath the view's object (or beneath a
/// viewport there), and is cut off at its box like by a mask; with "cutsSides" false only above and below.
class ScrollView : public Element, public DragListener, public WheelListener {
 public:
  enum class Movement : std::uint8_t { Elastic, Clamped, Unrestricted };

  void Bind(Binding& bind) override;
  void OnLateStep() override;
  void OnDisabled() override;
  void Enter(Surroundings& surroundings, Rect pixels) const override;

  SceneObject* Content() const { return content_.Get(); }
  void SetContent(SceneObject* content);

  bool Horizontal() const { return horizontal_; }
  bool Vertical() const { return vertical_; }
  void SetAxes(bool horizontal, bool vertical);
  bool CutsSides() const { return cutsSides_; }
  void SetMovement(Movement movement) { movement_ = movement; }

  /// (0, 0) shows the lower left end of the content, (1, 1) the upper right one. An axis along which all of the content
  /// fits reads 0 horizontally and 1 vertically.
  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(Vec2 position);

  /// How far the upper left corner of the content lies outside the view, to the left and up.
  Vec2 Scrolled() const;
  /// How much larger the content is than what shows of it, at least nothing.
  Vec2 Hidden() const;
  /// Stops there, or as near as the ends of the content allow.
  void ScrollTo(Vec2 distance);

  Vec2 Velocity() const { return velocity_; }  ///< of the content, in units a second
  void SetVelocity(Vec2 velocity) { velocity_ = velocity; }
  void Stop() { velocity_ = {}; }
  /// Whether the player moves it: drags it, or turned the wheel in this step.
  bool Dragging() const { return dragging_ || wheeled_; }

  Callbacks<Vec2> onMoved;  ///< with the normalised position

  bool TakesDrag(Vec2 way) const override;
  void OnDragPossible(const PointerEvent& event) override;
  void OnDragBegin(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnd(const PointerEvent& event) override;
  void OnWheel(const PointerEvent& event) override;

 private:
  Vec2 Window() const;                 ///< size of what the content shows through
  Vec2 Correction(Vec2 corner) const;  ///< the way back into bounds for the content's lower left corner
  Vec2 Corner() const;
  Vec2 Position() const;
  void MoveContent(Vec2 way);
  void Tell();

  Ref<SceneObject> content_;
  bool horizontal_ = false;
  bool vertical_ = true;
  bool cutsSides_ = true;
  Movement movement_ = Movement::Elastic;
  Vec2 velocity_;
  Vec2 before_;   // the content's position a step ago
  Vec2 grabbed_;  // and as seen from the finger, when the drag began
  Vec2 told_{-1, -1};
  bool dragging_ = false;
  bool wheeled_ = false;
};

}  // namespace engine
