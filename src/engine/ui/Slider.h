#pragma once

#include "engine/ui/Control.h"

namespace engine {

/// A value between two, set by dragging or shown as a bar. Its parts are stretched and moved to fit the value.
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
  /// Only shows the value: a bar.
  void SetReadOnly(bool readOnly) { readOnly_ = readOnly; }
  /// What reaches up to the value, and what stands there. Each may be null.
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
