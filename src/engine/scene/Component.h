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

/// Behaviour of a scene object, which owns it. Hooks run for parents before children, and in reverse order on
/// disabling. Errors are logged and end only this hook. When a tree becomes active, all new components are created
/// before the first is enabled.
class Component : public corvane::Tracked {
 public:
  Component() = default;
  virtual ~Component() = default;
  Component(const Component&) = delete;
  Component& operator=(const Component&) = delete;

  /// Declares the parts, lists, values and actions that the class expects from its template.
  virtual void Bind(Binding&) {}

  /// Called once, when the object first becomes active in the tree.
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  /// Called once, before the first step.
  virtual void OnStarted() {}
  /// Called in every step. Only classes that override one of these two functions are stepped.
  virtual void OnStep() {}
  virtual void OnLateStep() {}
  virtual void OnDisabled() {}
  /// Called before the tree is destroyed, parents first. Parts that are moved elsewhere now are kept.
  virtual void OnDestroying() {}
  virtual void OnDestroyed() {}

  /// Returns itself if it takes part in layout, drawing or input on a canvas.
  virtual Element* AsElement() { return nullptr; }

  SceneObject& Object() const { return *object_; }
  bool Enabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  /// True if the component is enabled and its object active in the tree.
  bool ActiveAndEnabled() const;

  /// Runs the routine until it ends or is stopped, the component is destroyed, or its object becomes inactive. Does
  /// nothing if the object is inactive.
  RoutineHandle Run(Routine routine, std::source_location where = std::source_location::current());
  void StopRoutines();

  /// Subscribes to an event until the component is destroyed, even while it is disabled.
  template <class Event>
  void Listen(std::function<void(const Event&)> listener,
              std::source_location where = std::source_location::current()) {
    Keep(corvane::EventManager::Listen<Event>(std::move(listener), where));
  }
  /// Keeps another subscription until the component is destroyed.
  void Keep(corvane::Subscription subscription) { subscriptions_.push_back(std::move(subscription)); }

 private:
  friend class SceneObject;
  friend class Scene;
  SceneObject* object_ = nullptr;
  bool enabled_ = true;
  bool created_ = false;
  bool started_ = false;
  bool live_ = false;     // true between OnEnabled and OnDisabled
  bool removed_ = false;  // true if destroyed but not yet freed
  bool steps_[2] = {};    // whether it overrides OnStep and OnLateStep
  bool listed_[2] = {};   // whether it is in the scene's lists of components to step
  bool awaitsStart_ = false;
  std::vector<RoutineHandle> routines_;
  std::vector<corvane::Subscription> subscriptions_;
};

}  // namespace engine
