#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

/// Pixels in memory with four bytes each: red, green, blue and alpha. Rows start at the top. Only textures multiply
/// colours by alpha.
struct Pixels {
  int width = 0;
  int height = 0;
  std::vector<std::uint8_t> data;
};

/// A picture that displays can draw. Displays copy it on first use and after changes.
class Texture : public std::enable_shared_from_this<Texture> {
 public:
  /// `again` must return the same pixels on any thread. They can then be freed while displays have copies. The texture
  /// must be owned by a shared_ptr.
  ///
  /// The constructor multiplies all colours, so create large textures on a worker thread. Throws ArgumentError if data
  /// and size do not match.
  explicit Texture(Pixels pixels, std::function<Pixels()> again = nullptr);
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;

  /// Restores freed pixels immediately, which is slow for large textures.
  const Pixels& GetPixels() const;
  /// Returns false if the pixels were freed, and starts restoring them in the background.
  bool HasPixels() const;
  void LetPixelsGo() const;
  Vec2 Size() const { return {static_cast<float>(pixels_.width), static_cast<float>(pixels_.height)}; }
  /// Returns the pixels for changes. Their number must stay the same. Displays then update their copies.
  Pixels& Change() { return Change(0, pixels_.height); }
  /// Announces changes in these rows only.
  Pixels& Change(int firstRow, int rowCount);
  std::uint32_t Version() const { return static_cast<std::uint32_t>(changes_.size()); }
  struct Rows {
    int first, end;
  };
  Rows ChangedSince(std::uint32_t version) const;
  std::uint64_t Id() const { return id_; }  ///< never reused, unlike addresses

 private:
  mutable Pixels pixels_;
  mutable bool isComing_ = false;
  std::function<Pixels()> again_;
  std::uint64_t id_;
  std::vector<Rows> changes_;  // one for each version
};

}  // namespace engine
