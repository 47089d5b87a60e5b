#pragma once

#include <string>

#include "engine/ui/Image.h"

namespace corvane {

/// Returns the bundle that contains a sheet.
std::string BundleOfSheet(const std::string& sheet);

/// An image whose template names a sheet and a sprite. Invisible until the sprite is loaded.
class SpriteSheetImage : public engine::Image {
 public:
  void Bind(engine::Binding& bind) override;

  void ReloadSprite();
  bool HasSprite() const { return GetSprite() != nullptr; }
  void ClearSprite() { SetSprite(engine::SpritePtr()); }

  std::string spriteSheet;
  std::string spriteName;
};

}  // namespace corvane
