#pragma once

#include <array>
#include <vector>

#include "features/heroes/BarracksManager.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
}

namespace corvane {

class CharacterChooserScrollViewController;
class TabButtonGroup;

/// "ReserveBarracks": moves heroes between the barracks and the reserve. Heroes in the reserve use no space and cannot
/// fight.
class ReserveBarracksScreenController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void ScreenDidAppear() override;

 private:
  /// One of the two lists, with the button that moves its selected heroes.
  struct Side {
    bool isActive;  ///< true for the heroes in the barracks
    engine::Ref<CharacterChooserScrollViewController> chooser = {};
    engine::Ref<engine::Button> button = {};
    BarracksManager::Heroes heroes = {};
  };

  void Start();
  void OnHeroTypeSelected();
  void UpdateCharacterChoosers();
  void ShowSide(const Side& side);
  void ShowButton(const Side& side);
  void OnMoveClicked(const Side& side);
  void Move(const Side& side);
  bool IsSpirits() const { return selectedHeroType_ == HeroBarracksType::SE; }

  std::array<Side, 2> sides_{Side{.isActive = true}, Side{.isActive = false}};
  HeroBarracksType selectedHeroType_ = HeroBarracksType::RGBOC;
  bool isLoaded_ = false;

  engine::Ref<TabButtonGroup> heroTypeTabGroup_;
};

}  // namespace corvane
