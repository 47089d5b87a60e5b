#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/Errors.h"
#include "foundation/NameIndex.h"

namespace corvane {

/// Items by key, in the order of the file.
template <class T>
class Keyed {
 public:
  Keyed() = default;
  /// The name is for messages.
  explicit Keyed(std::string name) : name_(std::move(name)) {}

  /// Returns null if the key is missing.
  const T* Find(std::string_view key) const {
    const std::uint32_t position = index_.Find(key, KeyAt());
    return position == NameIndex::Missing ? nullptr : &items_[position].second;
  }
  bool Has(std::string_view key) const { return Find(key) != nullptr; }
  /// Throws KeyError if the key is missing.
  const T& operator[](std::string_view key) const {
    if (const T* item = Find(key)) return *item;
    throw KeyError(name_ + " has no '" + std::string(key) + "'.");
  }

  /// Replaces an earlier item with the same key.
  T& Put(std::string_view key, T item) {
    items_.emplace_back(key, std::move(item));
    const std::uint32_t earlier = index_.Insert(static_cast<std::uint32_t>(items_.size() - 1), KeyAt());
    if (earlier == NameIndex::Missing) return items_.back().second;
    items_[earlier].second = std::move(items_.back().second);
    items_.pop_back();
    return items_[earlier].second;
  }
  void Reserve(std::size_t items) {
    items_.reserve(items);
    index_.Reserve(items);
  }

  std::size_t Size() const { return items_.size(); }
  auto begin() const { return items_.begin(); }  // iterates over pairs of key and item
  auto end() const { return items_.end(); }

 private:
  auto KeyAt() const {
    return [this](std::uint32_t position) { return std::string_view(items_[position].first); };
  }

  std::string name_;
  std::vector<std::pair<std::string, T>> items_;
  NameIndex index_;
};

}  // namespace corvane
