#pragma once

#include "engine/ui/Control.h"

namespace engine {

/// A switch that changes with each tap.
class Toggle : public Control, public ClickListener {
 public:
  void Bind(Binding& bind) override;
  void OnCreated() override;

  Callbacks<bool> onChanged;
  bool IsOn() const { return on_; }
  void SetOn(bool on, bool tell = true);
  /// Sets the part that is only visible while it is on.
  void SetCheck(SceneObject* check);

  void OnPointerClick(const PointerEvent& event) override;

 private:
  void Show();
  bool on_ = false;
  Ref<SceneObject> check_;
};

}  // namespace engine
