#pragma once

#include <string>

#include "features/corvaneraids/CorvaneRaidBoard.h"
#include "ui/screens/ScreenController.h"

namespace corvane {

class TabButtonGroup;

/// "CorvaneRaidBossResults": who was best against one boss, in the guild and among the guilds.
class CorvaneRaidBossSelectResultsController final : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  /// Begins with one of the tabs "corvaneLeaderboard" and "globalLeaderboard".
  void Init(const QxCorvaneRaid_RaidBoss& boss, const std::string& initialTabData);

 private:
  void ShowRewardsDialog() const;

  engine::Ref<engine::Text> caption_;
  engine::Ref<TabButtonGroup> primaryTabGroup_;
  engine::Ref<CorvaneRaidBoard> corvaneBoard_, globalBoard_;
  std::string raidID_;
};

}  // namespace corvane
