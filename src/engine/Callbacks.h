#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "foundation/Logger.h"

namespace engine {

/// A list of callbacks. Errors are logged with the place where the callback was added, and the next one is still
/// called. Callbacks may add to the list and clear it.
template <class... Args>
class Callbacks {
  using Where = corvane::Logger::Where;

 public:
  void Add(std::function<void(Args...)> callback, Where where = Where::current()) {
    if (callback) list_.push_back({std::move(callback), where});
  }
  /// Adds a callback that ignores the arguments.
  void Add(std::function<void()> callback, Where where = Where::current()) requires(sizeof...(Args) > 0) {
    if (callback) list_.push_back({[callback = std::move(callback)](Args...) { callback(); }, where});
  }
  void Clear() { list_.clear(); }
  bool Empty() const { return list_.empty(); }

  void operator()(Args... args) const {
    for (std::size_t i = 0; i < list_.size(); ++i) {
      const Entry entry = list_[i];  // copied, because the list may be cleared
      corvane::Logger::Guard([&] { entry.callback(args...); }, corvane::Logger::LocalAndRemote, entry.where);
    }
  }

 private:
  struct Entry {
    std::function<void(Args...)> callback;
    Where where;
  };
  std::vector<Entry> list_;
};

}  // namespace engine
