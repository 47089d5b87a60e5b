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

/// The place of an object in its parent's rectangle. The anchors are fractions of the parent. `position` is the
/// distance from the anchors to the pivot, and `size` is added to the distance between the anchors.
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

/// A node of the scene, which owns it. Other code holds a Ref.
class SceneObject final : public corvane::Tracked {
 public:
  /// Creates a last child of the parent, or a root object of the running scene.
  static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
  ~SceneObject();

  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  std::string tag;
  int Layer() const { return layer_; }
  void SetLayer(int layer, bool wholeTree = false);
  std::string Path() const;  ///< for messages, such as "/root/child/name"

  bool ActiveSelf() const { return active_; }
  bool ActiveInTree() const;
  void SetActive(bool active);

  // --- tree; children are drawn in this order ---
  SceneObject* Parent() const { return parent_; }
  /// Returns a copy, so that loops may change the tree.
  std::vector<SceneObject*> Children() const;
  void SetParent(SceneObject* parent, bool keepOnScreen = false);
  void SetParentAndStretch(SceneObject* parent);
  std::size_t SiblingIndex() const;
  void SetSiblingIndex(std::size_t index);
  void SetAsLastSibling() { SetSiblingIndex(static_cast<std::size_t>(-1)); }
  bool IsInside(const SceneObject& ancestor) const;  ///< true for the object itself
  /// Searches this object, then its children, then their trees, including inactive objects. The name may be a path such
  /// as "panel/title". Returns null if nothing is found.
  SceneObject* Find(std::string_view name);

  /// Hides the object, removes it from its parent and makes all Refs null. Its memory is freed at the end of the frame.
  void Destroy();
  void DestroyChildren();
  bool Destroyed() const;  ///< also true while it or a parent is being destroyed
  /// Keeps a root object when the scene changes.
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
  /// Returns the first component that is a T or implements it, or null.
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
  T* GetInParents() const {  ///< includes this object
    for (const SceneObject* object = this; object; object = object->parent_)
      if (T* found = object->Get<T>()) return found;
    return nullptr;
  }
  template <class T>
  T* GetInChildren(bool inactiveToo = true) const {  ///< includes this object; depth first
    if (!inactiveToo && !active_) return nullptr;
    if (T* found = Get<T>()) return found;
    for (const auto& child : children_)
      if (T* found = child->GetInChildren<T>(inactiveToo)) return found;
    return nullptr;
  }
  template <class T>
  /// Visits this object, too. `visit` may change the tree.
  void ForEachInChildren(const std::function<void(T&)>& visit) const {
    for (Component* component : ComponentsInChildren())
      if (T* found = Gone(*component) ? nullptr : dynamic_cast<T*>(component)) visit(*found);
  }
  std::vector<Component*> Components() const;
  void Remove(Component& component);

  // --- place on the canvas ---
  const Place& GetPlace() const { return place_; }
  void SetPlace(const Place& place);
  void SetPosition(Vec2 position);
  void SetSize(Vec2 size);
  void SetScale(Vec2 scale);
  /// Completes outstanding layout first.
  Vec2 Size() const;
  Rect CanvasRect() const;  ///< in canvas units from its lower left corner

 private:
  friend class Scene;
  friend class Layout;
  SceneObject();
  void Attach(std::unique_ptr<Component> component, bool steps, bool lateSteps);
  std::vector<SceneObject*> Tree();  // this object and all below it, parents first, except destroyed ones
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
