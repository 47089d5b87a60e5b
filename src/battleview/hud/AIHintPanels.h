#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/Binding.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class Character;

/// Lets the player lock abilities of a hero for automatic play. The first ability cannot be locked.
class AbilityLockPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void setCharacter(std::shared_ptr<Character> hero);
  void clickedAbility(std::size_t index);  ///< index among the hero's abilities

 private:
  void ShowButton(std::size_t index);

  std::array<engine::Ref<engine::Button>, 4> buttons_;  // none for the first ability
  std::shared_ptr<Character> hero_;
};

/// A possible target of the hero.
class FocusTargetButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void setCharacter(std::shared_ptr<Character> character);  ///< null hides it
  const std::shared_ptr<Character>& GetCharacter() const { return character_; }
  void setSelected(bool selected);
  engine::Button& GetButton() const { return *button_; }

 private:
  engine::Ref<engine::Button> button_;
  engine::Ref<engine::Text> nameText_, starsText_, levelText_;
  engine::Ref<engine::Image> factorImage_;
  std::shared_ptr<Character> character_;
};

/// Lets the player choose a hero's preferred target for automatic play.
class FocusTargetPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  using Team = std::vector<std::shared_ptr<Character>>;
  /// Sets the number of possible targets.
  void configure(std::size_t teamSize);
  void setTeam(const Team& team);
  /// The hero who uses the target.
  void setCharacter(std::shared_ptr<Character> hero);
  /// A second click removes the mark.
  void clickedCharacter(const Character& character);

 private:
  void ShowSelection();

  std::array<engine::Ref<FocusTargetButton>, 5> buttons_;
  std::shared_ptr<Character> hero_;
};

}  // namespace corvane
