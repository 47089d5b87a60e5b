#pragma once

#include <string>

#include "features/leaderboards/GenericEventLeaderboardContentCell.h"
#include "protocol/leaderboard.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
class Image;
}  // namespace engine

namespace corvane {

class Dropdown;
class TabButtonGroup;

/// "GuildWarData": the players of a guild war by one statistic at a time, in the whole war or in the player's guild.
class GuildWarDataLeaderboardScreenController : public ScreenController,
                                                public ItemsOf<GenericEventLeaderboardContentCell, QxLeaderboardRank> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  /// Chooses the war. By default, it is the current war of the player's guild.
  void SetActivity(const std::string& activityID);

 private:
  void setUpForTabData(const std::string& tab);
  void changeLB(std::string_view statistic);
  std::string BoardID() const;
  void ShowRanks();
  void Show(GenericEventLeaderboardContentCell& cell, const QxLeaderboardRank& rank) override;

  engine::Ref<TabButtonGroup> tabGroup_, guildOrCorvaneTabGroup_;
  engine::Ref<Dropdown> sortStyleDropdown_;
  engine::Ref<engine::Button> sortDirectionButton_;
  engine::Ref<engine::Image> sortDirectionImage_;
  engine::Ref<ScrollViewContentController> scrollView_;
  std::string activityID_, currentLB_ = "banners";
  bool sortNormal_ = true;  // best first
};

}  // namespace corvane
