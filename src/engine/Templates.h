#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>

#include "engine/scene/SceneObject.h"

namespace corvane {
class JsonObject;
}

namespace engine {

/// A tree of named objects with components and values, as data. Every copy is built from the data again.
/// ```
/// { "name": "title", "place": { "anchors": "top", "size": [600, 80] },
///   "components": { "Text": { "text": "welcome_title", "size": 42 } }, "children": [ ... ] }
/// ```
class Template {
 public:
  /// Throws FormatError, naming the template and the place, for data that no copy could be built from.
  static std::shared_ptr<const Template> Parse(std::string name, std::string_view json);
  const std::string& Name() const { return name_; }
  const corvane::JsonObject& Data() const { return *data_; }

 private:
  std::string name_;
  std::shared_ptr<const corvane::JsonObject> data_;
};

/// Which class stands behind which name, and how copies are built.
class Templates {
 public:
  /// Ties a component class to the name that templates use for it: `Templates::Component<Text>("Text")`.
  /// `plain` builds the part where no template does: the object with the component and a readable look.
  template <class T>
  static void Component(std::string name, std::function<void(SceneObject&, std::string_view caption)> plain = {}) {
    AddKind({std::move(name), &typeid(T), [](SceneObject& object) -> engine::Component& { return object.Add<T>(); },
             std::move(plain)});
  }
  /// Ties the key of a screen, dialog or widget to its class:
  /// `Templates::Register<BarracksScreenController>("BarracksScreen")`.
  template <class T>
  static void Register(std::string key) {
    AddKey(std::move(key), typeid(T), [](SceneObject& object) -> engine::Component& { return object.Add<T>(); });
  }
  static std::vector<std::string> Keys();
  static bool Has(std::string_view key);

  /// A copy of the template, inactive, with everything bound. A null parent puts it at the root.
  static SceneObject& Build(const Template& source, SceneObject* parent);
  /// The same for a registered key: from its template when `content/` has one, else placed plainly by kind.
  static SceneObject& Build(std::string_view key, SceneObject* parent);

  /// Calls the action that the nearest object above bound under that name; false when nobody did.
  static bool CallAction(SceneObject& from, std::string_view name);

 private:
  struct Kind {
    std::string name;
    const std::type_info* type;
    std::function<engine::Component&(SceneObject&)> add;
    std::function<void(SceneObject&, std::string_view)> plain;
  };
  static void AddKind(Kind kind);
  static void AddKey(std::string key, const std::type_info& type, std::function<engine::Component&(SceneObject&)> add);
};

}  // namespace engine
