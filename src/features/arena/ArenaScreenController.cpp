#include "features/arena/ArenaScreenController.h"

#include <algorithm>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/LeaderboardDataSource.h"
#include "account/events.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/arena/ArenaFights.h"
#include "features/arena/ArenaRewardPanel.h"
#include "features/friends/FriendsManager.h"
#include "features/launch/MissionLaunchBaseScreenController.h"
#include "features/launch/events.h"
#include "features/raids/events.h"
#include "features/rewards/RewardItemVis.h"
#include "features/rewards/RewardItems.h"
#include "features/worldmap/regions/ArenaRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/LeaderboardRewardTable.h"
#include "net/ClientTime.h"
#include "session/GameLaunchData.h"
#include "ui/controls/Dropdown.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/UpdatingTimerText.h"

namespace corvane {
namespace {

constexpr const char* rewardsTab = "rewards";

/// Ranks these players by their trophies, best first.
std::vector<QxLeaderboardRank> PlacesAmong(const AccountGuild::Summaries& players) {
  const std::string own = LocalPlayer().KesplayerGukey().ToString();
  const auto trophiesOf = [&](const QxAccount_PlayerSummary& player) {
    return player.playerID == own ? static_cast<std::int32_t>(LocalPlayer().currency.getCurrency("trophy"))
                                  : player.trophyCount;
  };
  std::vector<const QxAccount_PlayerSummary*> sorted;
  for (const QxAccount_PlayerSummary& player : players) sorted.push_back(&player);
  std::ranges::sort(sorted, {}, [&](const auto* player) {
    return std::pair(-std::int64_t{trophiesOf(*player)}, std::string_view(player->accountName));
  });
  std::vector<QxLeaderboardRank> places;
  for (const QxAccount_PlayerSummary* player : sorted) {
    QxLeaderboardRank& place = places.emplace_back();
    place.entityID = player->playerID;
    place.rank = static_cast<std::int32_t>(places.size());
    place.score = trophiesOf(*player);
  }
  return places;
}

}  // namespace

void ArenaScreenController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenController::Bind(bind);
  bind("tabGroup", tabGroup_);
  bind("periodDropdown", periodDropdown_, Optional);
  bind.List("leaderboardScrollView", scrollView_).Cells<ArenaLeaderboardContentCell>(this);
  bind("rewardPanel", rewardPanel_, Optional);
  bind("seasonText", seasonText_, Optional);
  bind("rankingText", rankingText_, Optional);
  bind("rewardTierText", rewardTierText_, Optional);
  bind("rewardItemPanels", rewardItemPanels_, Optional);
  bind("refreshButton", refreshButton_, Optional);
  bind("fightButton", fightButton_);
  bind("raidButton", raidButton_);
  bind("viewProgressButton", viewProgressButton_);
  bind("arenaTVButton", arenaTVButton_, Optional);
  bind("duelingHallButton", duelingHallButton_, Optional);
  ExpectTabs(tabGroup_, {"global", "guild", "friends"});
}

void ArenaScreenController::OnCreated() {
  tabGroup_->onSelected.Add([this](TabButton& tab) { showLeaderboard(tab.tabData, whichPeriod_); });
  if (periodDropdown_) {
    periodDropdown_->SetOptions(
        {Localized("arena_panel_button_current_period"), Localized("arena_panel_button_previous_period")});
    periodDropdown_->onChosen.Add(
        [this](int period) { showLeaderboard(whichLeaderboard_, static_cast<PeriodType>(period)); });
  }
  const auto onTap = [](const engine::Ref<engine::Button>& button, auto action) {
    if (button) button->onClick.Add(action);
  };
  onTap(refreshButton_, [this] { refreshLeaderboardData(); });
  onTap(fightButton_, [] { ArenaFights::ShowMissionLaunch(false); });
  onTap(raidButton_, [] { ArenaFights::ShowMissionLaunch(true); });
  onTap(viewProgressButton_, [] {
    if (const auto& arena = LocalPlayer().Get<WorldMap>().GetArenaRegion()) arena->ShowRaidDialog();
  });
  onTap(arenaTVButton_, [] { ScreenDirector::Director().PushDialogWithKey("ArenaTVDialog"); });
  onTap(duelingHallButton_, [] { ScreenDirector::Director().PushScreenWithKey("DuelingHall"); });

  Listen<RefreshArenaOpponentRequestEvent>([](const auto& event) { ArenaFights::AskForAnother(event.isRaid); });
  // The server may have chosen another opponent although its answer was lost.
  Listen<PlayerDidLoginMessage>([](const auto&) {
    const auto* launch = dynamic_cast<MissionLaunchBaseScreenController*>(ScreenDirector::Director().CurrentScreen());
    if (launch && launch->GetMissionType() == MissionType::Arena) ArenaFights::ShowMissionLaunch(launch->IsRaidable());
  });
  Listen<RaidEnded>([this](const auto&) { ShowButtons(); });
}

void ArenaScreenController::BeginScreen() {
  trophies_ = LocalPlayer().currency.getCurrency("trophy");
  SafeSetActive(arenaTVButton_, Session::Current().LaunchData().ReplaySharingEnabled);
  for (const auto& text : {seasonText_, rewardTierText_}) NullSafeSetText(text, "");
  NullSafeSetTextFromLoc(rankingText_, "arena_rank_loading");
  ShowRewards(rewardItemPanels_, {});
  showLeaderboard(whichLeaderboard_, whichPeriod_);
}

