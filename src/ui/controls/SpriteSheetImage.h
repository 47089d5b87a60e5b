#pragma once

#include <string>

#include "engine/ui/Image.h"

namespace corvane {

/// The bundle that a sheet comes from.
std::string BundleOfSheet(const std::string& sheet);

/// An image that names its sprite and the sheet that holds it. It shows nothing until that is loaded.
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
