#include "app/LoginSteps.h"

#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "services/TelemetryManager.h"

namespace corvane {

void LoginSteps::Take(std::string_view name, std::string_view statusKey) {
  ++completed_;
  Logger::Log("Login: " + std::string(name));
  TelemetryManager::Instance().TrackLoginProgressEvent(name);
  Show(statusKey.empty() ? "" : Services::Get<LocalizationService>().GetLocalizedString(statusKey), 0);
}

void LoginSteps::Show(const std::string& status, float progress) const {
  if (show_) show_(status, progress > 0 ? progress : static_cast<float>(completed_) / Total);
}

}  // namespace corvane
