#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"
#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"
#include "engine/ui/LayoutNotes.h"

namespace engine {

class Scene;

/// Where an object lies within its parent's rectangle. The anchors are fractions of the parent; `position` leads from
/// between them to the object's own pivot, and `size` is what it measures beyond the anchors' span.
struct Place {
  Vec2 anchorMin{0.5f, 0.5f};
  Vec2 anchorMax{0.5f, 0.5f};
  Vec2 pivot{0.5f, 0.5f};
  Vec2 position{};
  Vec2 size{100, 100};
  Vec2 scale{1, 1};
  float rotation = 0;  ///< degrees, counter-clockwise

  static constexpr Place Stretched() { return {{0, 0}, {1, 1}, {0.5f, 0.5f}, {}, {0, 0}, {1, 1}, 0}; }
  constexpr bool operator==(const Place&) const = default;
};

/// A node of the scene, which owns it. Everyone else holds a Ref.
class SceneObject final : public corvane::Tracked {
 public:
  /// Under the given parent, at its end; without one at the root of the running scene.
  static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
  ~SceneObject();

  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  std::string tag;
  int Layer() const { return layer_; }
  void SetLayer(int layer, bool wholeTree = false);
  std::string Path() const;  ///< "/root/child/name", for messages

  bool ActiveSelf() const { return active_; }
  bool ActiveInTree() const;
  void SetActive(bool active);

  // --- the tree; the order of children is the order of drawing ---
  SceneObject* Parent() const { return parent_; }
  /// A copy, so that loops over it may change the tree.
  std::vector<SceneObject*> Children() const;
  void SetParent(SceneObject* parent, bool keepOnScreen = false);
  void SetParentAndStretch(SceneObject* parent);
  std::size_t SiblingIndex() const;
  void SetSiblingIndex(std::size_t index);
  void SetAsLastSibling() { SetSiblingIndex(static_cast<std::size_t>(-1)); }
  bool IsInside(const SceneObject& ancestor) const;  ///< itself included
  /// The object of that name, inactive ones too: itself, else a child, else the first found within the children. The
  /// name may be a path of children, "panel/title". Null when there is none.
  SceneObject* Find(std::string_view name);

  /// Gone for everyone at once: hidden, out of its parent, every Ref null. Its memory goes at the end of the frame.
  void Destroy();
  void DestroyChildren();
  bool Destroyed() const;  ///< also while it is being destroyed, itself or with something above it
  /// A root object that a change of scene leaves alone.
  void Survive();

  // --- components ---
  template <class T, class... Args>
  T& Add(Args&&... args) {
    auto component = std::make_unique<T>(std::forward<Args>(args)...);
    T& result = *component;
    constexpr bool steps = !std::is_same_v<decltype(&T::OnStep), void (Component::*)()>;
    constexpr bool lateSteps = !std::is_same_v<decltype(&T::OnLateStep), void (Component::*)()>;
    Attach(std::move(component), steps, lateSteps);
    return result;
  }
  /// The first component that is a T (interfaces count), or null.
  template <class T>
  T* Get() const {
    for (const auto& component : components_)
      if (T* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
  }
  template <class T>
  T& GetOrAdd() {
    if (T* found = Get<T>()) return *found;
    return Add<T>();
  }
  template <class T>
  T* GetInParents() const {  ///< itself included
    for (const SceneObject* object = this; object; object = object->parent_)
      if (T* found = object->Get<T>()) return found;
    return nullptr;
  }
  template <class T>
  T* GetInChildren(bool inactiveToo = true) const {  ///< itself included, depth first
    if (!inactiveToo && !active_) return nullptr;
    if (T* found = Get<T>()) return found;
    for (const auto& child : children_)
      if (T* found = child->GetInChildren<T>(inactiveToo)) return found;
    return nullptr;
  }
  template <class T>
  void ForEachInChildren(const std::function<void(T&)>& visit) const {  ///< itself included; may change the tree
    for (Component* component : ComponentsInChildren())
      if (T* found = Gone(*component) ? nullptr : dynamic_cast<T*>(component)) visit(*found);
  }
  std::vector<Component*> Components() const;
  void Remove(Component& component);

  // --- the place on the canvas ---
  const Place& GetPlace() const { return place_; }
  void SetPlace(const Place& place);
  void SetPosition(Vec2 position);
  void SetSize(Vec2 size);
  void SetScale(Vec2 scale);
  /// Current when read: outstanding layout of the canvas is done first.
  Vec2 Size() const;
  Rect CanvasRect() const;  ///< in units of the canvas, from its lower left corner

 private:
  friend class Scene;
  friend class Layout;
  SceneObject();
  void Attach(std::unique_ptr<Component> component, bool steps, bool lateSteps);
  std::vector<SceneObject*> Tree();  // itself and all below, parents first, without what is already going
  std::vector<Component*> ComponentsInChildren() const;
  static bool Gone(const Component& component);
  SceneObject* Follow(std::string_view path) const;
  SceneObject* FindBelow(std::string_view name) const;
  std::vector<std::unique_ptr<SceneObject>>& Siblings();
  std::unique_ptr<SceneObject> TakeOut();
  void MoveOnCanvas(Rect target);

  std::string name_;
  SceneObject* parent_ = nullptr;
  std::vector<std::unique_ptr<SceneObject>> children_;
  std::vector<std::unique_ptr<Component>> components_;
  Place place_;
  mutable LayoutNotes layout_;
  int layer_ = 0;
  bool active_ = true;
  bool destroyed_ = false;
  bool survives_ = false;
};

}  // namespace engine
