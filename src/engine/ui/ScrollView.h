#pragma once

#include "engine/Callbacks.h"
#include "engine/ui/Element.h"
#include "engine/ui/Pointer.h"

namespace engine {

/// Shows a part of a larger content that the player can drag. The content is below the view's object or below a
/// viewport there. It is clipped like by a mask, or only above and below if "cutsSides" is false.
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

  /// (0, 0) is the lower left end of the content, (1, 1) the upper right one. If the content fits, x is 0 and y is 1.
  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(Vec2 position);

  /// The distance of the content's upper left corner outside the view, to the left and up.
  Vec2 Scrolled() const;
  /// The difference between the sizes of content and view, at least 0.
  Vec2 Hidden() const;
  /// Stops any movement and scrolls to this distance, within the content.
  void ScrollTo(Vec2 distance);

  Vec2 Velocity() const { return velocity_; }  ///< of the content, in units per second
  void SetVelocity(Vec2 velocity) { velocity_ = velocity; }
  void Stop() { velocity_ = {}; }
  /// True while the player drags the content or turns the mouse wheel.
  bool Dragging() const { return dragging_ || wheeled_; }

  Callbacks<Vec2> onMoved;  ///< called with the normalised position

  bool TakesDrag(Vec2 way) const override;
  void OnDragPossible(const PointerEvent& event) override;
  void OnDragBegin(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnd(const PointerEvent& event) override;
  void OnWheel(const PointerEvent& event) override;

 private:
  Vec2 Window() const;                 ///< size of the visible area
  Vec2 Correction(Vec2 corner) const;  ///< distance back into the bounds for the content's lower left corner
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
  Vec2 before_;   // position of the content in the last step
  Vec2 grabbed_;  // position relative to the finger at the start of the drag
  Vec2 told_{-1, -1};
  bool dragging_ = false;
  bool wheeled_ = false;
};

}  // namespace engine
