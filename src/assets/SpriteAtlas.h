#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "assets/AssetData.h"
#include "engine/drawing/Sprite.h"

namespace engine {
struct Pixels;
}

namespace corvane {

/// Many small pictures on one sheet. Immutable. Sprites keep the sheet alive.
class SpriteAtlas {
 public:
  using Sprites = std::map<std::string, engine::SpritePtr, std::less<>>;

  /// `again` must return the complete data, on any thread. The sheet then need not stay in memory, and `data` may end
  /// inside it, see `ReadTexture`. Throws FormatError if the data is not an atlas.
  SpriteAtlas(const std::string& name, const AssetData& data, const std::function<AssetData()>& again = nullptr);
  /// Writes the format that the constructor reads. `sheet` contains the pixels.
  static std::string Store(const std::map<std::string, engine::Sprite>& sprites, const engine::Pixels& sheet);

  const Sprites& All() const { return sprites_; }
  /// Takes a lower-case name. Returns null if the sprite is missing.
  engine::SpritePtr GetSprite(std::string_view name) const;

 private:
  Sprites sprites_;
};
using SpriteAtlasPtr = std::shared_ptr<const SpriteAtlas>;

}  // namespace corvane
