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

/// One copy of a template while it is being built; or of none, for classes that have no template.
class Copying {
 public:
  Copying(const Template* source, SceneObject& root);
  ~Copying();

  const Template* Source() const { return source_; }
  SceneObject& Root() const { return root_; }
  /// The first copy of a template also reports what nobody asks for.
  bool Checks() const { return checks_; }

  /// Gives the root, and all beneath it, what the template has.
  void Fill();
  /// Adds a class that the object does not hold yet, with the values that the template has for it, and binds it.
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
  std::vector<Values> unclaimed_;  // of classes that are known only once somebody asks for them
};

}  // namespace engine
