#pragma once

#include <concepts>
#include <functional>

#include "foundation/Tracked.h"

namespace corvane {

/// A callback for a loaded screen. Its parameter decides when it is called:
///   [hero](HeroScreenController& screen) { screen.Show(hero); }   only for this class
///   [](HeroScreenController* screen) { ... }                      always; null if the class differs
///   [] { ... }                                                    always
template <class Base>
class LoadedCallback {
 public:
  LoadedCallback() = default;
  LoadedCallback(std::nullptr_t) {}
  template <class F>
  requires(!std::same_as<F, LoadedCallback>) LoadedCallback(F callback)
      : callback_(Adapt(std::move(callback), Signature<F>())) {}

  void operator()(Base* screen) const {
    if (callback_) callback_(screen);
  }

 private:
  using Function = std::function<void(Base*)>;
  template <class T>
  struct Takes {};

  template <class F>
  struct SignatureOf : SignatureOf<decltype(std::function(std::declval<F>()))> {};
  template <class F>
  struct SignatureOf<BoundCallback<F>> : SignatureOf<F> {};
  template <class R, class... Args>
  struct SignatureOf<std::function<R(Args...)>> {
    using Type = Takes<void(Args...)>;
  };
  template <class F>
  using Signature = typename SignatureOf<F>::Type;

  template <class F>
  static Function Adapt(F callback, Takes<void()>) {
    return [callback = std::move(callback)](Base*) mutable { callback(); };
  }
  template <class F, class T>
  static Function Adapt(F callback, Takes<void(T*)>) {
    return [callback = std::move(callback)](Base* screen) mutable { callback(dynamic_cast<T*>(screen)); };
  }
  template <class F, class T>
  static Function Adapt(F callback, Takes<void(T&)>) {
    return [callback = std::move(callback)](Base* screen) mutable {
      if (T* ofThatClass = dynamic_cast<T*>(screen)) callback(*ofThatClass);
    };
  }

  Function callback_;
};

}  // namespace corvane
