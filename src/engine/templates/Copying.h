#pragma once

#include <string>
#include <vector>

#include "engine/Prototype.h"

namespace corvane {
class JsonObject;
}

namespace engine {

class Template;
struct TemplateNode;

/// Builds one copy of a template, or an object for a class without one.
class Copying {
 public:
  Copying(const Template* source, SceneObject& root);
  ~Copying();

  const Template* Source() const { return source_; }
  SceneObject& Root() const { return root_; }
  /// The first copy of a template also reports unused values.
  bool Checks() const { return checks_; }

  /// Applies the template to the root and everything below it.
  void Fill();
  /// Adds a missing class to the object with its values from the template, and binds it.
  void Attach(SceneObject& object, const ComponentClass& type);

 private:
  struct Values {
    SceneObject* object;
    const std::string* component;
    const corvane::JsonObject* values;
  };
  void Fill(SceneObject& object, const TemplateNode& node);

  const Template* source_;
  SceneObject& root_;
  bool checks_ = false;
  std::vector<std::pair<Component*, const corvane::JsonObject*>> unbound_;
  std::vector<Values> unclaimed_;  // values of classes that are only known when a binding requests them
};

}  // namespace engine
