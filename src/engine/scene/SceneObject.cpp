#include "engine/scene/SceneObject.h"

#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

namespace engine {

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
  if (parent && parent->Destroyed()) throw corvane::NullError(name + " cannot be created in a destroyed object");
  std::unique_ptr<SceneObject> object(new SceneObject);
  object->name_ = std::move(name);
  object->parent_ = parent;
  if (parent) object->layer_ = parent->layer_;
  auto& siblings = object->Siblings();
  siblings.push_back(std::move(object));
  Layout::MarkChanged(*siblings.back());
  return *siblings.back();
}

SceneObject::SceneObject() = default;
SceneObject::~SceneObject() = default;

void SceneObject::SetLayer(int layer, bool wholeTree) {
  layer_ = layer;
  if (!wholeTree) return;
  for (const auto& child : children_) child->SetLayer(layer, true);
}

std::string SceneObject::Path() const { return (parent_ ? parent_->Path() : std::string()) + "/" + name_; }

// --- activity ---

bool SceneObject::ActiveInTree() const {
  const SceneObject* object = this;
  while (object->active_ && object->parent_) object = object->parent_;
  return object->active_;
}

void SceneObject::SetActive(bool active) {
  if (active_ == active || destroyed_) return;
  active_ = active;
  Layout::MarkChanged(*this);
  if (!parent_ || parent_->ActiveInTree()) Scene::Current().Refresh(*this);
}

// --- the tree ---

std::vector<SceneObject*> SceneObject::Children() const {
  std::vector<SceneObject*> children;
  children.reserve(children_.size());
  for (const auto& child : children_) children.push_back(child.get());
  return children;
}

std::vector<std::unique_ptr<SceneObject>>& SceneObject::Siblings() {
  return parent_ ? parent_->children_ : Scene::Current().roots_;
}

std::size_t SceneObject::SiblingIndex() const {
  const auto& siblings = const_cast<SceneObject*>(this)->Siblings();
  const auto self = [this](const auto& object) { return object.get() == this; };
  return static_cast<std::size_t>(std::find_if(siblings.begin(), siblings.end(), self) - siblings.begin());
}

void SceneObject::SetSiblingIndex(std::size_t index) {
  if (destroyed_) return;
  auto& siblings = Siblings();
  const std::size_t from = SiblingIndex(), to = std::min(index, siblings.size() - 1);
  if (from == to) return;
  const auto at = [&](std::size_t i) { return siblings.begin() + static_cast<std::ptrdiff_t>(i); };
  if (from < to)
    std::rotate(at(from), at(from + 1), at(to + 1));
  else
    std::rotate(at(to), at(from), at(from + 1));
  Layout::MarkChanged(*this);
}

std::unique_ptr<SceneObject> SceneObject::TakeOut() {
  auto& siblings = Siblings();
  const auto at = siblings.begin() + static_cast<std::ptrdiff_t>(SiblingIndex());
  std::unique_ptr<SceneObject> self = std::move(*at);
  siblings.erase(at);
  parent_ = nullptr;
  return self;
}

void SceneObject::SetParent(SceneObject* parent, bool keepOnScreen) {
  if (parent == parent_ || destroyed_) return;
  if (parent && parent->Destroyed()) throw corvane::NullError(Path() + " cannot be moved into a destroyed object");
  if (parent && parent->IsInside(*this)) throw corvane::ArgumentError(Path() + " cannot be moved into itself");
  const Rect before = keepOnScreen ? CanvasRect() : Rect{};
  const bool wasActive = ActiveInTree();
  const Canvas* canvas = Canvas::Of(*this);
  Layout::MarkChanged(*this);
  std::unique_ptr<SceneObject> self = TakeOut();
  parent_ = parent;
  Siblings().push_back(std::move(self));
  if (Canvas::Of(*this) == canvas)
    Layout::MarkChanged(*this);
  else
    Layout::MarkTreeChanged(*this);
  if (keepOnScreen) MoveOnCanvas(before);
  // Objects that stay active may move to another position in the order of steps.
  if (wasActive || ActiveInTree()) Scene::Current().Refresh(*this);
}

void SceneObject::SetParentAndStretch(SceneObject* parent) {
  SetParent(parent);
  SetPlace(Place::Stretched());
}

bool SceneObject::IsInside(const SceneObject& ancestor) const {
  const SceneObject* object = this;
  while (object && object != &ancestor) object = object->parent_;
  return object;
}