void ArenaScreenController::ScreenDidAppear() {
  ShowButtons();
  refreshLeaderboardData();
}

void ArenaScreenController::ShowButtons() {
  const auto& arena = LocalPlayer().Get<WorldMap>().GetArenaRegion();
  const bool isRaiding = arena && arena->isRaiding();
  SafeSetActive(fightButton_, !isRaiding);
  SafeSetActive(raidButton_, !isRaiding);
  SafeSetActive(viewProgressButton_, isRaiding);
}

// --- leaderboards ---

LeaderboardDataSource& ArenaScreenController::Board(PeriodType period) {
  const std::string id(QxLeaderboard_Definitions::ARENA_GLOBAL_LEADERBOARD_ID);
  return LocalPlayer().getLeaderboardData(id, period == PeriodType::Current ? 0 : -1);
}

void ArenaScreenController::refreshLeaderboardData(bool hasChanged) {
  const std::int64_t trophies = LocalPlayer().currency.getCurrency("trophy");
  hasChanged |= std::exchange(trophies_, trophies) != trophies;
  const auto showPlaces = Bound(this, [this](LeaderboardDataSource&, bool success) {
    const bool isFirst = !std::exchange(hasAnswer_, true);
    if ((success && whichLeaderboard_ == "global") || isFirst) RefreshBoard();
  });
  const std::function<void()> showKnown = Bound(this, [this] {
    LocalPlayer().Get<AccountGuild>().refillFriendsAndGuildmates();
    RefreshBoard();
  });
  std::vector<std::string> players{LocalPlayer().KesplayerGukey().ToString()};
  for (const auto& mate : LocalPlayer().Get<AccountGuild>().guildmateSummaries()) players.push_back(mate.playerID);
  GlobalDataCache::getPlayerData(
      players, [showKnown](bool, const auto&) { showKnown(); }, TapShieldType::None, true);
  LocalPlayer().Get<FriendsManager>().RequestListFriends(showKnown, TapShieldType::None);
  for (const PeriodType period : {PeriodType::Current, PeriodType::Previous})
    Board(period).loadTopRanksWithCallback(showPlaces, hasChanged);
  const auto showOwn = [this](LeaderboardDataSource& board, bool success) {
    if (success) ShowOwnRank(board);
  };
  Board(PeriodType::Current).loadRanksWithCallback(Bound(this, showOwn), hasChanged);
  Board(PeriodType::Current).loadStatsWithCallback(Bound(this, showOwn), hasChanged);
}

void ArenaScreenController::showLeaderboard(const std::string& whichLeaderboard, PeriodType whichPeriod) {
  whichLeaderboard_ = whichLeaderboard;
  whichPeriod_ = whichPeriod;
  SafeSetActive(periodDropdown_, whichLeaderboard == "global");
  SafeSetActive(scrollView_, whichLeaderboard != rewardsTab);
  SafeSetActive(rewardPanel_, whichLeaderboard == rewardsTab);
  ShowBoard();
}

void ArenaScreenController::ShowBoard() {
  RefreshBoard();
  scrollView_->ScrollToIndex(0);
}

void ArenaScreenController::RefreshBoard() {
  if (whichLeaderboard_ == rewardsTab) return;
  auto places = PlacesOf(whichLeaderboard_);
  scrollView_->SetIsLoading(places.empty() && !hasAnswer_);  // until then, nobody knows whether the list is empty
  RefreshItems(*scrollView_, std::move(places));
}

std::vector<QxLeaderboardRank> ArenaScreenController::PlacesOf(const std::string& board) const {
  const auto& known = LocalPlayer().Get<AccountGuild>();
  if (board == "global") return Board(whichPeriod_).top100ranks();
  if (board == "guild") return PlacesAmong(known.guildmateSummaries());
  if (board == "friends") return PlacesAmong(known.friendSummaries());
  Logger::Error("invalid leaderboard key", Logger::LocalAndRemote, {{"leaderboard", board}});
  return {};
}

/// Called when the rank of the player is loaded.
void ArenaScreenController::ShowOwnRank(const LeaderboardDataSource& board) {
  std::function<void()> beginNextSeason = [this] { refreshLeaderboardData(true); };
  if (board.endDate <= ClientTime::CurrentTime()) beginNextSeason = nullptr;  // do not ask endlessly
  Object().GetOrAdd<UpdatingTimerText>().Init(seasonText_, board.endDate, "arena_expires_in", beginNextSeason);
  if (rewardPanel_) rewardPanel_->SetMemberInfo(board);
  const bool isRanked = board.entityRank >= 1;
  if (isRanked) {
    NullSafeSetTextFromLoc(rankingText_, "arena_rank", {board.entityRank});
    NullSafeSetTextFromLoc(rewardTierText_, "arena_rewards_at", {board.entityRank});
  } else {
    NullSafeSetTextFromLoc(rankingText_, "arena_rank_none");
    NullSafeSetText(rewardTierText_, "");
  }
  const auto table = LeaderboardRewardTable::getTable("global_arena");
  const auto* tier = isRanked ? table.getRewardByThreshold(board.entityRank, false) : nullptr;
  ShowRewards(rewardItemPanels_, tier ? RewardItemsOf(tier->rewards) : std::vector<RewardItem>());
}

}  // namespace corvane
