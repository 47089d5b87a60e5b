/*
 * Lets a tester choose another server, log in again and switch tutorials off. The choices live in
 * BuildConfig, not in the screen, so the handlers that change one write it there and then call
 * ShowState, which reads both values back and rebuilds the text.
 */
#include "debug/ServerDebugScreenController.h"

#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/Socket.h"
#include "session/BuildConfig.h"
#include "session/Session.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void ServerDebugScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("InputField", inputField_);
  bind.Action("OnForceServerIP", [this] { OnForceServerIP(); });
  bind.Action("Relogin", [] { Session::Current().ForceLogout("server debug"); });
  bind("stateText", stateText_, engine::Need::Optional);
  bind.Action("DisableTutorial", [this] {
    BuildConfig::DisableTutorial();
    ShowState();
  });
}

void ServerDebugScreenController::OnForceServerIP() {
  // Spaces around the address are trimmed before the check. Text that is no IP address ends here
  // and leaves the earlier setting as it was.
  const auto address = AsIpAddress(std::string(Trim(inputField_->GetText())));
  if (!address) return TellPlayer("Invalid IP address", "Please enter a valid IP address");
  BuildConfig::Set("FORCE_SERVER_IP", *address);
  Logger::Log("Set Forced IP to: " + *address);
  ShowState();
}

void ServerDebugScreenController::ShowState() {
  const std::string address = BuildConfig::GetStrConfigValue("FORCE_SERVER_IP");
  const bool hasTutorials = !BuildConfig::GetBoolConfigValue("FORCE_NO_TUTORIAL");
  // Bind declares this text as optional, so the reference may be empty here.
  NullSafeSetText(stateText_, "From the next login on: " + (address.empty() ? "the usual server" : address) +
                                  (hasTutorials ? ", with tutorials" : ", without tutorials"));
}

}  // namespace corvane
