#pragma once

#include "engine/Binding.h"

namespace engine {
class Image;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

/// The player's name, emblem and level, with the progress to the next level.
class AccountInfoPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  void RefreshUI();
  void NullSafeLoadEmblemImage();

  engine::Ref<engine::Slider> xpSlider_;
  engine::Ref<engine::Text> nameText_, levelText_, vipLevelText_, xpText_;
  engine::Ref<engine::Image> emblemImage_;
  engine::Ref<engine::SceneObject> devNotesBadge_;
};

}  // namespace corvane
