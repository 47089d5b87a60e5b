#include "engine/scene/Scene.h"

#include "engine/ui/Layout.h"
#include "foundation/Logger.h"

namespace engine {
namespace {

Scene* current = nullptr;

void Call(Component& component, void (Component::*hook)(), const char* name) {
  try {
    (component.*hook)();
  } catch (...) {
    corvane::Logger::Unhandled(std::string(name) + " of " + corvane::TypeName(typeid(component)) + " on " +
                               component.Object().Path());
  }
}

std::size_t Depth(const SceneObject* object) {
  std::size_t depth = 0;
  while ((object = object->Parent())) ++depth;
  return depth;
}

}  // namespace

struct Scene::State {
  // Components to step, parents before children, with a separate list for late steps. Disabled ones stay until the next
  // sorting, because a loop may be running.
  std::vector<Component*> steppers[2];
  bool outOfOrder = false;
  std::vector<Component*> toStart;
  // Destroyed objects whose functions may still be running.
  std::vector<std::unique_ptr<SceneObject>> objects;
  std::vector<std::unique_ptr<Component>> components;

  void Arrange() {
    if (!outOfOrder) return;
    outOfOrder = false;
    for (int late : {0, 1}) {
      std::vector<std::pair<std::size_t, Component*>> ranked;
      for (Component* component : steppers[late]) {
        component->listed_[late] = component->live_;
        if (component->live_) ranked.emplace_back(Depth(component->object_), component);
      }
      std::stable_sort(ranked.begin(), ranked.end(), [](auto& a, auto& b) { return a.first < b.first; });
      steppers[late].clear();
      for (const auto& [depth, component] : ranked) steppers[late].push_back(component);
    }
  }
};

Scene::Scene() : state_(std::make_unique<State>()) { current = this; }

Scene::~Scene() {
  while (!roots_.empty()) Destroy(*roots_.back());
  FreeDestroyed();
  current = nullptr;
}

Scene& Scene::Current() {
  if (!current) throw corvane::NullError("The scene requires a running frame driver");
  return *current;
}

void Scene::Change(std::string name) {
  for (SceneObject* root : Roots())
    if (!root->survives_) root->Destroy();
  name_ = std::move(name);
}

std::vector<SceneObject*> Scene::Roots() const {
  std::vector<SceneObject*> roots;
  for (const auto& root : roots_) roots.push_back(root.get());
  return roots;
}

SceneObject* Scene::Find(std::string_view name) const {
  const std::function<SceneObject*(const std::vector<std::unique_ptr<SceneObject>>&)> search =
      [&](const auto& objects) -> SceneObject* {
    for (const auto& object : objects)
      if (object->active_ && object->name_ == name) return object.get();
    for (const auto& object : objects)
      if (SceneObject* found = object->active_ ? search(object->children_) : nullptr) return found;
    return nullptr;
  };
  return search(roots_);
}

void Scene::Refresh(SceneObject& tree) {
  state_->outOfOrder = true;
  const std::vector<Component*> components = tree.ComponentsInChildren();
  if (tree.ActiveInTree()) {
    for (Component* component : components) Create(*component);
    for (Component* component : components) Enable(*component);
    return;
  }
  for (auto i = components.rbegin(); i != components.rend(); ++i) {
    if ((*i)->object_->ActiveInTree()) continue;  // a hook activated it again
    Disable(**i);
    (*i)->StopRoutines();
  }
}

void Scene::Create(Component& component) {
  if (component.created_ || component.removed_ || !component.object_->ActiveInTree()) return;
  component.created_ = true;
  Call(component, &Component::OnCreated, "OnCreated");
}

void Scene::Enable(Component& component) {
  if (component.live_ || !component.created_ || !component.ActiveAndEnabled()) return;
  component.live_ = true;
  for (int late : {0, 1}) {
    if (!component.steps_[late] || std::exchange(component.listed_[late], true)) continue;
    state_->steppers[late].push_back(&component);
    state_->outOfOrder = true;
  }
  if (!component.started_ && !std::exchange(component.awaitsStart_, true)) state_->toStart.push_back(&component);
  Call(component, &Component::OnEnabled, "OnEnabled");
}

void Scene::Disable(Component& component) {
  if (!component.live_) return;
  component.live_ = false;
  state_->outOfOrder = true;
  Call(component, &Component::OnDisabled, "OnDisabled");
}

void Scene::StartComponents() {
  for (std::size_t i = 0; i < state_->toStart.size(); ++i) {
    Component& component = *state_->toStart[i];
    component.awaitsStart_ = false;
    if (!component.live_) continue;
    component.started_ = true;
    Call(component, &Component::OnStarted, "OnStarted");
  }
  state_->toStart.clear();
}

void Scene::StepComponents(bool late) {
  StartComponents();
  state_->Arrange();
  const std::vector<Component*>& steppers = state_->steppers[late];
  const std::size_t count = steppers.size();  // components added during the loop have not started yet
  for (std::size_t i = 0; i < count; ++i) {
    if (!steppers[i]->live_) continue;
    if (late)
      Call(*steppers[i], &Component::OnLateStep, "OnLateStep");
    else
      Call(*steppers[i], &Component::OnStep, "OnStep");
  }
}

void Scene::End(Component& component) {
  if (std::exchange(component.removed_, true)) return;
  if (component.created_) Call(component, &Component::OnDestroyed, "OnDestroyed");
  component.StopRoutines();
  component.subscriptions_.clear();
  component.EndLife();
}

void Scene::Remove(std::unique_ptr<Component> component) {
  Disable(*component);
  End(*component);
  state_->components.push_back(std::move(component));
}

void Scene::Destroy(SceneObject& tree) {
  if (std::exchange(tree.destroyed_, true)) return;
  for (Component* component : tree.ComponentsInChildren())
    if (component->created_ && component->object_->Destroyed())
      Call(*component, &Component::OnDestroying, "OnDestroying");
  tree.active_ = false;
  Refresh(tree);

  const std::vector<SceneObject*> objects = tree.Tree();
  for (SceneObject* object : objects) object->destroyed_ = true;
  for (auto object = objects.rbegin(); object != objects.rend(); ++object) {
    const std::vector<Component*> components = (*object)->Components();
    for (auto i = components.rbegin(); i != components.rend(); ++i) End(**i);
    (*object)->EndLife();
  }
  Layout::MarkChanged(tree);
  state_->objects.push_back(tree.TakeOut());
}

void Scene::FreeDestroyed() {
  if (state_->objects.empty() && state_->components.empty()) return;
  for (auto* list : {&state_->steppers[0], &state_->steppers[1], &state_->toStart})
    std::erase_if(*list, [](const Component* component) { return component->removed_; });
  // Objects destroyed by these destructors are freed in the next frame.
  const auto objects = std::exchange(state_->objects, {});
  const auto components = std::exchange(state_->components, {});
}

}  // namespace engine
