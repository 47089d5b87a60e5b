#include "features/corvaneraids/CorvaneRaidBossSelectResultsController.h"

#include "engine/ui/Text.h"
#include "features/leaderboards/LeaderboardRewardDialogController.h"
#include "gamedata/GameData.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void CorvaneRaidBossSelectResultsController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("caption", caption_, engine::Need::Optional);
  bind("corvaneBoard", corvaneBoard_);
  bind("globalBoard", globalBoard_);
  bind("primaryTabGroup", primaryTabGroup_);
  ExpectTabs(primaryTabGroup_,
             {{"corvaneLeaderboard", &corvaneBoard_->Object()}, {"globalLeaderboard", &globalBoard_->Object()}});
  bind.Action("ShowRewardsDialog", [this] { ShowRewardsDialog(); });
}

void CorvaneRaidBossSelectResultsController::Init(const QxCorvaneRaid_RaidBoss& boss,
                                                  const std::string& initialTabData) {
  raidID_ = boss.raidId;
  NullSafeSetText(caption_, FloorName(raidID_));
  corvaneBoard_->Load(boss, LeaderboardSubtype::CORVANE_BOSS_INDIVIDUAL_SCORE);
  globalBoard_->Load(boss, LeaderboardSubtype::GLOBAL_BOSS_CORVANE_TIME_ELAPSED);
  primaryTabGroup_->setSelectedByData(initialTabData);
}

void CorvaneRaidBossSelectResultsController::ShowRewardsDialog() const {
  std::vector<LeaderboardRewardInfo> bands;
  for (const Row band : GameData::Current().corvaneRaidLeaderboardData) {
    const std::int32_t min = band.GetOr("rankMin", 0);
    bands.push_back({min, band.GetOr("rankMax", 0), RewardsOfPlace(min, raidID_)});
  }
  Director().PushDialogWithKey("LeaderboardRewardTiers",
                               [bands](LeaderboardRewardDialogController& dialog) { dialog.SetBands(bands); });
}

}  // namespace corvane
