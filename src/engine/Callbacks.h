#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "foundation/Logger.h"

namespace engine {

/// Who wants to be told of something. An error that one throws is logged and the next is still called. A callback may
/// add and clear callbacks of the same list.
template <class... Args>
class Callbacks {
 public:
  void Add(std::function<void(Args...)> callback) {
    if (callback) list_.push_back(std::move(callback));
  }
  /// One that need not know what it is called with.
  void Add(std::function<void()> callback) requires(sizeof...(Args) > 0) {
    if (callback) list_.push_back([callback = std::move(callback)](Args...) { callback(); });
  }
  void Clear() { list_.clear(); }
  bool Empty() const { return list_.empty(); }

  void operator()(Args... args) const {
    for (std::size_t i = 0; i < list_.size(); ++i)
      corvane::Logger::Guard([&, callback = list_[i]] { callback(args...); });  // a copy: the list may be cleared
  }

 private:
  std::vector<std::function<void(Args...)>> list_;
};

}  // namespace engine
