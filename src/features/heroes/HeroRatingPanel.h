#pragma once

#include <array>
#include <string>

#include "ui/controls/PanelBase.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

struct HeroRating;

/// What the players think of a hero, and how the player rates it, who must have had it once.
class HeroRatingPanel : public PanelBase {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void setCharacter(std::shared_ptr<Character> hero) override;
  bool CanDisplayHero(const Character& hero) const override;

  void Init(const std::string& xmlName);
  /// The dialog around it goes with the vote.
  void SetCloseDialog(bool closes) { closeDialog_ = closes; }

 private:
  struct Level {
    std::string name;  ///< as the server calls it
    engine::Ref<engine::Slider> slider;
    engine::Ref<engine::Text> amount;
    engine::Ref<engine::Button> button;
    engine::Ref<engine::SceneObject> on, off;
  };

  void ShowRating(const HeroRating* rating);
  void ShowChoice();
  void OnRatingSelected(const std::string& rating);
  void OnSendHeroRating();

  std::string xmlName_, currentRating_;
  bool closeDialog_ = false;

  std::array<Level, 3> levels_;
  engine::Ref<engine::SceneObject> currentRatingContainer_;
  engine::Ref<engine::Text> currentRatingStatusLabel_, rateHeroLabel_, rateHeroUnavailable_;
  engine::Ref<engine::Button> rateHeroButton_;
};

/// "HeroRating": the same in a dialog, for `Init` to be told which hero.
class HeroRatingDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(const std::string& xmlName);

 private:
  engine::Ref<HeroRatingPanel> panel_;
};

}  // namespace corvane
