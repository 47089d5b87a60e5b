#pragma once

#include <functional>

#include "engine/Binding.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
}

namespace corvane {

class Character;
class CharacterChooserScrollViewController;
class CharacterPortraitContainer;
class HeroInfoControl;
class HeroViewer;

/// The hero that the player lends to friends, with a button to change it.
class FriendsRepresentativeHeroPanel final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { UpdateRepresentativeHero(); }

 private:
  void UpdateRepresentativeHero();
  void OnHeroChanged(const std::shared_ptr<Character>& hero);

  engine::Ref<CharacterPortraitContainer> characterPortrait_;
  engine::Ref<engine::Button> setRepHeroButton_;
};

/// "FriendsShareHero": the choice of the hero to lend.
class FriendsRepresentativeHeroChooser final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void DialogDidConfirm() override;

  /// Called with the chosen hero, or null.
  std::function<void(const std::shared_ptr<Character>& hero)> onChosen;

 private:
  void SelectedCharacter(const std::shared_ptr<Character>& hero, bool selected);

  std::shared_ptr<Character> focusedCharacter_;
  engine::Ref<CharacterChooserScrollViewController> characterChooser_;
  engine::Ref<HeroViewer> heroViewer_;
  engine::Ref<HeroInfoControl> infoControl_;
};

}  // namespace corvane
