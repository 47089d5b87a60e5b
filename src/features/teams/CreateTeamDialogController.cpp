#include "features/teams/CreateTeamDialogController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "battle/units/Character.h"
#include "engine/Callbacks.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "features/teams/TeamSaveConfirmDialogController.h"
#include "net/CommsManager.h"
#include "protocol/team.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void CreateTeamDialogController::Bind(engine::Binding& bind) {
  BasicDialogController::Bind(bind);
  bind("inputTextField", inputTextField_);
}

void CreateTeamDialogController::OnCreated() {
  BasicDialogController::OnCreated();
  inputTextField_->onChanged.Add([this] { OnInputValueChanged(); });
  OnInputValueChanged();
}

void CreateTeamDialogController::Init(std::vector<QxGukey> selectedCharacters, std::shared_ptr<Team> prevTeam,
                                      NameTeamDelegate result) {
  selectedCharacters_ = std::move(selectedCharacters);
  prevSelectedTeam_ = std::move(prevTeam);
  result_ = std::move(result);
  OnInputValueChanged();
}

bool CreateTeamDialogController::SetRenameMode() {
  if (!prevSelectedTeam_) return false;
  isRenameDialog_ = true;
  inputTextField_->SetText(prevSelectedTeam_->getName());
  return true;
}

void CreateTeamDialogController::OnInputValueChanged() {
  ConfirmButton->SetInteractable(result_ && !inputTextField_->GetText().empty());
}

void CreateTeamDialogController::DialogDidConfirm() {
  if (!result_ || inputTextField_->GetText().empty()) return;
  const auto& teams = LocalPlayer().getAllTeams();
  const auto namesake =
      std::ranges::find(teams, inputTextField_->GetText(), [](const auto& t) { return t->getName(); });
  if (namesake != teams.end()) return AskWhetherToReplace(*namesake);
  Save();
}

void CreateTeamDialogController::Save() {
  if (isRenameDialog_)
    SendUpdateTeamServerRequest(prevSelectedTeam_, nullptr);
  else
    SendAddTeamServerRequest();
}

void CreateTeamDialogController::DialogDidCancel() {
  Fail();
  BasicDialogController::DialogDidCancel();
}

void CreateTeamDialogController::AskWhetherToReplace(const SavedTeam& namesake) {
  using Answer = TeamSaveConfirmDialogController::TeamSaveConfirmDialogResults;
  // The other team is only remembered for this answer, so that nothing is replaced if the player cancels.
  auto onAnswer = Bound(this, [this, namesake](Answer answer) {
    if (answer == Answer::SaveNew) Save();
    if (answer == Answer::Update) SendUpdateTeamServerRequest(isRenameDialog_ ? prevSelectedTeam_ : namesake, namesake);
  });
  Director().PushDialogWithKey(
      "TeamSaveConfirm",
      [name = namesake->getName(), onAnswer](TeamSaveConfirmDialogController& dialog) { dialog.Init(name, onAnswer); });
}

void CreateTeamDialogController::SendAddTeamServerRequest() {
  QxTeam_AddTeamRequest request;
  request.team.teamName = inputTextField_->GetText();
  request.team.heroes = selectedCharacters_;
  CommsManager::Instance().Request(std::move(request), {},
                                   Bound(this, [this](ResponseResult result, QxTeam_AddTeamResponse* response) {
                                     if (!response || !response->success) return TellNotSaved(result, response);
                                     Finish(response->team, true);
                                   }));
}

void CreateTeamDialogController::SendUpdateTeamServerRequest(const SavedTeam& team,
                                                             const SavedTeam& teamToBeOverriden) {
  QxTeam_UpdateTeamRequest request;
  request.team = team->getTeamData();
  request.team.teamName = inputTextField_->GetText();
  request.team.heroes = selectedCharacters_;
  if (teamToBeOverriden) request.teamToBeOverridenID = teamToBeOverriden->teamID;
  const QxTeam_TeamData saved = request.team;
  const QxGukey replaced = request.teamToBeOverridenID;
  CommsManager::Instance().Request(
      std::move(request), {},
      Bound(this, [this, saved, replaced](ResponseResult result, QxTeam_UpdateTeamResponse* response) {
        if (!response || !response->success) {
          Logger::Warning("Failed to update team", Logger::LocalAndRemote, {{"teamText", saved.teamName}});
          return TellNotSaved(result, response);
        }
        if (!replaced.IsEmpty() && replaced != saved.teamID) LocalPlayer().removeTeam(replaced);
        Finish(saved, false);
      }));
}

void CreateTeamDialogController::Finish(const QxTeam_TeamData& saved, bool isNew) {
  ClientAccountData& player = LocalPlayer();
  const auto team = Team::FromTeamData(saved, player);
  if (isNew)
    player.addTeam(team);
  else
    player.updateTeam(team);
  result_(true, team);
  BasicDialogController::DialogDidConfirm();
}

void CreateTeamDialogController::TellNotSaved(ResponseResult result, const QxServerResponse* response) {
  // It is unknown whether the server has saved the team, so the player must log in again.
  if (result == ResponseResult::FAILURE) return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog();
  if (response) Fail();
  TellFailure(result, response);
}

void CreateTeamDialogController::Fail() {
  if (result_) result_(false, nullptr);
}

}  // namespace corvane
