#pragma once

#include <vector>

#include "features/corvaneraids/RaidRules.h"
#include "features/leaderboards/GenericEventLeaderboardContentCell.h"
#include "protocol/leaderboard.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

/// The leaderboard of a boss: guild members by points with their rewards, or guilds by time.
class CorvaneRaidBoard : public engine::Component, public CellsOf<GenericEventLeaderboardContentCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void Load(const QxCorvaneRaid_RaidBoss& boss, LeaderboardSubtype subtype);

 private:
  int NumberOfCellsInTable() override { return static_cast<int>(ranks_.size()); }
  void ConfigureCellForIndex(GenericEventLeaderboardContentCell& cell, int index) override;

  engine::Ref<ScrollViewContentController> scrollView_;
  std::string raidID_;
  bool areGuilds_ = false;
  std::vector<QxLeaderboardRank> ranks_;
};

}  // namespace corvane
