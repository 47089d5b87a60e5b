#pragma once

#include <string>

#include "engine/Binding.h"
#include "engine/Routine.h"

namespace engine {
class Text;
}

namespace corvane {

class ToolTipXController;

/// Shows the only tooltip of the user interface above the pressed object.
class ToolTipXManager : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Returns null if there is none.
  static ToolTipXManager* Instance();

  void StateOn(const ToolTipXController& controller);
  void StateOff();

 private:
  static engine::Routine KeepFromClicking();
  engine::Vec2 PlaceAbove(const engine::SceneObject& control, engine::Vec2 size) const;

  engine::Ref<engine::SceneObject> tooltip_;
  engine::Ref<engine::Text> title_;
  engine::Ref<engine::Text> desc_;
  engine::RoutineHandle reading_;
  float widest_ = 0;
};

}  // namespace corvane
