#pragma once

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
auto Bound(const Tracked* owner, F callback) {
  return [life = owner->Life(), callback = std::move(callback)](auto&&... args) mutable {
    if (!life.expired()) callback(std::forward<decltype(args)>(args)...);
  };
}

}  // namespace corvane
