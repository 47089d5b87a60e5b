#pragma once

#include "engine/Binding.h"
#include "features/hud/HudIcon.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// The icon of a rescue that is not complete. A tap opens the rescue.
class HeroRescueHUDIcon : public HudIcon {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(const std::string& heroRescueID) override;

 private:
  engine::Ref<engine::Image> icon_;
  engine::Ref<engine::Text> label_;
};

}  // namespace corvane
