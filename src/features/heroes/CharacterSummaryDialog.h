#pragma once

#include <vector>

#include "ui/heroes/HeroDialogs.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
}

namespace corvane {

class AbilityPanel;
class CharacterPortraitContainer_CharacterChooser;
class CombatEffectCell;
class HeroInfoControl;
class HeroRatingPanel;
class HeroViewer;
class PanelBase;
class TabButton;
class TabButtonGroup;

/// "CharacterSummaryDialog": all details of a hero, for any part of the game.
class CharacterSummaryDialog : public ScreenDialogController, public IHeroSummary {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void SetCharacter(std::shared_ptr<Character> hero) override;
  /// The previous hero stays until the server answers, or if it does not.
  void RequestCharacterUpdate(const QxGukey& ownerID, const QxGukey& heroID) override;

 protected:
  const std::shared_ptr<Character>& GetCharacter() const { return character_; }
  engine::Ref<TabButtonGroup> tabButtonGroup_;

 private:
  void AskForHero(const QxGukey& ownerID, const QxGukey& heroID);

  std::shared_ptr<Character> character_;
  QxGukey requestedHero_;

  engine::Ref<HeroViewer> heroviewer_;
  engine::Ref<AbilityPanel> abilityPanel_;
  engine::Ref<HeroInfoControl> heroInfoPanel_;
  engine::Ref<HeroRatingPanel> heroRatingPanel_;
  std::vector<engine::Ref<PanelBase>> extraPanelBases_;
  engine::Ref<engine::SceneObject> comingSoonContainer_, waitingSpinner_;
  engine::Ref<TabButton> ratingTab_;
};

/// "CharacterSummaryDialogCombat": the same for the heroes of both sides of a battle, with their active effects.
class CharacterSummaryDialogCombat : public CharacterSummaryDialog, public IHeroesOfBattle {
 public:
  void Bind(engine::Binding& bind) override;
  void Setup(const Heroes& enemyTeam, const Heroes& yourTeam) override;

 private:
  using Portrait = engine::Ref<CharacterPortraitContainer_CharacterChooser>;
  void SetupTeam(const std::vector<Portrait>& portraits, const Heroes& heroes);
  void SelectCharacter(const Portrait& portrait);

  std::vector<Portrait> enemyTeam_, yourTeam_;
  std::vector<engine::Ref<CombatEffectCell>> combatEffects_;
  engine::Ref<TabButton> effectsTab_;
  Portrait previouslySelectedCharacter_;
};

}  // namespace corvane
