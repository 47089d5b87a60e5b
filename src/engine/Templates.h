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

/// Which class stands behind which name, and how copies are built.
class Templates {
 public:
  /// Makes a component class known to templates by a name: `Templates::Component<Text>("Text", "BodyText")`. The second
  /// one is the template of such parts where no other places them. Classes that others bind as their parts need not be
  /// registered: templates name them as the code does, and the file `HeroCard.json` dresses HeroCard.
  template <class T>
  static void Component(std::string name, std::string plain = {}) {
    AddKind({std::move(name), ComponentClass::Of<T>(), std::move(plain)});
  }
  /// The same for classes that templates name as the code does.
  template <class... T>
  static void Components() {
    (Component<T>(corvane::ClassName(typeid(T))), ...);
  }
  /// Ties the key of a screen, dialog or widget to its class:
  /// `Templates::Register<BarracksScreenController>("BarracksScreen")`.
  template <class T>
  static void Register(std::string key) {
    AddKey(std::move(key), ComponentClass::Of<T>());
  }
  static std::vector<std::string> Keys();
  static bool Has(std::string_view key);

  /// A copy of the template, inactive, with everything bound. A null parent puts it at the root.
  static SceneObject& Build(const Template& source, SceneObject* parent);
  /// The same for a registered key: from its template when there is one, else placed plainly by kind. Throws KeyError
  /// for a key that has neither.
  static SceneObject& Build(std::string_view key, SceneObject* parent);

  /// The template of that key; null when there is none, or none that could be used (which is logged).
  static std::shared_ptr<const Template> Find(std::string_view key);
  /// Who reads the texts of templates; without one, `templates/` among the built-in files. Forgets all that was read.
  static void SetLoader(std::function<std::optional<std::string>(std::string_view key)> loader);
  /// Colours, sizes and spacings by name, from the file "look".
  static const corvane::JsonObject& Look();

  /// Calls the action that the nearest object above bound under that name; false when nobody did.
  static bool CallAction(SceneObject& from, std::string_view name);
  static bool HasAction(SceneObject& from, std::string_view name);
  /// A name of the code as a text that people read: "heroTypeTabGroup" is "Hero type tab group".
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

  /// A copy of the template, or of none, that holds the class.
  static SceneObject& Build(std::string name, const Template* source, const std::optional<ComponentClass>& type,
                            SceneObject* parent);
  /// A part that no template places, with its name as caption.
  static SceneObject& BuildPlain(const std::string& name, const std::optional<ComponentClass>& type,
                                 SceneObject& parent);
  /// Gives an object what the template of that key has, and the words to its text "caption" or the first one.
  static void Dress(SceneObject& object, const std::string& key, const std::string& caption);
};

}  // namespace engine
