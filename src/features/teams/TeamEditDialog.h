#pragma once

#include <memory>

#include "protocol/team.h"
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
  void OnCreated() override;
  void BeginScreen() override;
  void EndScreen() override;

 private:
  void SelectFirstTeam();
  void OnTeamTapped(const std::shared_ptr<Team>& team);
  void OnHeroTapped(const std::shared_ptr<Character>& hero, bool selected);
  void OnTeamReplaced(const std::shared_ptr<Team>& team);
  void Edit(const std::shared_ptr<Team>& team);
  void SendChanges();

  std::shared_ptr<Team> currentTeam_;
  QxTeam_TeamData saved_;  // the same team as the server knows it
  engine::Ref<TeamChooser> teamChooser_;
  engine::Ref<CharacterChooserScrollViewController> characterChooser_;
  engine::Ref<engine::Text> teamName_;
};

}  // namespace corvane
