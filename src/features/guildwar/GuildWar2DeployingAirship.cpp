#include "features/guildwar/GuildWar2DeployingAirship.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/events.h"
#include "net/ClientTime.h"

namespace corvane {

void GuildWar2DeployingAirship::Bind(engine::Binding& bind) {
  bind("visualsParent", visualsParent_);
  bind("guildColorImage", guildColorImage_, engine::Need::Optional);
  bind("airshipButton", airshipButton_);
}

void GuildWar2DeployingAirship::OnCreated() {
  airshipButton_->onClick.Add([this] { EventManager::Fire(GuildWar2ToggleShowDeployingTask(airshipID_)); });
}

void GuildWar2DeployingAirship::SetDeployingTask(const QxGuildWar2_DeployingAirshipTask& task, engine::Vec2 startPoint,
                                                 engine::Vec2 endPoint) {
  airshipID_ = task.airshipID;
  startTime_ = task.startTime;
  endTime_ = task.endTime;
  startPoint_ = startPoint;
  endPoint_ = endPoint;
  if (guildColorImage_)
    guildColorImage_->SetColor(LocalPlayer().Get<GuildWar2Manager>().getColorForGuild(task.guildID));
  engine::Place visuals = visualsParent_->GetPlace();
  visuals.scale.x = startPoint.x < endPoint.x ? -1 : 1;
  visualsParent_->SetPlace(visuals);
  airshipButton_->SetInteractable(task.playerID == LocalPlayer().KesplayerGukey());
  OnStep();
}

void GuildWar2DeployingAirship::OnStep() {
  const double whole = (endTime_ - startTime_).TotalSeconds();
  const double flown = (ClientTime::CurrentTime() - startTime_).TotalSeconds();
  const auto done = static_cast<float>(whole > 0 ? std::clamp(flown / whole, 0.0, 1.0) : 1);
  Object().SetPosition(startPoint_ + (endPoint_ - startPoint_) * done);
}

}  // namespace corvane
