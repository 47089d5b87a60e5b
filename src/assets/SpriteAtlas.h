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

/// Many small pictures on one sheet. Immutable; sprites keep the sheet when the atlas has gone.
class SpriteAtlas {
 public:
  using Sprites = std::map<std::string, engine::SpritePtr, std::less<>>;

  /// `again` gives the same data once more, on any thread: then the sheet need not stay in memory, and `data` may end
  /// within it (`ReadTexture`). Throws FormatError for what is no atlas.
  SpriteAtlas(const std::string& name, const AssetData& data, const std::function<AssetData()>& again = nullptr);
  /// The form that the constructor reads. The pixels are those of the sheet.
  static std::string Store(const std::map<std::string, engine::Sprite>& sprites, const engine::Pixels& sheet);

  const Sprites& All() const { return sprites_; }
  /// By its name in lower case; null when the atlas lacks it.
  engine::SpritePtr GetSprite(std::string_view name) const;

 private:
  Sprites sprites_;
};
using SpriteAtlasPtr = std::shared_ptr<const SpriteAtlas>;

}  // namespace corvane
