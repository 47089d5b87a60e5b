#pragma once

#include <functional>
#include <string>

#include "ui/screens/BasicDialogController.h"

namespace corvane {

/// There is a team of that name already: is it to be replaced, or shall there be two?
class TeamSaveConfirmDialogController : public BasicDialogController {
 public:
  enum class TeamSaveConfirmDialogResults : std::int32_t { Cancel, Update, SaveNew };
  using ConfirmSaveDelegate = std::function<void(TeamSaveConfirmDialogResults result)>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// The callback is not called when the player cancels.
  void Init(const std::string& teamName, ConfirmSaveDelegate callback);
  void DialogDidConfirm() override;  ///< as another one
  void dialogDidUpdate();

 private:
  void Answer(TeamSaveConfirmDialogResults result);

  engine::Ref<engine::Button> updateButton_;
  ConfirmSaveDelegate onReturnCallback_;
};

}  // namespace corvane
