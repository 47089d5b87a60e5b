#pragma once

#include "engine/ui/Control.h"

namespace engine {

/// On or off; a tap changes it.
class Toggle : public Control, public ClickListener {
 public:
  void Bind(Binding& bind) override;
  void OnCreated() override;

  Callbacks<bool> onChanged;
  bool IsOn() const { return on_; }
  void SetOn(bool on, bool tell = true);
  /// What shows only while it is on.
  void SetCheck(SceneObject* check);

  void OnPointerClick(const PointerEvent& event) override;

 private:
  void Show();
  bool on_ = false;
  Ref<SceneObject> check_;
};

}  // namespace engine
