#pragma once

#include "ui/screens/ScreenController.h"

namespace corvane {

class CharacterPortraitContainer;
class CharacterPortraitContainer_CharacterChooser;
class EquipmentVis;
class JewelVis;
class PlayerInfoPanel;
class RewardWindowCharacterPanel;
class ScrollVis;

/// Shows the widgets for heroes and items in all their states, with items of the player:
///   ./play --screen StyleSheetHeroes
class StyleSheetHeroes : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

 private:
  std::vector<engine::Ref<CharacterPortraitContainer_CharacterChooser>> portraits_;
  std::vector<engine::Ref<EquipmentVis>> pieces_;
  std::vector<engine::Ref<JewelVis>> jewels_;
  engine::Ref<CharacterPortraitContainer> wounded_;
  engine::Ref<RewardWindowCharacterPanel> reward_;
  engine::Ref<PlayerInfoPanel> player_;
  engine::Ref<ScrollVis> scroll_, fragment_;
};

}  // namespace corvane