SceneObject* SceneObject::Find(std::string_view name) { return name_ == name ? this : FindBelow(name); }

SceneObject* SceneObject::FindBelow(std::string_view name) const {
  if (SceneObject* found = Follow(name)) return found;
  for (const auto& child : children_)
    if (SceneObject* found = child->FindBelow(name)) return found;
  return nullptr;
}

SceneObject* SceneObject::Follow(std::string_view path) const {
  const std::size_t slash = path.find('/');
  for (const auto& child : children_) {
    if (child->name_ != path.substr(0, slash)) continue;
    if (slash == std::string_view::npos) return child.get();
    if (SceneObject* found = child->Follow(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

std::vector<SceneObject*> SceneObject::Tree() {
  std::vector<SceneObject*> objects;
  const std::function<void(SceneObject&)> add = [&](SceneObject& object) {
    objects.push_back(&object);
    for (const auto& child : object.children_)
      if (!child->destroyed_) add(*child);
  };
  add(*this);
  return objects;
}

// --- destruction ---

bool SceneObject::Destroyed() const {
  const SceneObject* object = this;
  while (object && !object->destroyed_) object = object->parent_;
  return object;
}

void SceneObject::Destroy() { Scene::Current().Destroy(*this); }

void SceneObject::DestroyChildren() {
  const std::vector<SceneObject*> children = Children();
  for (auto child = children.rbegin(); child != children.rend(); ++child) (*child)->Destroy();
}

void SceneObject::Survive() { survives_ = true; }

// --- components ---

void SceneObject::Attach(std::unique_ptr<Component> added, bool steps, bool lateSteps) {
  Component& component = *added;
  component.object_ = this;
  component.steps_[0] = steps;
  component.steps_[1] = lateSteps;
  components_.push_back(std::move(added));
  Scene& scene = Scene::Current();
  if (destroyed_) return scene.End(component);
  scene.Create(component);
  scene.Enable(component);
}

std::vector<Component*> SceneObject::Components() const {
  std::vector<Component*> components;
  for (const auto& component : components_) components.push_back(component.get());
  return components;
}

std::vector<Component*> SceneObject::ComponentsInChildren() const {
  std::vector<Component*> components;
  for (SceneObject* object : const_cast<SceneObject*>(this)->Tree())
    for (const auto& component : object->components_) components.push_back(component.get());
  return components;
}

bool SceneObject::Gone(const Component& component) { return component.removed_; }

void SceneObject::Remove(Component& component) {
  const auto self = [&](const auto& owned) { return owned.get() == &component; };
  const auto at = std::find_if(components_.begin(), components_.end(), self);
  if (at == components_.end() || destroyed_) return;
  std::unique_ptr<Component> removed = std::move(*at);
  components_.erase(at);
  Layout::MarkChanged(*this);
  Scene::Current().Remove(std::move(removed));
}

// --- place on the canvas ---

void SceneObject::SetPlace(const Place& place) {
  if (place_ == place) return;
  const bool moved = place_.size == place.size && place_.anchorMin == place.anchorMin &&
                     place_.anchorMax == place.anchorMax && place_.pivot == place.pivot;
  place_ = place;
  if (moved)
    Layout::MarkMoved(*this);
  else
    Layout::MarkChanged(*this);
}

void SceneObject::SetPosition(Vec2 position) {
  Place place = place_;
  place.position = position;
  SetPlace(place);
}

void SceneObject::SetSize(Vec2 size) {
  Place place = place_;
  place.size = size;
  SetPlace(place);
}

void SceneObject::SetScale(Vec2 scale) {
  Place place = place_;
  place.scale = scale;
  SetPlace(place);
}

Vec2 SceneObject::Size() const {
  Layout::Ensure(*this);
  return Layout::Where(*this).Size();
}

Rect SceneObject::CanvasRect() const {
  Layout::Ensure(*this);
  return Layout::CanvasRect(*this);
}

void SceneObject::MoveOnCanvas(Rect target) {
  const auto ratio = [](Vec2 a, Vec2 b) { return Vec2{b.x == 0 ? 0 : a.x / b.x, b.y == 0 ? 0 : a.y / b.y}; };
  const Vec2 unit = parent_ ? ratio(parent_->CanvasRect().Size(), parent_->Size()) : Vec2{1, 1};
  SetSize(place_.size + ratio(target.Size() - CanvasRect().Size(), unit * place_.scale));
  SetPosition(place_.position + ratio(target.Center() - CanvasRect().Center(), unit));
}

}  // namespace engine
