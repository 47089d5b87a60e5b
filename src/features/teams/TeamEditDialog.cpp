#include "features/teams/TeamEditDialog.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "engine/ui/Text.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/launch/TeamChooser.h"
#include "features/teams/CreateTeamDialogController.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "protocol/team.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void TeamEditDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("teamName", teamName_, engine::Need::Optional);
  bind("teamChooser", teamChooser_);
  bind("characterChooser", characterChooser_);
}

void TeamEditDialog::OnCreated() {
  Listen<TeamUpdatedMessage>([this](const auto& change) { OnTeamReplaced(change.team); });
  Listen<TeamRemovedMessage>([this](const auto& change) {
    if (currentTeam_ && currentTeam_->teamID == change.teamID) SelectFirstTeam();
  });
}

void TeamEditDialog::BeginScreen() {
  characterChooser_->Init({.maxSelected = GameData::Current().gameDefs.GetOr("max_team_size", 4),
                           .optionsContext = ScreenKey(),
                           .selectFunc = [this](const auto& hero, bool selected) { OnHeroTapped(hero, selected); },
                           .listFunc = [] { return LocalPlayer().getAllHeroes(); }});
  characterChooser_->checkFunc = [this] { return currentTeam_ != nullptr; };
  teamChooser_->init([this](const std::shared_ptr<Team>& team) { OnTeamTapped(team); }, true);
  SelectFirstTeam();
}

void TeamEditDialog::EndScreen() { SendChanges(); }

void TeamEditDialog::SelectFirstTeam() {
  currentTeam_ = nullptr;
  NullSafeSetText(teamName_, "");
  characterChooser_->ClearSelectedCharacters();
  const auto& teams = LocalPlayer().getAllTeams();
  if (!teams.empty()) teamChooser_->forceSelectTeam(std::ranges::min(teams, TeamSorter{TeamSorter::SortTeamByName}));
}

void TeamEditDialog::OnTeamTapped(const std::shared_ptr<Team>& team) {
  if (team->teamID.IsEmpty()) {
    const auto onCreated = Bound(this, [this](bool success, const std::shared_ptr<Team>& created) {
      if (success) teamChooser_->forceSelectTeam(created);
    });
    return Director().PushDialogWithKey(
        "CreateTeam", [onCreated](CreateTeamDialogController& dialog) { dialog.Init({}, nullptr, onCreated); });
  }
  SendChanges();
  Edit(team);
}

/// A rename or a reconnect replaces the account's team. Changes that were not sent yet are kept.
void TeamEditDialog::OnTeamReplaced(const std::shared_ptr<Team>& team) {
  if (!currentTeam_ || team == currentTeam_ || team->teamID != currentTeam_->teamID) return;
  if (currentTeam_->dirty) {
    saved_ = team->getTeamData();
    currentTeam_->setName(team->getName());
    *team = *currentTeam_;
  }
  Edit(team);
}

void TeamEditDialog::Edit(const std::shared_ptr<Team>& team) {
  currentTeam_ = team;
  NullSafeSetText(teamName_, AsTyped(team->getName()));
  std::vector<QxGukey> heroes;
  for (const auto& hero : team->getAllEntities()) heroes.push_back(hero->uniqueID);
  characterChooser_->SetSelectedCharacterIDs(std::move(heroes));
}

void TeamEditDialog::OnHeroTapped(const std::shared_ptr<Character>& hero, bool selected) {
  if (!std::exchange(currentTeam_->dirty, true)) saved_ = currentTeam_->getTeamData();
  if (selected)
    currentTeam_->addBattleEntity(hero, true);
  else
    currentTeam_->removeBattleEntity(hero->uniqueID);
  teamChooser_->refresh();
}

void TeamEditDialog::SendChanges() {
  if (!currentTeam_ || !std::exchange(currentTeam_->dirty, false)) return;
  QxTeam_UpdateTeamRequest request;
  request.team = currentTeam_->getTeamData();
  // The dialog may be closed when the answer arrives.
  const auto answered = [saved = saved_](ResponseResult result, const auto* response) {
    if (response && response->success) return;
    if (response && LocalPlayer().getTeamByID(saved.teamID))
      LocalPlayer().updateTeam(Team::FromTeamData(saved, LocalPlayer()));
    TellFailure(result, response);
  };
  CommsManager::Instance().Request(std::move(request), {}, answered);
  EventManager::Fire(TeamUpdatedMessage(currentTeam_));
}

}  // namespace corvane
