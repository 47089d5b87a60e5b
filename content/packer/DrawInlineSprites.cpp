/*
 * Writes a drawing of 64 pixels for each currency that names an inline sprite, showing the item
 * picture of the same name; DrawPictures makes pictures of them if it runs afterwards.
 */
#include "content/packer/Sources.h"
#include "content/packer/Steps.h"
#include "foundation/Table.h"

namespace corvane::content {

void DrawInlineSprites(Sources& sources) {
  const std::string table = "bundles/gamedata/account/currencies.csv";
  if (!sources.Has(table)) return;
  std::string drawings;
  for (const Row currency : Table(table, sources.Read(table))) {
    const std::string sprite = currency.GetOr("inlineSpriteString", "");
    if (!sprite.empty()) drawings += '[' + sprite + " 64]\nuse atlas-items/" + sprite + '\n';
  }
  sources.Put("drawings/atlas-inlinesprites/currencies.drawing", drawings);
}

}  // namespace corvane::content
