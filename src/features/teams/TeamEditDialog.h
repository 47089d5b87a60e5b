#pragma once

#include <memory>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Text;
}

namespace corvane {

class Character;
class CharacterChooserScrollViewController;
class Team;
class TeamChooser;

/// "TeamEditDialog": the saved teams and all heroes. Taps on heroes change the selected team. Changes are sent when the
/// player selects another team or closes the dialog.
class TeamEditDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void EndScreen() override;

 private:
  void OnTeamTapped(const std::shared_ptr<Team>& team);
  void OnHeroTapped(const std::shared_ptr<Character>& hero, bool selected);
  void SendChanges();

  std::shared_ptr<Team> currentTeam_;
  engine::Ref<TeamChooser> teamChooser_;
  engine::Ref<CharacterChooserScrollViewController> characterChooser_;
  engine::Ref<engine::Text> teamName_;
};

}  // namespace corvane
