#pragma once

#include <functional>
#include <string>

#include "ui/screens/BasicDialogController.h"

namespace corvane {

/// Asks whether to replace a team with the same name or to keep both.
class TeamSaveConfirmDialogController : public BasicDialogController {
 public:
  enum class TeamSaveConfirmDialogResults : std::int32_t { Cancel, Update, SaveNew };
  using ConfirmSaveDelegate = std::function<void(TeamSaveConfirmDialogResults result)>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// `callback` is not called if the player cancels.
  void Init(const std::string& teamName, ConfirmSaveDelegate callback);
  void DialogDidConfirm() override;  ///< keeps both teams
  void dialogDidUpdate();

 private:
  void Answer(TeamSaveConfirmDialogResults result);

  engine::Ref<engine::Button> updateButton_;
  ConfirmSaveDelegate onReturnCallback_;
};

}  // namespace corvane
