#pragma once

#include "engine/Binding.h"
#include "foundation/DateTime.h"
#include "foundation/QxGukey.h"

namespace engine {
class Button;
class Image;
}  // namespace engine

namespace corvane {

class QxGuildWar2_DeployingAirshipTask;

/// An airship that travels between two territories of the board. A tap on one of the player's airships shows its team.
class GuildWar2DeployingAirship final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  /// Called again if the server sends new times.
  void SetDeployingTask(const QxGuildWar2_DeployingAirshipTask& task, engine::Vec2 startPoint, engine::Vec2 endPoint);

 private:
  engine::Ref<engine::SceneObject> visualsParent_;  // drawn flying to the left
  engine::Ref<engine::Image> guildColorImage_;
  engine::Ref<engine::Button> airshipButton_;
  QxGukey airshipID_;
  DateTime startTime_, endTime_;
  engine::Vec2 startPoint_, endPoint_;
};

}  // namespace corvane
