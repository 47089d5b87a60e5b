#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Prototype.h"
#include "foundation/TypeName.h"

namespace corvane {
class JsonObject;
}

namespace engine {

class Template;

/// Registers classes by name and builds copies of templates.
class Templates {
 public:
  /// Registers a component class for templates: `Templates::Component<Text>("Text", "BodyText")`. The second name is
  /// the template for such parts if no other defines them. Classes that others bind as parts need no registration. They
  /// have their own name in templates, and a file such as `HeroCard.json` defines the look of HeroCard.
  template <class T>
  static void Component(std::string name, std::string plain = {}) {
    AddKind({std::move(name), ComponentClass::Of<T>(), std::move(plain)});
  }
  /// Registers classes under their own names.
  template <class... T>
  static void Components() {
    (Component<T>(corvane::ClassName(typeid(T))), ...);
  }
  /// Registers the class of a screen, dialog or widget:
  ///   Templates::Register<BarracksScreenController>("BarracksScreen");
  template <class T>
  static void Register(std::string key) {
    AddKey(std::move(key), ComponentClass::Of<T>());
  }
  static std::vector<std::string> Keys();
  static bool Has(std::string_view key);

  /// Builds an inactive copy with all parts bound. With a null parent it is a root object.
  static SceneObject& Build(const Template& source, SceneObject* parent);
  /// Builds the object for a registered key. Parts without a template are placed automatically. Throws KeyError if the
  /// key has neither class nor template.
  static SceneObject& Build(std::string_view key, SceneObject* parent);

  /// Returns null if the template is missing or invalid. Invalid ones are logged.
  static std::shared_ptr<const Template> Find(std::string_view key);
  /// Sets the function that reads templates and clears all that were read. By default they come from `templates/` among
  /// the built-in files.
  static void SetLoader(std::function<std::optional<std::string>(std::string_view key)> loader);
  /// Returns colours, sizes and spacings by name, from the file "look".
  static const corvane::JsonObject& Look();

  /// Calls the action with this name on the nearest object above that has it. Returns false if there is none.
  static bool CallAction(SceneObject& from, std::string_view name);
  static bool HasAction(SceneObject& from, std::string_view name);
  /// Makes a readable text from a name in code: "heroTypeTabGroup" gives "Hero type tab group".
  static std::string Caption(std::string_view name);

 private:
  friend class Copying;
  friend class PrototypeBase;
  friend class TemplateBinding;
  struct Registry;
  struct Kind {
    std::string name;
    ComponentClass type;
    std::string plain;
  };
  static std::function<void()> FindAction(SceneObject& from, std::string_view name);
  static void AddKind(Kind kind);
  static void AddKey(std::string key, ComponentClass type);
  static const Kind* KindOf(const std::type_info& type);
  static const ComponentClass* ClassNamed(std::string_view name);

  /// Builds a copy of the template, which may be null, and adds the class.
  static SceneObject& Build(std::string name, const Template* source, const std::optional<ComponentClass>& type,
                            SceneObject* parent);
  /// Builds a part without a template and labels it with its name.
  static SceneObject& BuildPlain(const std::string& name, const std::optional<ComponentClass>& type,
                                 SceneObject& parent);
  /// Applies the template of a key to an object. The text "caption", or else the first one, shows `caption`.
  static void Dress(SceneObject& object, const std::string& key, const std::string& caption);
};

}  // namespace engine
