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

/// The hero whom the player lends to friends, and the way to lend another one.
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

/// "FriendsShareHero": the player chooses whom to lend.
class FriendsRepresentativeHeroChooser final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void DialogDidConfirm() override;

  /// Called with the one who was chosen, or null.
  std::function<void(const std::shared_ptr<Character>& hero)> onChosen;

 private:
  void SelectedCharacter(const std::shared_ptr<Character>& hero, bool selected);

  std::shared_ptr<Character> focusedCharacter_;
  engine::Ref<CharacterChooserScrollViewController> characterChooser_;
  engine::Ref<HeroViewer> heroViewer_;
  engine::Ref<HeroInfoControl> infoControl_;
};

}  // namespace corvane
