#pragma once

#include <vector>

#include "engine/ui/Text.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/heroes/StarWidget.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

class Character;
class HeroViewer;
class LabeledSprite;

/// Who a hero is and what it can do.
class HeroDialog : public ScreenDialogController, public IHeroSummary {
 public:
  void Bind(engine::Binding& bind) override;
  void SetCharacter(std::shared_ptr<Character> shown) override;

 private:
  void ShowAbilities(const Character& hero);

  engine::Ref<HeroViewer> heroViewer_;
  engine::Ref<engine::Text> heroName_;
  engine::Ref<engine::Text> about_;
  engine::Ref<StarRankWidget> stars_;
  std::vector<engine::Ref<LabeledSprite>> stats_;  // by the names of the stats
  std::vector<engine::Ref<LabeledSprite>> abilities_;
};

}  // namespace corvane
