#include "ui/screens/UIDimmer.h"

#include "engine/Binding.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "foundation/TextTools.h"
#include "ui/controls/SpriteSheetImage.h"

namespace corvane {

using engine::Color;

namespace {

constexpr std::string_view picture = "<sprite", coloredPicture = "<sprite color=#";

std::string HexOf(Color color) {
  char hex[9];
  std::snprintf(hex, sizeof hex, "%02X%02X%02X%02X", color.r, color.g, color.b, color.a);
  return hex;
}

/// Changes the colour of sprites inside a text.
std::string Recolored(std::string text, Color color) {
  const std::string hex = HexOf(color);
  const bool colored = LowerCase(text).find(coloredPicture) != text.npos;
  if (!colored && color == Color{}) return text;
  const std::string_view mark = colored ? coloredPicture : picture;
  const std::string added = colored ? hex : " color=#" + hex;
  for (std::size_t at = 0; (at = LowerCase(text).find(mark, at)) != text.npos; at += added.size()) {
    at += mark.size();
    text.replace(at, colored ? hex.size() : 0, added);
  }
  return text;
}

}  // namespace

void UIDimmer::Bind(engine::Binding& bind) {
  bind("dimmerObjects", dimmerObjects, engine::Need::Optional);
  bind("dimmerObjectsIncludingChildern", dimmerObjectsIncludingChildern, engine::Need::Optional);
  bind("excludeObjects", excludeObjects, engine::Need::Optional);
  bind.Value("colorDivider", colorDivider);
}

void UIDimmer::OnStep() {
  if (std::exchange(previous_, dimmerState) == dimmerState) return;
  for (const auto& object : dimmerObjects) UpdateObject(object.Get());
  for (const auto& object : dimmerObjectsIncludingChildern) UpdateTree(object.Get());
}

void UIDimmer::UpdateTree(engine::SceneObject* object) {
  if (!UpdateObject(object)) return;
  for (engine::SceneObject* child : object->Children()) UpdateTree(child);
}

bool UIDimmer::UpdateObject(engine::SceneObject* object) {
  if (!object || std::find(excludeObjects.begin(), excludeObjects.end(), object) != excludeObjects.end()) return false;
  if (auto* image = object->Get<engine::Image>()) {
    // Images without a loaded sprite are transparent, but will be white.
    const Color color = dynamic_cast<SpriteSheetImage*>(image) ? Color{} : image->GetColor();
    image->SetColor(ColorFor(OriginalOf(*image, color).color));
  }
  if (auto* text = object->Get<engine::Text>()) {
    Original& original = OriginalOf(*text, text->GetColor());
    text->SetColor(ColorFor(original.color));
    ColorPictures(*text, original);
  }
  return true;
}

UIDimmer::Original& UIDimmer::OriginalOf(engine::Graphic& graphic, Color color) {
  for (Original& known : originals_)
    if (known.graphic == &graphic) return known;
  return originals_.emplace_back(Original{&graphic, color, {}, {}});
}

Color UIDimmer::ColorFor(Color original) const {
  if (dimmerState == DimmerState::FullBright) return original;
  const auto less = [](std::uint8_t from, std::uint8_t by) {
    return static_cast<std::uint8_t>(std::max(from - by, 0));
  };
  return {less(original.r, colorDivider.r), less(original.g, colorDivider.g), less(original.b, colorDivider.b),
          less(original.a, colorDivider.a)};
}

void UIDimmer::ColorPictures(engine::Text& text, Original& original) const {
  if (text.GetText().find(picture) == std::string::npos) return;
  if (text.GetText() != original.dimmedText) original.text = text.GetText();  // the screen has changed the text
  const bool bright = dimmerState == DimmerState::FullBright;
  original.dimmedText = bright ? original.text : Recolored(original.text, text.GetColor());
  text.SetText(original.dimmedText);
}

}  // namespace corvane
