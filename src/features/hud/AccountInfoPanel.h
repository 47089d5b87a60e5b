#pragma once

#include "engine/Binding.h"

namespace engine {
class Image;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

/// Who the player is, and how far from the next level.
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
