/*
 * Finds sprites through one replaceable source, except for the sheet "shape", which works even
 * without a source.
 */
#include "engine/drawing/Sprite.h"

#include "engine/drawing/Shapes.h"
#include "engine/ui/Canvas.h"

namespace engine {

namespace {
Sprites::Source source;
unsigned generation = 1;
}  // namespace

void Sprites::SetSource(Source newSource) {
  source = std::move(newSource);
  Arrived();
}

SpritePtr Sprites::Find(std::string_view sheet, std::string_view name) {
  if (sheet == "shape") return ShapeSprite(name);
  return source ? source(sheet, name) : nullptr;
}

void Sprites::Arrived() {
  // A changed number tells callers who kept the old one that earlier results may be outdated,
  // including failed searches.
  ++generation;
  Canvas::Repaint();
}

unsigned Sprites::Generation() { return generation; }

}  // namespace engine
