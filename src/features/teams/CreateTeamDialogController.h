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

/// Asks for the name of a team and saves it. Stays open until the team is saved or the player cancels.
///
///   Director().PushDialogWithKey("CreateTeam", [heroes](CreateTeamDialogController& dialog) {
///     dialog.Init(heroes, nullptr, [](bool success, const std::shared_ptr<Team>& team) { ... });
///   });
class CreateTeamDialogController : public BasicDialogController {
 public:
  /// Receives the saved team, or null.
  using NameTeamDelegate = std::function<void(bool success, const std::shared_ptr<Team>& team)>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Saves these heroes as a new team. If a team already has the name, the player can replace its heroes instead.
  /// `prevTeam` is only needed to rename it.
  void Init(std::vector<QxGukey> selectedCharacters, std::shared_ptr<Team> prevTeam, NameTeamDelegate result);
  /// Renames `prevTeam` instead of creating a team. Returns false if it is null.
  bool SetRenameMode();

  void DialogDidConfirm() override;
  void DialogDidCancel() override;

 private:
  using SavedTeam = std::shared_ptr<Team>;

  void OnInputValueChanged();
  /// Called if another team has the same name.
  void AskWhetherToReplace(const SavedTeam& namesake);
  void Save();
  void SendAddTeamServerRequest();
  /// Saves a team and can delete another one.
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
