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

/// Which abilities a hero shall keep back while it plays by itself: all but its first one can be locked.
class AbilityLockPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void setCharacter(std::shared_ptr<Character> hero);
  void clickedAbility(std::size_t index);  ///< by its place among the hero's

 private:
  void ShowButton(std::size_t index);

  std::array<engine::Ref<engine::Button>, 4> buttons_;  // none for the first ability
  std::shared_ptr<Character> hero_;
};

/// Somebody whom the hero can be set on.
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

/// Whom a hero shall strike first while it plays by itself.
class FocusTargetPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  using Team = std::vector<std::shared_ptr<Character>>;
  /// So many can be chosen from.
  void configure(std::size_t teamSize);
  void setTeam(const Team& team);
  /// Whose target it is.
  void setCharacter(std::shared_ptr<Character> hero);
  /// A second click takes the mark away.
  void clickedCharacter(const Character& character);

 private:
  void ShowSelection();

  std::array<engine::Ref<FocusTargetButton>, 5> buttons_;
  std::shared_ptr<Character> hero_;
};

}  // namespace corvane
