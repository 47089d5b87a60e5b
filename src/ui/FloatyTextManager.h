#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "gamedata/FloatyTextType.h"

namespace corvane {

/// Makes the texts that rise over units, rewards and the map, in a style for each type.
class FloatyTextManager : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  /// In the container, where it begins to rise after the delay; below 0: when its turn comes. Null when there are too
  /// many.
  engine::SceneObject* factory(FloatyTextType type, const std::string& text, float delay,
                               engine::SceneObject& container);
  void clear();

 private:
  struct State;
  std::shared_ptr<State> state_;
};

}  // namespace corvane
