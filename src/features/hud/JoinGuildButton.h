#pragma once

#include "engine/Binding.h"
#include "features/hud/HudIcon.h"

namespace engine {
class Text;
}

namespace corvane {

/// Shows the level that unlocks guilds until the player has reached it.
class JoinGuildButton : public HudIcon {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(const std::string&) override { Refresh(); }
  void Refresh() override;

 private:
  engine::Ref<engine::Text> JoinGuildText_;
};

}  // namespace corvane
