#pragma once

#include <string>

#include "engine/Binding.h"
#include "engine/Routine.h"

namespace engine {
class Text;
}

namespace corvane {

class ToolTipXController;

/// Holds the one tooltip of the whole user interface, and puts it above what is pressed.
class ToolTipXManager : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Null when the program has none.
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
