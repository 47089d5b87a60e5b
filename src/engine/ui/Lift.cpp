#include "engine/ui/Lift.h"

#include "engine/ui/Canvas.h"

namespace engine {

namespace {

std::vector<const Lift*> lifts;

}  // namespace

Lift::Lift(SceneObject& object, SceneObject& shade) : object_(&object), shade_(&shade) {
  lifts.push_back(this);
  Canvas::Repaint();
}

Lift::~Lift() {
  std::erase(lifts, this);
  Canvas::Repaint();
}

std::vector<SceneObject*> Lift::Above(const SceneObject& shade) {
  std::vector<SceneObject*> found;
  for (const Lift* lift : lifts)
    if (lift->shade_.Get() == &shade && lift->object_ && lift->object_->ActiveInTree() &&
        !shade.IsInside(*lift->object_))
      found.push_back(lift->object_.Get());
  return found;
}

}  // namespace engine
