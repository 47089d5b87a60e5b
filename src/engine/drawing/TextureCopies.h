#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/drawing/Texture.h"
#include "foundation/Clock.h"

namespace engine {

/// A display's copies of textures, one for each level it needed. Copies are renewed after changes. Unused
/// copies are dropped if the texture is gone or if all copies exceed the display's limit in bytes. Other copies are
/// kept, so that players see a screen complete when they return to it.
template <class Copy>
class TextureCopies {
 public:
  explicit TextureCopies(std::size_t room = 0) : room_(room) {}

  /// `take(pixels, rows, copy)` copies these rows.
  template <class Take>
  Copy& Get(const Texture& texture, int level, Take take) {
    const auto [found, isNew] = entries_.try_emplace(Key(texture, level));
    Entry& entry = found->second;
    if (isNew || entry.version != texture.Version()) {
      const Pixels& pixels = texture.GetPixels();
      entry.texture = texture.weak_from_this();
      entry.bytes = std::size_t(pixels.width >> level) * std::size_t(pixels.height >> level) * 4;
      take(pixels, isNew ? Texture::Rows{0, pixels.height} : texture.ChangedSince(entry.version), entry.copy);
      entry.version = texture.Version();
      taken_.push_back(texture.weak_from_this());
    }
    entry.lastUsed = now_;
    return entry.copy;
  }
  /// Returns null if there is no copy.
  Copy* Find(const Texture& texture, int level) {
    const auto found = entries_.find(Key(texture, level));
    if (found == entries_.end()) return nullptr;
    found->second.lastUsed = now_;
    return &found->second.copy;
  }
  /// `isComplete` is true if no copy is missing. Textures can then free their pixels.
  void EndFrame(bool isComplete) {
    DropOld();
    now_ = corvane::Clock::Seconds();
    if (!isComplete) return;
    for (const auto& texture : taken_)
      if (const auto still = texture.lock()) still->LetPixelsGo();
    taken_.clear();
  }
  void Clear() { entries_.clear(); }

 private:
  static constexpr double secondsKept = 10;
  static std::uint64_t Key(const Texture& texture, int level) { return texture.Id() << 4 | std::uint64_t(level); }
  struct Entry {
    Copy copy;
    std::uint32_t version = 0;
    double lastUsed = 0;
    std::size_t bytes = 0;
    std::weak_ptr<const Texture> texture;
  };
  void DropOld() {
    std::size_t bytes = 0;
    std::erase_if(entries_, [&](const auto& item) {
      const Entry& entry = item.second;
      if (now_ - entry.lastUsed > secondsKept && entry.texture.expired()) return true;
      bytes += entry.bytes;
      return false;
    });
    while (bytes > room_) {
      const auto oldest = std::ranges::min_element(entries_, {}, [](const auto& item) { return item.second.lastUsed; });
      if (now_ - oldest->second.lastUsed <= secondsKept) return;
      bytes -= oldest->second.bytes;
      entries_.erase(oldest);
    }
  }

  const std::size_t room_;
  std::unordered_map<std::uint64_t, Entry> entries_;
  std::vector<std::weak_ptr<const Texture>> taken_;  // used since the last complete frame
  double now_ = corvane::Clock::Seconds();           // start of this frame
};

}  // namespace engine
