#pragma once

#include <concepts>
#include <memory>
#include <utility>

namespace corvane {

/// Base of objects that others may outlive. Watchers notice at once when the object is gone.
class Tracked {
 public:
  using Watch = std::weak_ptr<const void>;

  Tracked() = default;
  Tracked(const Tracked&) {}  // a copy has its own lifetime
  Tracked& operator=(const Tracked&) { return *this; }

  Watch Life() const {
    if (!life_ && !ended_) life_ = std::make_shared<char>();
    return life_;
  }

 protected:
  ~Tracked() = default;
  /// For classes whose objects end before their memory is freed.
  void EndLife() {
    life_.reset();
    ended_ = true;
  }

 private:
  mutable std::shared_ptr<const void> life_;  // created on first use
  bool ended_ = false;
};

/// Wraps a callback so that it does nothing after its owner is gone.
template <class F>
struct BoundCallback {
  Tracked::Watch owner;
  F callback;

  template <class... Args>
  requires std::invocable<F&, Args...>
  void operator()(Args&&... args) {
    if (!owner.expired()) callback(std::forward<Args>(args)...);
  }
};
template <class F>
BoundCallback<F> Bound(const Tracked* owner, F callback) {
  return {owner->Life(), std::move(callback)};
}

}  // namespace corvane
