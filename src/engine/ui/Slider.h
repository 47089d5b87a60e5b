#pragma once

#include "engine/ui/Control.h"

namespace engine {

/// A value within a range, set by dragging or shown as a bar.
class Slider : public Control, public DragListener {
 public:
  void Bind(Binding& bind) override;
  void OnCreated() override;

  Callbacks<float> onChanged;
  float Value() const { return value_; }
  void SetValue(float value, bool tell = true);
  float Minimum() const { return minimum_; }
  float Maximum() const { return maximum_; }
  void SetRange(float minimum, float maximum);
  void SetWholeNumbers(bool whole);
  /// A read-only slider is a progress bar.
  void SetReadOnly(bool readOnly) { readOnly_ = readOnly; }
  /// Sets the part that reaches up to the value and the part at the value. Both may be null.
  void SetParts(SceneObject* fill, SceneObject* handle);

  bool HearsPointers() const override { return !readOnly_; }
  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;

 private:
  void Show();
  void MoveTo(const PointerEvent& event);
  float value_ = 0;
  float minimum_ = 0;
  float maximum_ = 1;
  bool whole_ = false;
  bool vertical_ = false;
  bool readOnly_ = false;
  Ref<SceneObject> fill_;
  Ref<SceneObject> handle_;
};

}  // namespace engine
