#pragma once

#include <set>
#include <string>

#include "engine/drawing/Texture.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace corvane {

/// Lists the texts, pictures and usable controls that a player sees on a screen, each with the path of its part.
/// Times are left out, so that moments shortly after each other can be compared.
class ShownParts {
 public:
  static std::set<std::string> On(engine::SceneObject& screen) {
    ShownParts parts;
    parts.Visit(screen, "");
    return parts.lines_;
  }

 private:
  void Visit(engine::SceneObject& object, const std::string& path) {
    const auto* group = object.Get<engine::CanvasGroup>();
    if (!object.ActiveSelf() || (group && group->Opacity() == 0)) return;
    const auto* text = object.Get<engine::Text>();
    if (text && text->Enabled() && !text->GetText().empty())
      lines_.insert(path + " says '" + WithoutTimes(text->GetText()) + "'");
    if (const auto* image = object.Get<engine::Image>(); image && image->Enabled() && image->GetSprite())
      lines_.insert(path + " shows " + NameOf(*image->GetSprite()));
    if (const auto* control = object.Get<engine::Control>(); control && control->HearsPointers())
      lines_.insert(path + (control->CanBeUsed() ? " can be used" : " cannot be used"));
    for (engine::SceneObject* child : object.Children()) Visit(*child, path + '/' + child->Name());
  }

  /// Replaces times such as "3h59m".
  static std::string WithoutTimes(const std::string& words) {
    const auto isDigit = [&](std::size_t i) { return i < words.size() && words[i] >= '0' && words[i] <= '9'; };
    std::string text;
    for (std::size_t i = 0; i < words.size(); ++i) {
      text += words[i];
      const bool isUnit = std::string_view("dhms").find(words[i]) != std::string_view::npos;
      const bool isLast = i + 1 == words.size() || !std::isalpha(static_cast<unsigned char>(words[i + 1]));
      if (!isUnit || !isLast || !isDigit(i - 1)) continue;
      text.resize(text.find_last_not_of("0123456789", text.size() - 2) + 1);
      if (!text.ends_with("<time>")) text += "<time>";
    }
    return text;
  }

  /// Sprites have no name, but their place in a texture is unique.
  static std::string NameOf(const engine::Sprite& sprite) {
    if (!sprite.shape.empty()) return std::string(sprite.shape);
    const engine::Vec2 sheet = sprite.texture->Size();
    return "the picture at " + std::to_string(static_cast<int>(sprite.pixels.x)) + ',' +
           std::to_string(static_cast<int>(sprite.pixels.y)) + " of a sheet of " +
           std::to_string(static_cast<int>(sheet.x)) + 'x' + std::to_string(static_cast<int>(sheet.y));
  }

  std::set<std::string> lines_;
};

}  // namespace corvane
