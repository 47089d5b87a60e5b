#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "foundation/QxGukey.h"
#include "ui/screens/BasicDialogController.h"

namespace corvane {

class QxServerResponse;
class QxTeam_TeamData;
class Team;
enum class ResponseResult : std::int32_t;

/// Asks for the name of a team of heroes, and saves it. It stays open until the team is saved or the player gives up.
///
///   Director().PushDialogWithKey("CreateTeam", [heroes](CreateTeamDialogController& dialog) {
///     dialog.Init(heroes, nullptr, [](bool success, const std::shared_ptr<Team>& team) { ... });
///   });
class CreateTeamDialogController : public BasicDialogController {
 public:
  /// The team as it is saved now; null when it was not.
  using NameTeamDelegate = std::function<void(bool success, const std::shared_ptr<Team>& team)>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// With an earlier team that one gets the heroes, otherwise there will be another one.
  void Init(std::vector<QxGukey> selectedCharacters, std::shared_ptr<Team> prevTeam, NameTeamDelegate result);
  /// Keeps the earlier team and gives it another name. False when there is none.
  bool SetRenameMode();

  void DialogDidConfirm() override;
  void DialogDidCancel() override;

 private:
  using SavedTeam = std::shared_ptr<Team>;

  void OnInputValueChanged();
  /// Some team already has that name.
  void AskWhetherToReplace(const SavedTeam& namesake);
  void SendAddTeamServerRequest();
  /// Changes one, and removes another when that is told.
  void SendUpdateTeamServerRequest(const SavedTeam& team, const SavedTeam& teamToBeOverriden);
  void Finish(const QxTeam_TeamData& saved, bool isNew);
  void TellNotSaved(ResponseResult result, const QxServerResponse* response);
  void Fail();

  engine::Ref<engine::InputField> inputTextField_;
  NameTeamDelegate result_;
  std::vector<QxGukey> selectedCharacters_;
  SavedTeam prevSelectedTeam_;
  bool isRenameDialog_ = false;
};

}  // namespace corvane
