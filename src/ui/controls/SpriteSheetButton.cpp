/*
 * Swaps the sprite of an image as the button changes state. ShowState picks a name, with the
 * normal sprite as the fallback, and ChangeImage joins it to the bundle of the sheet to request
 * the picture.
 */
#include "ui/controls/SpriteSheetButton.h"

#include "engine/Binding.h"
#include "engine/ui/Image.h"
#include "ui/controls/SpriteSheetImage.h"

namespace corvane {

void SpriteSheetButton::Bind(engine::Binding& bind) {
  Button::Bind(bind);
  bind("SpriteTarget", SpriteTarget);
  bind.Value("SpriteSheet", SpriteSheet);
  bind.Value("NormalSprite", NormalSprite);
  bind.Value("PressedSprite", PressedSprite);
  bind.Value("DisabledSprite", DisabledSprite);
  bind.Value("HighlightedSprite", HighlightedSprite);
  bind.Value("ignoreHighlights", ignoreHighlights);
  bind.Value("ignoreBuiltinStateTransitions", ignoreBuiltinStateTransitions);
}

void SpriteSheetButton::OnCreated() {
  SetTints(false);
  ChangeImage(NormalSprite);
}

void SpriteSheetButton::ChangeImage(std::string_view spriteName) {
  // An empty name keeps the current picture. The last name is remembered when it is requested, so
  // states that share a sprite do not request it twice in a row.
  if (!SpriteTarget || spriteName.empty() || spriteName == lastLoadedSprite_) return;
  lastLoadedSprite_ = spriteName;
  SpriteTarget->SetSprite(BundleOfSheet(SpriteSheet) + '/' + lastLoadedSprite_, true);
}

void SpriteSheetButton::ShowState(State state) {
  // With ignoreBuiltinStateTransitions set, the sprite changes after creation only through direct
  // calls of ChangeImage.
  if (ignoreBuiltinStateTransitions || (ignoreHighlights && state == State::Highlighted)) return;
  const std::string& wanted = state == State::Highlighted ? HighlightedSprite
                              : state == State::Pressed   ? PressedSprite
                              : state == State::Disabled  ? DisabledSprite
                                                          : NormalSprite;
  ChangeImage(wanted.empty() ? NormalSprite : wanted);
}

}  // namespace corvane
