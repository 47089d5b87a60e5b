#pragma once

#include <array>
#include <memory>
#include <vector>

#include "features/heroes/BarracksManager.h"
#include "ui/RunningTutorials.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class CharacterChooserScrollViewController;
class TabButtonGroup;
class ViewPanel;

/// "Barracks": the heroes in view of the `BarracksManager` and details of the selected one. Shows the player's heroes
/// if nobody is in view.
class BarracksScreenController : public ScreenController, public IGuidedScreen {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void BeginScreen() override;
  void EndScreen() override;
  void ScreenDidAppear() override;
  void ScreenDidPresentDialog() override;
  void ScreenDidHideDialog() override;
  bool FocusOnCharacter(std::string_view baseXMLName) override;

 private:
  void TakeHeroes();
  void ShowTitle();
  void OnHeroTypeTabSelected();
  void OnHeroInfoTabSelected();
  void UpdateChooser();
  void UpdateHeroCount();
  void OnRosterChanged();
  /// Waits until the hero's equipment is loaded.
  void ShowCharacter(const std::shared_ptr<Character>& hero);
  void ShowLoaded(const std::shared_ptr<Character>& hero);
  void UpdateAscensionAvailable();
  const BarracksManager::Heroes& Heroes() const { return heroes_[static_cast<std::size_t>(selectedHeroType_)]; }

  bool isLocal_ = true;
  std::array<BarracksManager::Heroes, 2> heroes_;  // a copy, since screens above this one can load other barracks
  HeroBarracksType selectedHeroType_ = HeroBarracksType::RGBOC;
  std::shared_ptr<Character> currentCharacter_, wanted_;

  engine::Ref<TabButtonGroup> heroInfoTabGroup_, heroTypeTabGroup_;
  engine::Ref<ViewPanel> viewPanel_;
  engine::Ref<engine::Text> dialogTitleText_;
  engine::Ref<engine::SceneObject> heroArea_, ascendAvailableBadge_, goldCurrency_;
  engine::Ref<CharacterChooserScrollViewController> chooser_;
  engine::Ref<engine::Button> heroCollectionButton_, reserveButton_, commanderSkillsButton_;
};

}  // namespace corvane
