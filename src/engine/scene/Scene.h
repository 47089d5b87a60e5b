#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

/// All objects of the running program, by their roots. Reached through the driver.
class Scene {
 public:
  Scene();
  ~Scene();

  static Scene& Current();

  const std::string& Name() const { return name_; }
  /// Destroys every root that does not survive, then lets the next scene fill itself.
  void Change(std::string name);

  std::vector<SceneObject*> Roots() const;
  /// First object of that name that is active in the tree; null when there is none.
  SceneObject* Find(std::string_view name) const;

 private:
  friend class SceneObject;
  friend class Component;
  friend class Driver;
  void StepComponents(bool late);
  /// Runs the outstanding OnStarted, so that nothing is drawn before it.
  void StartComponents();
  void FreeDestroyed();

  /// Runs the hooks that are due after something in this tree, or above it, became active or inactive.
  void Refresh(SceneObject& tree);
  void Create(Component& component);
  void Enable(Component& component);
  void Disable(Component& component);
  void End(Component& component);
  void Remove(std::unique_ptr<Component> component);
  void Destroy(SceneObject& tree);

  struct State;
  std::unique_ptr<State> state_;
  std::string name_;
  std::vector<std::unique_ptr<SceneObject>> roots_;
};

}  // namespace engine
