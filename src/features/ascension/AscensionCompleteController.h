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

/// "HeroAscend": a hero in its ascended form, whose stats can now rise one by one with the help of a guild.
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

/// On that screen.
void ShowAscendedHero(std::shared_ptr<Character> hero);

}  // namespace corvane
