#pragma once

#include <vector>

#include "engine/Routine.h"
#include "engine/scene/Ref.h"
#include "foundation/EventManager.h"
#include "foundation/Tracked.h"

namespace engine {

class Binding;
class Element;
class SceneObject;

/// A piece of behaviour on a scene object, which owns it. Hooks run parents before children, and the reverse on
/// leaving; an error that a hook throws is logged and ends that hook alone. When a tree becomes active, all that is new
/// in it is created before the first of it is enabled.
class Component : public corvane::Tracked {
 public:
  Component() = default;
  virtual ~Component() = default;
  Component(const Component&) = delete;
  Component& operator=(const Component&) = delete;

  /// Names the parts, lists, values and actions that the class expects of its template.
  virtual void Bind(Binding&) {}

  /// Once, inside the call that first makes the object active in the tree.
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  /// Once, before the first step.
  virtual void OnStarted() {}
  /// Every step. Only classes that override one of these two are stepped.
  virtual void OnStep() {}
  virtual void OnLateStep() {}
  virtual void OnDisabled() {}
  /// The tree around it is about to go, parents first: parts that are moved elsewhere now live on.
  virtual void OnDestroying() {}
  virtual void OnDestroyed() {}

  /// Itself, for what takes part in layout, drawing or taps on a canvas.
  virtual Element* AsElement() { return nullptr; }

  SceneObject& Object() const { return *object_; }
  bool Enabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  /// Enabled, on an object that is active in the tree.
  bool ActiveAndEnabled() const;

  /// Runs until it ends, is stopped, the component is destroyed, or its object is no longer active in the tree. On an
  /// inactive object nothing starts.
  RoutineHandle Run(Routine routine, std::source_location where = std::source_location::current());
  void StopRoutines();

  /// Hears of every such event until the component is destroyed, also while it is not enabled.
  template <class Event>
  void Listen(std::function<void(const Event&)> listener,
              std::source_location where = std::source_location::current()) {
    Keep(corvane::EventManager::Listen<Event>(std::move(listener), where));
  }
  /// Any other subscription that is to end with the component.
  void Keep(corvane::Subscription subscription) { subscriptions_.push_back(std::move(subscription)); }

 private:
  friend class SceneObject;
  friend class Scene;
  SceneObject* object_ = nullptr;
  bool enabled_ = true;
  bool created_ = false;
  bool started_ = false;
  bool live_ = false;     // between OnEnabled and OnDisabled
  bool removed_ = false;  // gone, but for its memory
  bool steps_[2] = {};    // overrides OnStep, OnLateStep
  bool listed_[2] = {};   // stands in the scene's lists of those to step
  bool awaitsStart_ = false;
  std::vector<RoutineHandle> routines_;
  std::vector<corvane::Subscription> subscriptions_;
};

}  // namespace engine
