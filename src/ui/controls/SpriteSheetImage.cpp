/*
 * Requests a sprite by sheet and name once both are bound. Code that changes these fields later
 * must call ReloadSprite itself.
 */
#include "ui/controls/SpriteSheetImage.h"

#include "engine/Binding.h"

namespace corvane {

// Both "map" and "atlas-map" give "atlas-map", so templates may use either form.
std::string BundleOfSheet(const std::string& sheet) {
  return sheet.empty() || sheet.starts_with("atlas-") ? sheet : "atlas-" + sheet;
}

void SpriteSheetImage::Bind(engine::Binding& bind) {
  Image::Bind(bind);
  bind.Value("spriteSheet", spriteSheet, spriteSheet);
  bind.Value("spriteName", spriteName, spriteName);
  ReloadSprite();
}

void SpriteSheetImage::ReloadSprite() {
  if (!spriteSheet.empty() && !spriteName.empty()) SetSprite(BundleOfSheet(spriteSheet) + '/' + spriteName);
}

}  // namespace corvane
