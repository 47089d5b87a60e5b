/*
 * Restarts tween animations on its object when it is pressed or when asked by id. Animations are
 * looked up among the object's components at each use, and if an id has none, those of the
 * template are copied over.
 */
#include "ui/controls/TweenAdditions.h"

#include "foundation/Random.h"

namespace corvane {

void TweenAdditions::Bind(engine::Binding& bind) {
  bind("animTemplate", animTemplate_);
  bind.Value("buttonDownAnimID", buttonDownAnimID_);
  bind.Value("buttonUpAnimID", buttonUpAnimID_);
}

void TweenAdditions::OnCreated() {
  // An empty id means that no animation is wanted, so it does not cause a copy.
  const auto missing = [this](const std::string& id) { return !id.empty() && Find(id).empty(); };
  if (missing(buttonDownAnimID_) || missing(buttonUpAnimID_)) CloneAnimsFromTemplate();
}

std::vector<engine::TweenAnimation*> TweenAdditions::Find(std::string_view animID) const {
  std::vector<engine::TweenAnimation*> found;
  for (engine::Component* component : Object().Components())
    if (auto* animation = dynamic_cast<engine::TweenAnimation*>(component); animation && animation->Id() == animID)
      found.push_back(animation);
  return found;
}

void TweenAdditions::CloneAnimsFromTemplate() {
  if (!animTemplate_.HasTemplate()) return;
  // The copy serves only as a source. Its animations are copied to this object, where Find can see
  // them, and then it is destroyed.
  engine::SceneObject& copy = animTemplate_.Copy(&Object()).Object();
  for (engine::Component* component : copy.Components())
    if (auto* animation = dynamic_cast<engine::TweenAnimation*>(component)) animation->CopyTo(Object());
  copy.Destroy();
}

void TweenAdditions::OnPointerDown(const engine::PointerEvent&) {
  // A release animation that is still running is brought to its end first, so that it does not
  // compete with the press animation.
  for (engine::TweenAnimation* up : Find(buttonUpAnimID_))
    if (up->GetTween().Playing()) up->GetTween().Complete();
  for (engine::TweenAnimation* down : Find(buttonDownAnimID_)) down->GetTween().Restart();
}

void TweenAdditions::DOXGoToRandomPosForAnimID(std::string_view animID) {
  const auto found = Find(animID);
  if (found.empty()) return;
  // A draw of 250 gives 0.25, which places an animation of 2 seconds at 0.5. Only the first
  // animation with the id is moved.
  const float part = static_cast<float>(Random::Between(0, 1000)) / 1000;
  found.front()->GetTween().GoTo(found.front()->Duration() * part);
}

void TweenAdditions::DOXPlayAnimTemplateByID(std::string_view animID) {
  if (!animTemplate_.HasTemplate()) return;
  if (Find(animID).empty()) CloneAnimsFromTemplate();
  for (engine::TweenAnimation* animation : Find(animID)) animation->GetTween().Restart();
}

}  // namespace corvane
