#include "features/leaderboards/GenericEventLeaderboardScreenController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/LeaderboardDataSource.h"
#include "account/PlayerGuild.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/rewards/RewardItemVis.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/UpdatingTimerText.h"

namespace corvane {
namespace {

/// Returns the server's id. Empty if it needs a guild and the player has none.
std::string FullIdOf(const LeaderboardData& board) {
  if (!board.AppendGuildToLeaderboardID) return board.LeaderboardID;
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  return guild ? FormatLeaderboardID(guild->guildID.ToString(), board.LeaderboardID) : "";
}

}  // namespace

RewardTiers::RewardTiers(const std::string& rewardTableID) {
  if (rewardTableID.empty()) return;
  std::int32_t first = 1;
  for (const Row row : GameData::Current().leaderboardRewardTables[rewardTableID]) {
    const std::int32_t last = row.GetOr("threshold", -1);
    bands_.push_back({first, last, getRewardItemPairsFromString(row.GetOr("rewardItems", ""))});
    first = last + 1;
  }
}

std::vector<RewardItem> RewardTiers::For(std::int32_t value) const {
  const auto tier = std::ranges::find_if(bands_, [value](const auto& band) { return band.max >= value; });
  return tier == bands_.end() ? std::vector<RewardItem>() : tier->rewards;
}

void GenericEventLeaderboardScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("screenTitleText", screenTitleText_);
  bind("eventText", eventText_);
  bind("earnedText", earnedText_);
  bind("pointsIconPanels", pointsIconPanels_);
  bind("rewardTiersButton", rewardTiersButton_);
  bind("tabGroup", tabGroup_);
  bind.List("scrollView", scrollView_).Cells<GenericEventLeaderboardContentCell>(this);
  ExpectTabs(tabGroup_, {"1", "2", "3", "4"});
}

void GenericEventLeaderboardScreenController::OnCreated() {
  tabGroup_->onSelected.Add([this](TabButton& tab) { changeLB(tab.tabData); });
  rewardTiersButton_->onClick.Add([this] {
    Director().PushDialogWithKey(
        "LeaderboardRewardTiers",
        [bands = currentLBRewards_.Bands()](LeaderboardRewardDialogController& dialog) { dialog.SetBands(bands); });
  });
  for (const auto& tab : tabGroup_->tabButtonList) SafeSetActive(tab, false);
  SafeSetActive(rewardTiersButton_, false);
}

void GenericEventLeaderboardScreenController::initFromGroup(const std::string& leaderboardGroupID) {
  const Row group = GameData::Current().leaderboardGroupData.Find(leaderboardGroupID);
  if (!group) return Director().Close(*this);
  NullSafeSetTextFromLoc(screenTitleText_, group.GetOr("displayName", ""));
  ShowTimeLeft(group.GetOr("groupTimespan", ""), group.GetOr("timespanDisplayString", ""));

  bool isEnd = false;
  for (std::size_t i = 0; i < tabGroup_->tabButtonList.size(); ++i) {
    const std::string column = "leaderboardID" + std::to_string(i + 1), id = group.GetOr(column, "");
    isEnd = isEnd || id.empty();
    const LeaderboardData* board = isEnd ? nullptr : GameData::Current().leaderboardData.Find(id);
    TabButton& tab = *tabGroup_->tabButtonList[i];
    tab.Object().SetActive(board && !FullIdOf(*board).empty());
    tab.tabData = id;
    if (!isEnd) NullSafeSetTextFromLoc(tab.tabText, group.GetOr(column + "TabName", ""));
  }
  changeLB(group.GetOr("leaderboardID1", ""));
}

void GenericEventLeaderboardScreenController::ShowTimeLeft(const std::string& timespan, const std::string& text) {
  const DateTime end = GetCurrentTimespanEnd(ClientTime::CurrentTime(), timespan);
  SafeSetActive(eventText_, end != Never);
  if (end != Never) Object().GetOrAdd<UpdatingTimerText>().Init(eventText_, end, text);
}

void GenericEventLeaderboardScreenController::changeLB(const std::string& leaderboardID) {
  const LeaderboardData* board = GameData::Current().leaderboardData.Find(leaderboardID);
  const std::string id = board ? FullIdOf(*board) : "";
  if (id.empty()) return;
  currentID_ = leaderboardID;
  ShowWatched(*board);
  currentLBRewards_ = RewardTiers(board->RewardTableID);
  SafeSetActive(rewardTiersButton_, !currentLBRewards_.Bands().empty());
  const auto show = [this, leaderboardID, waiting = Director().RequestWaitingShield()](
                        const LeaderboardDataSource& source, bool) {
    if (currentID_ == leaderboardID) ShowItems(*scrollView_, source.top100ranks());
  };
  LocalPlayer().getLeaderboardData(id).loadTopRanksWithCallback(Bound(this, show));
}

void GenericEventLeaderboardScreenController::ShowWatched(const LeaderboardData& board) {
  const auto watched = Split(board.CurrencyWatches, ',');
  NullSafeSetTextFromLoc(earnedText_, watched.empty() ? "genericEvent_earnedTxt_points" : "genericEvent_earnedTxt");
  for (std::size_t i = 0; i < pointsIconPanels_.size(); ++i) {
    SafeSetActive(pointsIconPanels_[i], i < watched.size());
    if (i < watched.size()) pointsIconPanels_[i]->SetRewardByKey(std::string(watched[i]), 0, -1);
  }
}

void GenericEventLeaderboardScreenController::Show(GenericEventLeaderboardContentCell& cell,
                                                   const QxLeaderboardRank& rank) {
  const LeaderboardData* board = GameData::Current().leaderboardData.Find(currentID_);
  if (!board) return;
  const std::vector<RewardItem> rewards =
      currentLBRewards_.For(board->ThresholdValue == "rank" ? rank.rank : rank.score);
  const char* points = "guild_leaderboard_points_value";
  if (board->KeyType == "guild")
    cell.configureForGuild(rank, 0, points, rewards);
  else
    cell.configureForPlayer(rank, points, rewards);
}

}  // namespace corvane
