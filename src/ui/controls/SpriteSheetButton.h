#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Button.h"

namespace engine {
class Image;
}

namespace corvane {

/// A button with different sprites for its states.
class SpriteSheetButton : public engine::Button {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Keeps the old picture until the new one is loaded.
  void ChangeImage(std::string_view spriteName);

 protected:
  void ShowState(State state) override;

 private:
  engine::Ref<engine::Image> SpriteTarget;
  std::string SpriteSheet;
  std::string NormalSprite, PressedSprite, DisabledSprite, HighlightedSprite;  // missing ones use the first
  bool ignoreHighlights = false;
  bool ignoreBuiltinStateTransitions = false;
  std::string lastLoadedSprite_;
};

}  // namespace corvane
