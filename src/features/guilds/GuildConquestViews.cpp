#include "features/guilds/GuildConquestViews.h"

#include <algorithm>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/LeaderboardDataSource.h"
#include "account/PlayerGuild.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/guilds/RewardStages.h"
#include "features/leaderboards/LeaderboardScrollViewDataSource.h"
#include "features/raids/events.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "gamedata/LeaderboardRewardTable.h"
#include "net/ClientTime.h"
#include "protocol/leaderboard.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/UpdatingTimerText.h"

namespace corvane {
namespace {

using Boards = QxLeaderboard_Definitions;

/// Returns an empty text without a guild.
std::string ConquestBoard() {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  return guild ? FormatLeaderboardIDForGuildConquest(guild->guildID.ToString(), false) : "";
}

std::vector<LeaderboardRewardTableEntry> ConquestRewards() {
  const auto* row = GameData::Current().leaderboardData.Find(FormatLeaderboardIDForGuildConquest({}, true));
  return row ? LeaderboardRewardTable::getTable(row->RewardTableID).rewardEntries
             : std::vector<LeaderboardRewardTableEntry>();
}

}  // namespace

void ViewGuildTempleLeaderboardDialog::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenDialogController::Bind(bind);
  bind("guildPointsText", guildPointsText_);
  bind("rewardsScrollViewContentController", rewards_);
  constexpr const char* names[Count][3] = {
      {"membersDataSource", "playerPointsText", "playerRankText"},
      {"globalGuildDataSource", "globalGuildPointsText", "globalGuildRankText"},
      {"individualDataSource", "individualPointsText", "individualRankText"},
      {"membersPreviousPeriodDataSource", "playerPreviousPointsText", "playerPreviousRankText"},
      {"globalGuildPreviousPeriodDataSource", "globalGuildPreviousPointsText", "globalGuildPreviousRankText"},
      {"individualPreviousDataSource", "individualPreviousPointsText", "individualPreviousRankText"}};
  for (std::size_t i = 0; i < Count; ++i) {
    bind(names[i][0], standings_[i].board);
    bind(names[i][1], standings_[i].points, Optional);
    bind(names[i][2], standings_[i].rank, Optional);
  }
}

void ViewGuildTempleLeaderboardDialog::OnCreated() {
  ScreenDialogController::OnCreated();
  standings_[Members].board->StatsLoaded.Add([this] { ShowGuildPoints(); });
  for (int which = 0; which < Count; ++which)
    standings_[static_cast<std::size_t>(which)].board->RanksLoaded.Add(
        [this, which] { ShowStanding(static_cast<Which>(which)); });
}

void ViewGuildTempleLeaderboardDialog::BeginScreen() {
  ScreenDialogController::BeginScreen();
  std::vector<RewardStage> stages;
  for (const LeaderboardRewardTableEntry& entry : ConquestRewards()) {
    const auto number = static_cast<std::int32_t>(stages.size()) + 1;
    stages.push_back({Localized("guild_conquest_stage_and_points_prefix", {number, entry.threshold}), entry.threshold,
                      entry.rewards});
  }
  rewards_->SetStages(std::move(stages));
  NullSafeSetText(guildPointsText_, "");
  for (const Standing& standing : standings_)
    for (const auto& text : {standing.points, standing.rank}) NullSafeSetText(text, "");
  if (ConquestBoard().empty()) return;
  const std::string boards[] = {ConquestBoard(), std::string(Boards::GLOBAL_GUILD_CONQUEST_LEADERBOARD_ID),
                                std::string(Boards::GLOBAL_GUILD_CONQUEST_INDIVIDUAL_LEADERBOARD_ID)};
  for (std::size_t i = 0; i < Count; ++i)
    standings_[i].board->loadLeaderboard(boards[i % std::size(boards)], i < MembersBefore ? 0 : -1);
}

void ViewGuildTempleLeaderboardDialog::ShowStanding(Which which) {
  const Standing& standing = standings_[which];
  const QxLeaderboardRank own = standing.board->entityRank();
  const std::string texts =
      which == GlobalGuild || which == GlobalGuildBefore ? "guild_leaderboard_corvane" : "guild_leaderboard_your";
  NullSafeSetTextFromLoc(standing.points, texts + "points", {own.score});
  NullSafeSetTextFromLoc(standing.rank, texts + "rank", {own.rank});
}

void ViewGuildTempleLeaderboardDialog::ShowGuildPoints() {
  const std::int32_t points = standings_[Members].board->total();
  if (points < 0) return;  // unknown
  NullSafeSetTextFromLoc(guildPointsText_, "guild_conquest_points_prefix", {points});
  rewards_->SetPoints(points);
  const auto& stages = rewards_->Stages();
  const auto next = std::ranges::find_if(stages, [&](const auto& stage) { return stage.threshold > points; });
  rewards_->ScrollTo(static_cast<int>(next - stages.begin()) - 1);
}

void GuildConquestStatusPanel::Bind(engine::Binding& bind) {
  bind("rewardSlider", rewardSlider_);
  bind("rewardText", rewardText_);
  bind("leaderboardTimeoutText", leaderboardTimeoutText_);
}

void GuildConquestStatusPanel::OnCreated() {
  Listen<RaidEnded>([this](const auto&) {
    if (ActiveAndEnabled()) Load();
  });
}

void GuildConquestStatusPanel::Load() {
  const std::string board = ConquestBoard();
  if (board.empty()) return Object().SetActive(false);
  NullSafeSetTextFromLoc(rewardText_, "worldmap_temple_guild_conquest_loading");
  // Reload the board, since the player may have just won a battle.
  LocalPlayer().getLeaderboardData(board).loadStatsWithCallback(
      Bound(this, [this](const LeaderboardDataSource& source, bool) { SetUpGuildContributionPanel(source); }), true);
}

void GuildConquestStatusPanel::SetUpGuildContributionPanel(const LeaderboardDataSource& board) {
  if (board.total < 0) return;  // unknown
  auto& timer = Object().GetOrAdd<UpdatingTimerText>();
  std::function<void()> startAgain = [this] { Load(); };
  if (board.endDate <= ClientTime::CurrentTime()) startAgain = nullptr;  // do not ask endlessly
  std::int32_t reached = 0;
  for (const LeaderboardRewardTableEntry& next : ConquestRewards()) {
    if (next.threshold <= board.total) {
      reached = next.threshold;
      continue;
    }
    rewardSlider_->SetValue(static_cast<float>(board.total - reached) / static_cast<float>(next.threshold - reached));
    NullSafeSetTextFromLoc(rewardText_, "guildconquest_points_until", {next.threshold - board.total});
    return timer.Init(leaderboardTimeoutText_, board.endDate, "worldmap_temple_guild_conquest_reset", startAgain);
  }
  rewardSlider_->SetValue(1);
  NullSafeSetText(rewardText_, "");
  SafeSetActive(leaderboardTimeoutText_, true);
  NullSafeSetTextFromLoc(leaderboardTimeoutText_, "worldmap_temple_guild_conquest_no_more_rewards");
  timer.Init(nullptr, board.endDate, "", startAgain);
}

}  // namespace corvane
