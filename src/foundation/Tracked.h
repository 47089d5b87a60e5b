#pragma once

#include <concepts>
#include <memory>
#include <utility>

namespace corvane {

/// Base of what others may outlive. Whoever keeps a watch on it learns at once when it has gone.
class Tracked {
 public:
  using Watch = std::weak_ptr<const void>;

  Tracked() = default;
  Tracked(const Tracked&) {}  // a copy has a life of its own
  Tracked& operator=(const Tracked&) { return *this; }

  Watch Life() const {
    if (!life_ && !ended_) life_ = std::make_shared<char>();
    return life_;
  }

 protected:
  ~Tracked() = default;
  /// For classes that are gone for others before their memory is.
  void EndLife() {
    life_.reset();
    ended_ = true;
  }

 private:
  mutable std::shared_ptr<const void> life_;  // made when somebody first asks
  bool ended_ = false;
};

/// A callback that may come late: does nothing once its owner has gone.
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
