#pragma once

#include <string>

#include "features/corvaneraids/CorvaneRaidBoard.h"
#include "ui/screens/ScreenController.h"

namespace corvane {

class TabButtonGroup;

/// "CorvaneRaidBossResults": the leaderboards of a boss, for guild members and for all guilds.
class CorvaneRaidBossSelectResultsController final : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  /// Selects the tab "corvaneLeaderboard" or "globalLeaderboard".
  void Init(const QxCorvaneRaid_RaidBoss& boss, const std::string& initialTabData);

 private:
  void ShowRewardsDialog() const;

  engine::Ref<engine::Text> caption_;
  engine::Ref<TabButtonGroup> primaryTabGroup_;
  engine::Ref<CorvaneRaidBoard> corvaneBoard_, globalBoard_;
  std::string raidID_;
};

}  // namespace corvane
