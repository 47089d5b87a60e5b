#pragma once

#include <vector>

#include "features/guildwar/AnyWar.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Text;
}

namespace corvane {

class GuildInfoVis;
class RewardItemsDataSource;

/// "GuildWarEnd": the final ranking of a war of any kind, and the rewards of the player's guild.
class GuildWarEndDialogController final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void SetWar(const AnyWar& war, std::string_view tier);

 private:
  void ShowVictor(const QxGukey& guildID);

  std::vector<engine::Ref<engine::SceneObject>> guildInfoParents_;
  std::vector<engine::Ref<GuildInfoVis>> guildInfosByPlace_;
  std::vector<engine::Ref<engine::Text>> scoreLabelsByPlace_;
  engine::Ref<RewardItemsDataSource> rewardItemsDataSource_;
  engine::Ref<engine::Text> victorText_;
};

}  // namespace corvane
