#pragma once

#include <memory>

#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenController.h"

namespace corvane {

class Character;
class CharacterPortraitContainer;
class TabButtonGroup;

class HeroCard : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void Show(const std::shared_ptr<Character>& hero);

 private:
  engine::Ref<CharacterPortraitContainer> portrait_;
};

/// Where the game begins: the player's heroes, all or those of one element. A tap tells more about one.
class HeroesScreen : public ScreenController, public ItemsOf<HeroCard, std::shared_ptr<Character>> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void Show(HeroCard& card, const std::shared_ptr<Character>& hero) override { card.Show(hero); }
  void Selected(const std::shared_ptr<Character>& hero) override;
  /// All, or those of the element whose tab is chosen.
  void ShowHeroes();

  engine::Ref<TabButtonGroup> elements_;
  engine::Ref<ScrollViewContentController> heroes_;
};

}  // namespace corvane
