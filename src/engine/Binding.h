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

/// What a class expects of its template, said once in `Component::Bind`. The same words serve to fill in a copy of a
/// made template, to place parts plainly where no template gives them, and to check templates.
class Binding {
 public:
  virtual ~Binding() = default;

  /// A part: the component of that kind on the object that the template names so.
  template <class T>
  void operator()(std::string_view name, Ref<T>& part, Need need = Need::Required) {
    part = On<T>(Part(name, ClassOf<T>(), need));
  }
  /// Several parts of a kind: `name`, `name1`, `name2` ... or else the children of `name`, in the template's order.
  /// `plainly` is how many there are where no template gives any.
  template <class T>
  void operator()(std::string_view name, std::vector<Ref<T>>& parts, Need need = Need::Required, int plainly = 3) {
    parts.clear();
    for (SceneObject* part : Parts(name, ClassOf<T>(), need, plainly)) parts.emplace_back(On<T>(part));
  }
  /// What copies are made from while the program runs. The template names another template or holds one itself;
  /// otherwise the class alone serves.
  template <class T>
  void operator()(std::string_view name, Prototype<T>& prototype) {
    Read(name, static_cast<PrototypeBase&>(prototype));
  }

  /// Callbacks: the template may name an action among them, which something above binds.
  template <class... Args>
  void operator()(std::string_view name, Callbacks<Args...>& callbacks) {
    if (auto action = ActionNamed(name)) callbacks.Add([action = std::move(action)](Args...) { action(); });
  }

  /// A list, its cells, and who fills them: `bind.List("chooser", chooser).Cells<HeroCard>(this)`.
  template <class L>
  auto List(std::string_view name, Ref<L>& list, Need need = Need::Required) {
    (*this)(name, list, need);
    return ListCells<L>{list.Get()};
  }
  template <class L>
  struct ListCells {
    L* list;
    /// Hands both to `SetCells(const Prototype<BaseOfCells>&, DataSource*)` of the list, whose own template may have
    /// given its cells a look already: `Prototype::SetClass` keeps it.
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
  /// An enum by the names of its table: `bind.Value("kind", kind, Kind::Simple, names)`.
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

  /// Something that buttons, toggles and other parts of the template may call by name. Where no template does, a
  /// required one gets a button of its own.
  virtual void Action(std::string_view name, std::function<void()> action, Need need = Need::Required) = 0;

  /// The template that frames parts which no template places: "PlainPage" for screens, "PlainCard" for dialogs. Base
  /// classes say it first of all. Otherwise it is "PlainBox".
  virtual void PlaceRest(std::string frame) = 0;

 protected:
  /// The object that holds the part. Without a class any object of that name will do.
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
  /// What calls the action that the template gives for that name; empty when it gives none.
  virtual std::function<void()> ActionNamed(std::string_view name) = 0;
  /// The template gives something that cannot be used: reported, and the fallback stays.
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
