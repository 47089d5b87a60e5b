/*
 * Maps names to positions by open addressing, while the names themselves stay in the caller's
 * list. A slot holds only a hash and a position, so Find and Insert call `nameAt` to compare
 * texts, and the name at a stored position must not change until Clear. Both probe from the hash's
 * slot to the next free one, wrapping at the end of the table.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <utility>
#include <vector>

namespace corvane {

/// A flat hash table that finds the positions of names in the caller's list. `nameAt(position)` must return the name at
/// that position.
class NameIndex {
 public:
  static constexpr std::uint32_t Missing = ~std::uint32_t{0};

  bool Empty() const { return slots_.empty(); }
  void Clear() { slots_.clear(), used_ = 0; }

  template <class NameAt>
  std::uint32_t Find(std::string_view name, const NameAt& nameAt) const {
    if (slots_.empty()) return Missing;
    const std::uint32_t hash = Hash(name);
    for (std::size_t i = hash & Mask(); slots_[i].position != Missing; i = (i + 1) & Mask())
      if (slots_[i].hash == hash && nameAt(slots_[i].position) == name) return slots_[i].position;
    return Missing;
  }

  /// Adds the name and returns `Missing`. If the name exists, returns its position and changes nothing.
  template <class NameAt>
  std::uint32_t Insert(std::uint32_t position, const NameAt& nameAt) {
    // Keeps at least a third of the slots free, because probing for a new name stops only at a
    // free one. 16 slots hold 10 names; the 11th (33 > 32) grows the table to 32.
    if ((used_ + 1) * 3 > slots_.size() * 2) Grow(used_ + 1);
    // The caller's list must already contain the new name at this position.
    const std::string_view name = nameAt(position);
    const std::uint32_t hash = Hash(name);
    std::size_t i = hash & Mask();
    for (; slots_[i].position != Missing; i = (i + 1) & Mask())
      if (slots_[i].hash == hash && nameAt(slots_[i].position) == name) return slots_[i].position;
    slots_[i] = {hash, position};
    ++used_;
    return Missing;
  }

  void Reserve(std::size_t names) {
    if (names * 3 > slots_.size() * 2) Grow(names);
  }

 private:
  struct Slot {
    std::uint32_t hash = 0;
    std::uint32_t position = Missing;
  };

  static std::uint32_t Hash(std::string_view name) {
    return static_cast<std::uint32_t>(std::hash<std::string_view>{}(name));
  }
  std::size_t Mask() const { return slots_.size() - 1; }

  void Grow(std::size_t names) {
    // The size stays a power of two, which Mask needs.
    std::size_t size = 16;
    while (size * 2 < names * 3 + 2) size *= 2;
    if (size <= slots_.size()) size = slots_.size() * 2;
    const std::vector<Slot> old = std::exchange(slots_, std::vector<Slot>(size));
    // The stored hashes are enough to move the slots, and the names are known to differ, so none
    // is compared.
    for (const Slot& slot : old) {
      if (slot.position == Missing) continue;
      std::size_t i = slot.hash & Mask();
      while (slots_[i].position != Missing) i = (i + 1) & Mask();
      slots_[i] = slot;
    }
  }

  std::vector<Slot> slots_;
  std::size_t used_ = 0;
};

}  // namespace corvane
