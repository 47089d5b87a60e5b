/*
 * Fills a picture and two texts that belong together. The longer Set starts loading the picture
 * and leaves the texts to the shorter one, which localises them.
 */
#include "ui/controls/LabeledSprite.h"

#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Text.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void LabeledSprite::Bind(engine::Binding& bind) {
  bind("sprite", sprite_);
  bind("title", title_);
  bind("label", label_);
  bind.Value("alias", alias);
}

void LabeledSprite::Set(std::string_view titleText, std::string_view descText) {
  NullSafeSetTextFromLoc(title_, titleText);
  NullSafeSetTextFromLoc(label_, descText);
}

void LabeledSprite::Set(std::string_view titleText, std::string_view descText, std::string_view spriteBundle,
                        std::string_view spriteName) {
  // Loading is asynchronous, so the texts can appear before the picture. Until then the previous
  // picture is hidden and does not stand beside the wrong title.
  SafeSetSpriteAsync(sprite_, spriteBundle, spriteName,
                     {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  Set(titleText, descText);
}

void LabeledSprite::SetLabel(std::string_view text) { NullSafeSetText(label_, text); }

// Switches the parts and leaves this component's own object as it is.
void LabeledSprite::SetActive(bool active) {
  if (sprite_) sprite_->Object().SetActive(active);
  for (const auto& text : {title_, label_})
    if (text) text->Object().SetActive(active);
}

}  // namespace corvane
