#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callbacks.h"
#include "engine/Geometry.h"
#include "engine/Prototype.h"
#include "engine/scene/SceneObject.h"

namespace engine {

enum class Need : std::uint8_t { Required, Optional };

/// The parts and values that a class expects from its template, declared in `Component::Bind`. The declarations are
/// used to fill copies of templates, to create missing parts, and to check templates.
class Binding {
 public:
  virtual ~Binding() = default;

  /// Binds a part: the component of this type on the object with this name.
  template <class T>
  void operator()(std::string_view name, Ref<T>& part, Need need = Need::Required) {
    part = On<T>(Part(name, ClassOf<T>(), need));
  }
  /// Binds several parts: `name`, `name1`, `name2` and so on, or the children of `name` in order. `plainly` is their
  /// number if no template defines them.
  template <class T>
  void operator()(std::string_view name, std::vector<Ref<T>>& parts, Need need = Need::Required, int plainly = 3) {
    parts.clear();
    for (SceneObject* part : Parts(name, ClassOf<T>(), need, plainly)) parts.emplace_back(On<T>(part));
  }
  /// Binds a prototype for copies at run time. The template contains it or names another template. Otherwise the
  /// prototype is an object with just the class.
  template <class T>
  void operator()(std::string_view name, Prototype<T>& prototype) {
    Read(name, static_cast<PrototypeBase&>(prototype));
  }

  /// Binds callbacks. The template can name an action for them that an object above provides.
  template <class... Args>
  void operator()(std::string_view name, Callbacks<Args...>& callbacks) {
    if (auto action = ActionNamed(name)) callbacks.Add([action = std::move(action)](Args...) { action(); });
  }

  /// Binds a list, its cells and their data source: `bind.List("chooser", chooser).Cells<HeroCard>(this)`.
  template <class L>
  auto List(std::string_view name, Ref<L>& list, Need need = Need::Required) {
    (*this)(name, list, need);
    return ListCells<L>{list.Get()};
  }
  template <class L>
  struct ListCells {
    L* list;
    /// Calls `SetCells(const Prototype<BaseOfCells>&, DataSource*)` of the list. If the list's template defines the
    /// look of its cells, `Prototype::SetClass` keeps it.
    template <class Cell, class Source>
    void Cells(Source* source) const {
      if (list) list->SetCells(Prototype<Cell>(), source);
    }
  };

  void Value(std::string_view name, bool& value, bool fallback = false) { Read(name, value = fallback); }
  void Value(std::string_view name, std::int32_t& value, std::int32_t fallback = 0) { Read(name, value = fallback); }
  void Value(std::string_view name, float& value, float fallback = 0) { Read(name, value = fallback); }
  void Value(std::string_view name, std::string& value, std::string fallback = {}) {
    Read(name, value = std::move(fallback));
  }
  void Value(std::string_view name, Vec2& value, Vec2 fallback = {}) { Read(name, value = fallback); }
  void Value(std::string_view name, Color& value, Color fallback = {}) { Read(name, value = fallback); }
  void Value(std::string_view name, std::vector<std::string>& value) { Read(name, value); }
  /// Binds an enum by name: `bind.Value("kind", kind, Kind::Simple, names)`.
  template <class E, class Names>
  requires std::is_enum_v<E>
  void Value(std::string_view name, E& value, E fallback, const Names& names) {
    value = fallback;
    std::string text;
    Read(name, text);
    if (text.empty()) return;
    for (const auto& [member, memberName] : names)
      if (memberName == text) return void(value = member);
    Refuse(name, "'" + text + "' is none of its names");
  }

  /// Binds an action that buttons, toggles and other parts of the template can call by name. Required actions without a
  /// caller get a button.
  virtual void Action(std::string_view name, std::function<void()> action, Need need = Need::Required) = 0;

  /// Sets the template that contains parts without a place: "PlainPage" for screens, "PlainCard" for dialogs,
  /// "PlainBox" by default. Base classes must call it first.
  virtual void PlaceRest(std::string frame) = 0;

 protected:
  /// Finds the object of a part. Without a class, only the name must match.
  using OptionalClass = std::optional<ComponentClass>;
  virtual SceneObject* Part(std::string_view name, const OptionalClass& type, Need need) = 0;
  virtual std::vector<SceneObject*> Parts(std::string_view name, const OptionalClass& type, Need need, int plainly) = 0;

  virtual void Read(std::string_view name, bool& value) = 0;
  virtual void Read(std::string_view name, std::int32_t& value) = 0;
  virtual void Read(std::string_view name, float& value) = 0;
  virtual void Read(std::string_view name, std::string& value) = 0;
  virtual void Read(std::string_view name, Vec2& value) = 0;
  virtual void Read(std::string_view name, Color& value) = 0;
  virtual void Read(std::string_view name, std::vector<std::string>& value) = 0;
  virtual void Read(std::string_view name, PrototypeBase& value) = 0;
  /// Returns a function that calls the action which the template names. Empty if it names none.
  virtual std::function<void()> ActionNamed(std::string_view name) = 0;
  /// Reports an unusable value in the template. The fallback remains.
  virtual void Refuse(std::string_view name, const std::string& why) = 0;

 private:
  template <class T>
  static OptionalClass ClassOf() {
    if constexpr (std::is_same_v<T, SceneObject>)
      return std::nullopt;
    else
      return ComponentClass::Of<T>();
  }
  template <class T>
  static T* On(SceneObject* object) {
    if constexpr (std::is_same_v<T, SceneObject>)
      return object;
    else
      return object ? object->Get<T>() : nullptr;
  }
};

}  // namespace engine
