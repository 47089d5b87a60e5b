#pragma once

#include <memory>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui/ScreenController.h"
#include "ui/ScrollViewContentController.h"
#include "ui/StarWidget.h"

namespace corvane {

class Character;
class TabButtonGroup;

class HeroCard : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void Show(const Character& hero);
  static StarRankWidgetColor StarColorOf(const Character& hero);

 private:
  engine::Ref<engine::Image> portrait_;
  engine::Ref<engine::Image> element_;
  engine::Ref<engine::Text> heroName_;
  engine::Ref<engine::Text> level_;
  engine::Ref<StarRankWidget> stars_;
};

/// Where the game begins: the player's heroes, all or those of one element. A tap tells more about one.
class HeroesScreen : public ScreenController, public ItemsOf<HeroCard, std::shared_ptr<Character>> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void Show(HeroCard& card, const std::shared_ptr<Character>& hero) override { card.Show(*hero); }
  void Selected(const std::shared_ptr<Character>& hero) override;
  /// All, or those of the element whose tab is chosen.
  void ShowHeroes();

  engine::Ref<TabButtonGroup> elements_;
  engine::Ref<ScrollViewContentController> heroes_;
};

}  // namespace corvane
