#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"
#include "features/hud/HudIcon.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// The icon of a rescue that is not complete. It has a check mark while a rescued hero waits to be collected. A tap
/// opens the rescue.
class HeroRescueHUDIcon : public HudIcon {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(const std::string& heroRescueID) override;
  void Refresh() override;

 private:
  engine::Ref<engine::Image> icon_;
  engine::Ref<engine::Text> label_;
  engine::Ref<engine::SceneObject> completedStateImage_;
  std::vector<std::string> quests_;  // each brings back a hero
};

}  // namespace corvane
