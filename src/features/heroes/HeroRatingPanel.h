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

/// The community's ratings of a hero, and the player's own. Players can only rate heroes that they have had.
class HeroRatingPanel : public PanelBase {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void setCharacter(std::shared_ptr<Character> hero) override;
  bool CanDisplayHero(const Character& hero) const override;

  void Init(const std::string& xmlName);
  /// Closes the surrounding dialog after the vote.
  void SetCloseDialog(bool closes) { closeDialog_ = closes; }

 private:
  struct Level {
    std::string name;  ///< the server's name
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

/// "HeroRating": the panel in a dialog. Call `Init` to choose the hero.
class HeroRatingDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(const std::string& xmlName);

 private:
  engine::Ref<HeroRatingPanel> panel_;
};

}  // namespace corvane
