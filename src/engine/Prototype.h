#pragma once

#include <memory>
#include <string>
#include <typeinfo>

#include "engine/scene/SceneObject.h"

namespace engine {

class Template;

/// Adds and finds components of a class that is not known at compile time.
struct ComponentClass {
  const std::type_info* type;
  bool (*fits)(const Component& component);
  Component& (*add)(SceneObject& object);  ///< null for abstract base classes

  /// Returns the first component of the class on the object, or null.
  Component* On(const SceneObject& object) const;

  template <class T>
  static ComponentClass Of() {
    ComponentClass result{&typeid(T), [](const Component& c) { return dynamic_cast<const T*>(&c) != nullptr; },
                          nullptr};
    if constexpr (std::is_base_of_v<Component, T> && std::is_default_constructible_v<T>)
      result.add = [](SceneObject& object) -> Component& { return object.Add<T>(); };
    return result;
  }
};

/// A template for copies, and the class that each copy must have.
class PrototypeBase {
 public:
  /// The name of the template, or of the class if there is no template.
  std::string Name() const;
  /// True if both create the same copies.
  bool operator==(const PrototypeBase& other) const {
    return template_ == other.template_ && *class_.type == *other.class_.type;
  }
  bool HasTemplate() const { return template_ != nullptr; }
  void SetTemplate(std::shared_ptr<const Template> source) { template_ = std::move(source); }

 protected:
  explicit PrototypeBase(ComponentClass kind) : class_(kind) {}
  Component& CopyInto(SceneObject* parent) const;

  ComponentClass class_;
  std::shared_ptr<const Template> template_;
};

/// A part that a class copies at run time, for example a cell, a marker or a page dot.
template <class T>
class Prototype : public PrototypeBase {
 public:
  Prototype() : PrototypeBase(ComponentClass::Of<T>()) {}
  template <class U>
  requires(std::is_base_of_v<T, U> && !std::is_same_v<T, U>) Prototype(const Prototype<U>& other)
      : PrototypeBase(other) {}

  /// Creates a bound copy, which is inactive until the caller shows it.
  T& Copy(SceneObject* parent) const { return dynamic_cast<T&>(CopyInto(parent)); }

  /// Takes the class of `other`, and its template if it has one. Otherwise the look stays the same.
  void SetClass(const Prototype& other) {
    class_ = other.class_;
    if (other.template_) template_ = other.template_;
  }
};

}  // namespace engine
