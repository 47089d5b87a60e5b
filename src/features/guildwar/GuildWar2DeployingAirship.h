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

/// An airship on its way from one territory of the board to the next. A tap on one of the player's shows who is aboard.
class GuildWar2DeployingAirship final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  /// Also again, when the server tells of it anew.
  void SetDeployingTask(const QxGuildWar2_DeployingAirshipTask& task, engine::Vec2 startPoint, engine::Vec2 endPoint);

 private:
  engine::Ref<engine::SceneObject> visualsParent_;  // as it flies to the left
  engine::Ref<engine::Image> guildColorImage_;
  engine::Ref<engine::Button> airshipButton_;
  QxGukey airshipID_;
  DateTime startTime_, endTime_;
  engine::Vec2 startPoint_, endPoint_;
};

}  // namespace corvane
