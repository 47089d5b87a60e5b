#pragma once

#include <memory>
#include <string>
#include <typeinfo>

#include "engine/scene/SceneObject.h"

namespace engine {

class Template;

/// A class of components, for who finds and adds them without knowing it.
struct ComponentClass {
  const std::type_info* type;
  bool (*fits)(const Component& component);
  Component& (*add)(SceneObject& object);  ///< null when it only serves as a base

  /// The first component of that class on the object; null when there is none.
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

/// What copies are made from: a template, and the class that its copies have at least.
class PrototypeBase {
 public:
  /// Of the template, or of the class when there is none.
  std::string Name() const;
  /// Whether copies of both are the same.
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

/// The parts that a class copies while the program runs: cells, markers, page dots.
template <class T>
class Prototype : public PrototypeBase {
 public:
  Prototype() : PrototypeBase(ComponentClass::Of<T>()) {}
  template <class U>
  requires(std::is_base_of_v<T, U> && !std::is_same_v<T, U>) Prototype(const Prototype<U>& other)
      : PrototypeBase(other) {}

  /// A copy with everything bound, inactive until the caller shows it.
  T& Copy(SceneObject* parent) const { return dynamic_cast<T&>(CopyInto(parent)); }

  /// The same look for another class, unless that brings its own.
  void SetClass(const Prototype& other) {
    class_ = other.class_;
    if (other.template_) template_ = other.template_;
  }
};

}  // namespace engine
