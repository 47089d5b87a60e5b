#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "foundation/Logger.h"

namespace engine {

/// Who wants to be told of something. An error that one throws is logged, with where it was added, and the next is
/// still called. A callback may add and clear callbacks of the same list.
template <class... Args>
class Callbacks {
  using Where = corvane::Logger::Where;

 public:
  void Add(std::function<void(Args...)> callback, Where where = Where::current()) {
    if (callback) list_.push_back({std::move(callback), where});
  }
  /// One that need not know what it is called with.
  void Add(std::function<void()> callback, Where where = Where::current()) requires(sizeof...(Args) > 0) {
    if (callback) list_.push_back({[callback = std::move(callback)](Args...) { callback(); }, where});
  }
  void Clear() { list_.clear(); }
  bool Empty() const { return list_.empty(); }

  void operator()(Args... args) const {
    for (std::size_t i = 0; i < list_.size(); ++i) {
      const Entry entry = list_[i];  // a copy: the list may be cleared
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
