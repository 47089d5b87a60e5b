/*
 * Turns an element into a colour through a row of the game data's colour table. The enum overload
 * converts the element to its name and leaves the lookup to the text overload.
 */
#include "ui/controls/ColorHexManager.h"

#include "engine/ColorText.h"
#include "foundation/EnumTable.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"

namespace corvane {

engine::Color ColorHexManager::ColorFromElement(ElementType element) {
  return ColorFromElement(convertToString(element, elementNames));
}

engine::Color ColorHexManager::ColorFromElement(std::string_view element) {
  constexpr engine::Color transparent{0, 0, 0, 0};
  const std::string key = LowerCase("element_" + std::string(element));
  const Row row = GameData::Current().colorHexData.Find(key);
  if (!row) {
    Logger::Warning("Can't find hexcolor", Logger::LocalAndRemote, {{"colorKey", key}});
    return transparent;
  }
  // Text that cannot be parsed gives transparent too, but without a warning.
  return engine::ColorFromText(row.GetOr("colorHex", "")).value_or(transparent);
}

}  // namespace corvane
