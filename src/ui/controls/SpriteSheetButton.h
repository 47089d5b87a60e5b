#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Button.h"

namespace engine {
class Image;
}

namespace corvane {

/// A button that shows its state by sprites of a sheet.
class SpriteSheetButton : public engine::Button {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// The old picture stays until the new one is loaded.
  void ChangeImage(std::string_view spriteName);

 protected:
  void ShowState(State state) override;

 private:
  engine::Ref<engine::Image> SpriteTarget;
  std::string SpriteSheet;
  std::string NormalSprite, PressedSprite, DisabledSprite, HighlightedSprite;  // the first serves for absent ones
  bool ignoreHighlights = false;
  bool ignoreBuiltinStateTransitions = false;
  std::string lastLoadedSprite_;
};

}  // namespace corvane
