/*
 * Appends each key and its text to one string and finds them through entries with offsets, which
 * stay valid when the string moves. Views returned by Find do not: the next Add may move the
 * characters.
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/NameIndex.h"

namespace corvane {

/// Many texts by key in a single block of memory.
class TextTable {
 public:
  void Reserve(std::size_t texts) {
    entries_.reserve(texts);
    index_.Reserve(texts);
  }

  /// Replaces the text of an existing key.
  void Add(std::string_view key, std::string_view text) {
    entries_.push_back({characters_.size(), key.size(), text.size()});
    characters_.append(key).append(text);
    // The entry must exist before Insert, because KeyAt reads the key through it.
    const std::uint32_t earlier = index_.Insert(static_cast<std::uint32_t>(entries_.size() - 1), KeyAt{*this});
    if (earlier == NameIndex::Missing) return;
    // The old position takes over the new offsets, so the index stays valid. The replaced
    // characters remain in the block.
    entries_[earlier] = entries_.back();
    entries_.pop_back();
  }

  std::optional<std::string_view> Find(std::string_view key) const {
    const std::uint32_t position = index_.Find(key, KeyAt{*this});
    if (position == NameIndex::Missing) return std::nullopt;
    const Entry& entry = entries_[position];
    // The text follows its key: ab with xyz at offset 0 gives the characters 2 to 4.
    return std::string_view(characters_).substr(entry.offset + entry.keyLength, entry.textLength);
  }

  std::size_t Size() const { return entries_.size(); }

 private:
  struct Entry {
    std::size_t offset, keyLength, textLength;
  };
  struct KeyAt {
    const TextTable& table;
    std::string_view operator()(std::uint32_t position) const {
      const Entry& entry = table.entries_[position];
      return std::string_view(table.characters_).substr(entry.offset, entry.keyLength);
    }
  };

  std::string characters_;
  std::vector<Entry> entries_;
  NameIndex index_;
};

}  // namespace corvane
