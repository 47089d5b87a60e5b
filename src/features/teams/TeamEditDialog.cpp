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

void TeamEditDialog::BeginScreen() {
  characterChooser_->Init({.maxSelected = GameData::Current().gameDefs.GetOr("max_team_size", 4),
                           .optionsContext = ScreenKey(),
                           .selectFunc = [this](const auto& hero, bool selected) { OnHeroTapped(hero, selected); },
                           .listFunc = [] { return LocalPlayer().getAllHeroes(); }});
  characterChooser_->checkFunc = [this] { return currentTeam_ != nullptr; };
  teamChooser_->init([this](const std::shared_ptr<Team>& team) { OnTeamTapped(team); }, true);
  const auto& teams = LocalPlayer().getAllTeams();
  if (!teams.empty()) teamChooser_->forceSelectTeam(std::ranges::min(teams, TeamSorter{TeamSorter::SortTeamByName}));
}

void TeamEditDialog::EndScreen() { SendChanges(); }

void TeamEditDialog::OnTeamTapped(const std::shared_ptr<Team>& team) {
  if (team->teamID.IsEmpty()) {
    const auto onCreated = Bound(this, [this](bool success, const std::shared_ptr<Team>& created) {
      if (success) teamChooser_->forceSelectTeam(created);
    });
    return Director().PushDialogWithKey(
        "CreateTeam", [onCreated](CreateTeamDialogController& dialog) { dialog.Init({}, nullptr, onCreated); });
  }
  SendChanges();
  currentTeam_ = team;
  NullSafeSetText(teamName_, AsTyped(team->getName()));
  std::vector<QxGukey> heroes;
  for (const auto& hero : team->getAllEntities()) heroes.push_back(hero->uniqueID);
  characterChooser_->SetSelectedCharacterIDs(std::move(heroes));
}

void TeamEditDialog::OnHeroTapped(const std::shared_ptr<Character>& hero, bool selected) {
  if (selected)
    currentTeam_->addBattleEntity(hero, true);
  else
    currentTeam_->removeBattleEntity(hero->uniqueID);
  currentTeam_->dirty = true;
  teamChooser_->refresh();
}

void TeamEditDialog::SendChanges() {
  if (!currentTeam_ || !std::exchange(currentTeam_->dirty, false)) return;
  QxTeam_UpdateTeamRequest request;
  request.team = currentTeam_->getTeamData();
  CommsManager::Instance().Request(std::move(request), {}, [](ResponseResult result, auto* response) {
    if (!response || !response->success) TellFailure(result, response);
  });
  EventManager::Fire(TeamUpdatedMessage(currentTeam_));
}

}  // namespace corvane
