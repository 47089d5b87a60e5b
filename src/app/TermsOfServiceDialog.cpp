#include "app/TermsOfServiceDialog.h"

#include "engine/Binding.h"
#include "engine/device/Device.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"

namespace corvane {

void TermsOfServiceDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind.Action("OnReadClicked", [] { engine::Device::OpenURL(Session::Current().LaunchData().SupportURL); });
}

}  // namespace corvane
