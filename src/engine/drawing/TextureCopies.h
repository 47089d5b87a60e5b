#pragma once

#include <cstdint>
#include <unordered_map>

#include "engine/drawing/DrawList.h"

namespace engine {

/// What a display made of the textures it has met, one for each level that it needed. A copy is made anew when its
/// texture changed, and dropped when it was not drawn for a while: its texture may be gone.
template <class Copy>
class TextureCopies {
 public:
  /// `take(pixels, rows, copy)` takes those rows into the copy.
  template <class Take>
  Copy& Get(const Texture& texture, int level, Take take) {
    Entry& entry = entries_[Key(texture, level)];
    const bool isNew = entry.lastUsed == 0;
    if (isNew || entry.version != texture.Version()) {
      take(texture.GetPixels(),
           isNew ? Texture::Rows{0, texture.GetPixels().height} : texture.ChangedSince(entry.version), entry.copy);
      entry.version = texture.Version();
    }
    entry.lastUsed = frame_;
    return entry.copy;
  }
  /// Null when there is none yet.
  Copy* Find(const Texture& texture, int level) {
    const auto found = entries_.find(Key(texture, level));
    if (found == entries_.end()) return nullptr;
    found->second.lastUsed = frame_;
    return &found->second.copy;
  }
  void EndFrame() {
    if (++frame_ % keptFrames == 0)
      std::erase_if(entries_, [this](const auto& item) { return frame_ - item.second.lastUsed > keptFrames; });
  }
  void Clear() { entries_.clear(); }

 private:
  static constexpr std::uint64_t keptFrames = 300;
  static std::uint64_t Key(const Texture& texture, int level) { return texture.Id() << 4 | std::uint64_t(level); }
  struct Entry {
    Copy copy;
    std::uint32_t version = 0;
    std::uint64_t lastUsed = 0;
  };
  std::unordered_map<std::uint64_t, Entry> entries_;
  std::uint64_t frame_ = 1;
};

}  // namespace engine
