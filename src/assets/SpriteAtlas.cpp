#include "assets/SpriteAtlas.h"

#include "assets/Picture.h"
#include "foundation/Errors.h"
#include "foundation/Table.h"

namespace corvane {

// Format: a table of the sprites, a zero byte, the picture.

SpriteAtlas::SpriteAtlas(const std::string& name, const AssetData& data, const std::function<AssetData()>& again) {
  const std::string_view text = data.Text();
  const std::size_t end = text.find('\0');
  if (end == text.npos) throw FormatError("'" + name + "' is not an atlas");
  std::function<engine::Pixels()> pictureAgain;
  if (again) pictureAgain = [again, end] { return ReadPicture(again().Bytes().subspan(end + 1)); };
  const auto sheet = ReadTexture(data.Bytes().subspan(end + 1), pictureAgain);
  for (const Row row : Table(name, text.substr(0, end), Table::Cells::Plain)) {
    engine::Sprite sprite;
    sprite.texture = sheet;
    sprite.pixels = {row.Get<float>("x"), row.Get<float>("y"), row.Get<float>("width"), row.Get<float>("height")};
    sprite.border = {row.GetOr("left", 0.0f), row.GetOr("right", 0.0f), row.GetOr("top", 0.0f),
                     row.GetOr("bottom", 0.0f)};
    const engine::Rect& pixels = sprite.pixels;
    if (!(pixels.x >= 0 && pixels.y >= 0 && pixels.Right() <= sheet->Size().x && pixels.Top() <= sheet->Size().y))
      throw FormatError("The atlas '" + name + "' has '" + std::string(row.Key()) + "' outside its sheet");
    sprites_.emplace(row.Key(), std::make_shared<const engine::Sprite>(std::move(sprite)));
  }
}

std::string SpriteAtlas::Store(const std::map<std::string, engine::Sprite>& sprites, const engine::Pixels& sheet) {
  std::string data = "sprite,x,y,width,height,left,right,top,bottom\n";
  for (const auto& [name, sprite] : sprites) {
    const auto& [x, y, width, height] = sprite.pixels;
    const auto& [left, right, top, bottom] = sprite.border;
    data += name;
    for (const float value : {x, y, width, height, left, right, top, bottom})
      data += ',' + std::to_string(static_cast<int>(value));
    data += '\n';
  }
  return data + '\0' + StorePicture(sheet);
}

engine::SpritePtr SpriteAtlas::GetSprite(std::string_view name) const {
  const auto sprite = sprites_.find(name);
  return sprite == sprites_.end() ? nullptr : sprite->second;
}

}  // namespace corvane
