#pragma once

#include <algorithm>
#include <memory>
#include <unordered_map>
#include <vector>

#include "foundation/QxGukey.h"

namespace corvane {

/// Items by key, in the order in which they were added.
template <class T>
class ItemsByID {
 public:
  /// Returns null if the item does not exist.
  std::shared_ptr<T> Find(const QxGukey& id) const {
    const auto found = byID_.find(id);
    return found == byID_.end() ? nullptr : found->second;
  }
  bool Has(const QxGukey& id) const { return byID_.contains(id); }
  /// Returns false and changes nothing if the key exists.
  bool Add(const QxGukey& id, std::shared_ptr<T> item) {
    if (!byID_.try_emplace(id, item).second) return false;
    all_.push_back(std::move(item));
    return true;
  }
  /// Adds the item or replaces the one with the same key.
  void Put(const QxGukey& id, std::shared_ptr<T> item) {
    std::shared_ptr<T>& its = byID_[id];
    if (its)
      *std::find(all_.begin(), all_.end(), its) = item;
    else
      all_.push_back(item);
    its = std::move(item);
  }
  /// Returns the removed item or null.
  std::shared_ptr<T> Remove(const QxGukey& id) {
    const auto found = byID_.find(id);
    if (found == byID_.end()) return nullptr;
    const std::shared_ptr<T> item = std::move(found->second);
    byID_.erase(found);
    all_.erase(std::find(all_.begin(), all_.end(), item));
    return item;
  }
  void Reserve(std::size_t items) {
    all_.reserve(items);
    byID_.reserve(items);
  }

  const std::vector<std::shared_ptr<T>>& All() const { return all_; }
  std::size_t Size() const { return all_.size(); }
  auto begin() const { return all_.begin(); }
  auto end() const { return all_.end(); }

 private:
  std::vector<std::shared_ptr<T>> all_;
  std::unordered_map<QxGukey, std::shared_ptr<T>> byID_;
};

}  // namespace corvane
