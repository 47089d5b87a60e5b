#include "app/RateGameDialogController.h"

#include "engine/device/Device.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void RateGameDialogController::BeginScreen() {
  NullSafeSetTextFromLocOverride(DialogTitleText, "rate_game_title");
  NullSafeSetTextFromLocOverride(DialogMessage, "rate_game_desc");
  NullSafeSetTextFromLocOverride(CancelButtonText, "rate_game_cancel");
  NullSafeSetTextFromLocOverride(ConfirmButtonText, "rate_game_confirm");
  BasicDialogController::BeginScreen();
}

void RateGameDialogController::DialogDidConfirm() {
  BasicDialogController::DialogDidConfirm();
  const std::string& page = Session::Current().LaunchData().androidAppId;
  if (!page.empty()) engine::Device::OpenURL(page);
}

}  // namespace corvane
