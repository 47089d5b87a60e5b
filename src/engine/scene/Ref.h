#pragma once

#include <string>
#include <type_traits>

#include "foundation/Errors.h"
#include "foundation/Tracked.h"
#include "foundation/TypeName.h"

namespace engine {

/// A non-owning pointer to a scene object or component. It becomes null when the target is destroyed. Using a null Ref
/// throws an error instead of crashing.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : target_(target) {
    if (target) life_ = target->Life();
  }
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}

  T* Get() const { return life_.expired() ? nullptr : target_; }
  explicit operator bool() const { return Get() != nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* target = Get()) return *target;
    throw corvane::NullError("Used a missing or destroyed object: " + corvane::TypeName(typeid(T)));
  }

  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

 private:
  T* target_ = nullptr;
  corvane::Tracked::Watch life_;
};

}  // namespace engine
