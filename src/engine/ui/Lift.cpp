/*
 * Keeps a list of all living Lift objects, from which Above picks those that belong to a shade.
 * Constructor and destructor maintain the list and request a new picture.
 */
#include "engine/ui/Lift.h"

#include "engine/ui/Canvas.h"

namespace engine {

namespace {

// Does not own its entries. Their order is that of construction, so later lifts end up in front.
std::vector<const Lift*> lifts;

}  // namespace

Lift::Lift(SceneObject& object, SceneObject& shade, bool tappable)
    : object_(&object), shade_(&shade), tappable_(tappable) {
  lifts.push_back(this);
  Canvas::Repaint();
}

Lift::~Lift() {
  std::erase(lifts, this);
  Canvas::Repaint();
}

std::vector<SceneObject*> Lift::Above(const SceneObject& shade, bool onlyTappable) {
  std::vector<SceneObject*> found;
  // An object that contains the shade is left out, because lifting it would include the shade
  // itself.
  for (const Lift* lift : lifts)
    if (lift->shade_.Get() == &shade && lift->object_ && lift->object_->ActiveInTree() &&
        !shade.IsInside(*lift->object_) && (lift->tappable_ || !onlyTappable))
      found.push_back(lift->object_.Get());
  return found;
}

}  // namespace engine
