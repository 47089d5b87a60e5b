#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/Geometry.h"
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
    if constexpr (std::is_same_v<T, SceneObject>)
      part = PartObject(name, need);
    else
      part = dynamic_cast<T*>(Part(name, typeid(T), need));
  }
  /// Several parts of a kind, in the template's order: `name`, `name1`, `name2` ... or the children of `name`.
  template <class T>
  void operator()(std::string_view name, std::vector<Ref<T>>& parts, Need need = Need::Required) {
    parts.clear();
    for (Component* part : Parts(name, typeid(T), need))
      if (T* found = dynamic_cast<T*>(part)) parts.push_back(found);
  }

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
    for (const auto& [member, memberName] : names)
      if (memberName == text) value = member;
  }

  /// Something that buttons, toggles and other parts of the template may call by name.
  virtual void Action(std::string_view name, std::function<void()> action) = 0;

 protected:
  virtual SceneObject* PartObject(std::string_view name, Need need) = 0;
  virtual Component* Part(std::string_view name, const std::type_info& kind, Need need) = 0;
  virtual std::vector<Component*> Parts(std::string_view name, const std::type_info& kind, Need need) = 0;

  virtual void Read(std::string_view name, bool& value) = 0;
  virtual void Read(std::string_view name, std::int32_t& value) = 0;
  virtual void Read(std::string_view name, float& value) = 0;
  virtual void Read(std::string_view name, std::string& value) = 0;
  virtual void Read(std::string_view name, Vec2& value) = 0;
  virtual void Read(std::string_view name, Color& value) = 0;
  virtual void Read(std::string_view name, std::vector<std::string>& value) = 0;
};

}  // namespace engine
