#pragma once

#include <string>

#include "features/guilds/GuildLeaderboardCells.h"
#include "protocol/leaderboard.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Text;
}

namespace corvane {

class TabButtonGroup;

/// "GuildLeaderboards": members ranked by contributions. The data of each tab is the end of a leaderboard's ID.
class ViewGuildLeaderboardScreenController : public ScreenController,
                                             public ItemsOf<GuildLeaderboardContentCell, QxLeaderboardRank> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void RefreshLeaderboard();
  void Introduce(std::vector<QxLeaderboardRank> ranks);
  void Show(GuildLeaderboardContentCell& cell, const QxLeaderboardRank& rank) override;

  engine::Ref<TabButtonGroup> tabGroup_;
  engine::Ref<engine::Text> descriptionText_;
  engine::Ref<ScrollViewContentController> scrollViewContentController_;
  std::string board_;  // `tabData` of the last requested leaderboard
};

}  // namespace corvane
