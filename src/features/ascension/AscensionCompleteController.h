#pragma once

#include <memory>

#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
}

namespace corvane {

class AscensionAbilityPanel;
class Character;
class HeroInfoControl;
class HeroViewer;
class StatAscensionPanel;

/// "HeroAscend": an ascended hero, whose stats can now be ascended one by one if the player has a guild.
class AscensionCompleteController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override { RefreshStatAscension(); }
  void ScreenDidHideDialog() override { RefreshStatAscension(); }

  void SetHero(std::shared_ptr<Character> hero);

 private:
  void RefreshStatAscension();

  engine::Ref<HeroViewer> heroViewer_;
  engine::Ref<HeroInfoControl> heroInfo_;
  engine::Ref<AscensionAbilityPanel> ascensionAbility_;
  engine::Ref<StatAscensionPanel> statAscensionPanel_;
  engine::Ref<engine::Button> joinGuildButton_, contributeGuildButton_;
  engine::Ref<engine::SceneObject> guildObject_, noGuildObject_, contributeGuildObject_;
};

/// Opens the screen "HeroAscend".
void ShowAscendedHero(std::shared_ptr<Character> hero);

}  // namespace corvane
