#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

/// Pixels in memory: four bytes each (red, green, blue, alpha), rows from the top. Only those of a texture have their
/// colours multiplied with alpha.
struct Pixels {
  int width = 0;
  int height = 0;
  std::vector<std::uint8_t> data;
};

/// A picture that displays can draw. A display makes its own copy when it first meets one or when `version` grew.
class Texture : public std::enable_shared_from_this<Texture> {
 public:
  /// `again` makes the same pixels once more, on any thread: then they are let go while displays have their copies. It
  /// needs a texture that is shared.
  ///
  /// Multiplies the colours, so large ones are best made on a worker. Throws ArgumentError when data and size do not
  /// agree.
  explicit Texture(Pixels pixels, std::function<Pixels()> again = nullptr);
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;

  /// Those that were let go are made again at once, which takes a while when they are many.
  const Pixels& GetPixels() const;
  /// False for those that were let go: then a worker begins to make them again.
  bool HasPixels() const;
  void LetPixelsGo() const;
  Vec2 Size() const { return {static_cast<float>(pixels_.width), static_cast<float>(pixels_.height)}; }
  /// Change the pixels, not their number, and displays take them anew.
  Pixels& Change() { return Change(0, pixels_.height); }
  /// The same when only those rows change.
  Pixels& Change(int firstRow, int rowCount);
  std::uint32_t Version() const { return static_cast<std::uint32_t>(changes_.size()); }
  struct Rows {
    int first, end;
  };
  Rows ChangedSince(std::uint32_t version) const;
  std::uint64_t Id() const { return id_; }  ///< never used again, unlike an address

 private:
  mutable Pixels pixels_;
  mutable bool isComing_ = false;
  std::function<Pixels()> again_;
  std::uint64_t id_;
  std::vector<Rows> changes_;  // one a version
};

}  // namespace engine
