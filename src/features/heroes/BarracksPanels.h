#pragma once

#include <string_view>

#include "ui/controls/CountControl.h"
#include "ui/controls/PanelBase.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class HeroInfoControl;
class HeroViewer;
class StarRankWidget;
class StarRankWidget2;
class TabButton;
class TabButtonGroup;

/// True if the hero is in the player's barracks and this screen can be opened for it. A screen above a battle would
/// stop the battle for good.
bool CanOpenScreenFor(const Character& hero, std::string_view screenKey);
/// Returns null if the tab shows something else.
PanelBase* PanelOf(const TabButton* tab);
/// Disables tabs whose panel cannot show this hero.
void OfferPanels(TabButtonGroup& tabs, const Character& hero);

/// The tab with a hero's description and progress.
class Barracks_InfoPanel : public PanelBase {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void setCharacter(std::shared_ptr<Character> hero) override;
  bool CanDisplayHero(const Character&) const override { return true; }

 private:
  engine::Ref<HeroInfoControl> heroInfo_;
  engine::Ref<engine::Button> rateButton_;
};

/// Shows a large figure of the hero.
class ViewPanel : public PanelBase {
 public:
  void Bind(engine::Binding& bind) override;

  void setCharacter(std::shared_ptr<Character> hero) override;
  bool CanDisplayHero(const Character&) const override { return true; }

 private:
  std::string look_;  // name of the form that is shown

  engine::Ref<engine::Text> levelText_, characterNameText_, characterClassText_;
  engine::Ref<engine::Image> factorImage_;
  engine::Ref<StarRankWidget> stars_;
  engine::Ref<StarRankWidget2> stars2_;
  engine::Ref<HeroViewer> heroViewer_;
};

/// Counts heroes that the player has not looked at yet.
class UnseenCharacterCountControl : public CountControl {
 public:
  std::int32_t GetCount() override;
};

}  // namespace corvane
