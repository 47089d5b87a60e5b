#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/Logger.h"
#include "foundation/Tracked.h"

namespace corvane {

/// Loads items by key and caches them. Simultaneous requests for a key share one load. Items stay valid for their
/// owners after the cache is cleared. Main thread only.
template <class T>
class Loader : public Tracked {
 public:
  using Item = std::shared_ptr<T>;
  using Callback = std::function<void(const Item&)>;  ///< receives null if loading failed
  using OnLoaded = std::function<void(Item)>;

  /// `load` starts the loading and must call its argument once, with null on failure. Cached items are passed on at
  /// once, and the result is 0. Otherwise the result is a number for RemoveLoaderCallback.
  std::int32_t Get(const std::string& key, const std::function<void(OnLoaded)>& load, Callback callback) {
    if (const Item item = GetCached(key)) {
      callback(item);
      return 0;
    }
    const std::int32_t id = ++lastId_;
    const auto [waiting, first] = waiting_.try_emplace(key);
    waiting->second.emplace_back(id, std::move(callback));
    if (!first) return id;
    const auto finish = Bound(this, [this, key](Item item) { Finish(key, std::move(item)); });
    if (!Logger::Guard([&] { load(finish); })) Finish(key, nullptr);
    return id;
  }

  void RemoveLoaderCallback(std::string_view key, std::int32_t id) {
    const auto waiting = waiting_.find(key);
    if (waiting != waiting_.end()) std::erase_if(waiting->second, [&](const auto& entry) { return entry.first == id; });
  }

  Item GetCached(std::string_view key) const {
    const auto found = cache_.find(key);
    return found == cache_.end() ? nullptr : found->second;
  }
  void Cache(const std::string& key, Item item) {
    if (item) cache_.insert_or_assign(key, std::move(item));
  }
  void ClearCache() { std::exchange(cache_, {}); }
  /// Removes the cached items that match.
  template <class Condition>
  void Forget(Condition condition) {
    std::erase_if(cache_, [&](const auto& entry) { return condition(entry.second); });
  }

 protected:
  const auto& Cached() const { return cache_; }

 private:
  using Waiting = std::vector<std::pair<std::int32_t, Callback>>;

  void Finish(const std::string& key, Item item) {
    // Before the callbacks, which may request the same key again.
    Cache(key, item);
    const auto node = waiting_.extract(key);
    if (!node) return;
    for (const auto& [id, callback] : node.mapped()) Logger::Guard([&] { callback(item); });
  }

  std::map<std::string, Item, std::less<>> cache_;
  std::map<std::string, Waiting, std::less<>> waiting_;
  std::int32_t lastId_ = 0;
};

}  // namespace corvane
