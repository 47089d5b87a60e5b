#include "features/teams/TeamSaveConfirmDialogController.h"

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void TeamSaveConfirmDialogController::Bind(engine::Binding& bind) {
  BasicDialogController::Bind(bind);
  bind("updateButton", updateButton_);
}

void TeamSaveConfirmDialogController::OnCreated() {
  BasicDialogController::OnCreated();
  updateButton_->onClick.Add([this] { dialogDidUpdate(); });
}

void TeamSaveConfirmDialogController::Init(const std::string& teamName, ConfirmSaveDelegate callback) {
  NullSafeSetTextFromLocOverride(DialogMessage, "save_team_name_taken_message", {AsTyped(teamName)});
  onReturnCallback_ = std::move(callback);
}

void TeamSaveConfirmDialogController::DialogDidConfirm() { Answer(TeamSaveConfirmDialogResults::SaveNew); }

void TeamSaveConfirmDialogController::dialogDidUpdate() { Answer(TeamSaveConfirmDialogResults::Update); }

void TeamSaveConfirmDialogController::Answer(TeamSaveConfirmDialogResults result) {
  if (const auto callback = std::exchange(onReturnCallback_, nullptr)) callback(result);
  BasicDialogController::DialogDidConfirm();
}

}  // namespace corvane
