#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

/// The root objects of the running program. The driver owns it.
class Scene {
 public:
  Scene();
  ~Scene();

  static Scene& Current();

  const std::string& Name() const { return name_; }
  /// Destroys all root objects that do not survive, then starts the new scene.
  void Change(std::string name);

  std::vector<SceneObject*> Roots() const;
  /// Returns the first active object with this name, or null.
  SceneObject* Find(std::string_view name) const;

 private:
  friend class SceneObject;
  friend class Component;
  friend class Driver;
  void StepComponents(bool late);
  /// Runs outstanding OnStarted hooks, so that nothing is drawn before them.
  void StartComponents();
  void FreeDestroyed();

  /// Runs hooks after an object in this tree or above it became active or inactive.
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
