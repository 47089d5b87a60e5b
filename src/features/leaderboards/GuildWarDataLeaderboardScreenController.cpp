/*
 * Ranks players by one statistic of a guild war. A tab selects a group of statistics, the
 * drop-down one of them, and this key together with the activity ID gives the leaderboard to load.
 * When the answer arrives, ShowRanks filters and orders a copy of the ranks and hands it to the
 * list, which calls Show for the cells. Changing the direction or the guild filter only repeats
 * this last step, without a new request. Nothing is loaded or shown until activityID_ is set.
 */
#include "features/leaderboards/GuildWarDataLeaderboardScreenController.h"

#include <algorithm>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/LeaderboardDataSource.h"
#include "account/PlayerGuild.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "features/guildwar/WarManager.h"
#include "foundation/Localized.h"
#include "ui/controls/Dropdown.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButtonGroup.h"

namespace corvane {
namespace {

// `key` selects the localized texts, `board` goes into the leaderboard ID and `tab` must equal the
// tabData of a tab button. The views point to string literals, so they can be kept for as long as
// needed.
struct Statistic {
  std::string_view key, board, tab;
};
/// A drop-down lists the statistics of a tab in this order.
constexpr Statistic statistics[] = {
    {"banners", "guildwar-banners-earned", "banners"},     {"attacks", "guildwar-attacks-successful", "combat"},
    {"defense", "guildwar-defenses-successful", "combat"}, {"energy", "guildwar-energy-spent", "energy"},
    {"forts", "guildwar-forts-built", "energy"},           {"bounty", "guildwar-bounty-set", "energy"}};

// Keeps the order of the table: "combat" gives "attacks", then "defense". An unknown tab gives an
// empty list.
std::vector<std::string_view> StatisticsOf(std::string_view tab) {
  std::vector<std::string_view> keys;
  for (const Statistic& statistic : statistics)
    if (statistic.tab == tab) keys.push_back(statistic.key);
  return keys;
}

}  // namespace

void GuildWarDataLeaderboardScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("tabGroup", tabGroup_);
  bind("sortStyleDropdown", sortStyleDropdown_);
  bind("sortDirectionButton", sortDirectionButton_);
  bind("sortDirectionImage", sortDirectionImage_, engine::Need::Optional);
  bind("guildOrCorvaneTabGroup", guildOrCorvaneTabGroup_);
  bind.List("scrollView", scrollView_).Cells<GenericEventLeaderboardContentCell>(this);
  ExpectTabs(tabGroup_, {"banners", "combat", "energy"});
  ExpectTabs(guildOrCorvaneTabGroup_, {"all", "corvane"});
}

void GuildWarDataLeaderboardScreenController::OnCreated() {
  SafeSetActive(sortStyleDropdown_, false);
  tabGroup_->onSelected.Add([this](TabButton& tab) { setUpForTabData(tab.tabData); });
  guildOrCorvaneTabGroup_->onSelected.Add([this] { ShowRanks(); });
  sortStyleDropdown_->onChosen.Add([this](int option) {
    // The option is an index into the same list from which setUpForTabData built the options, so
    // both must use the same order. In the tab "energy", option 1 is "forts".
    changeLB(StatisticsOf(tabGroup_->CurrentlySelectedTabButton()->tabData).at(static_cast<std::size_t>(option)));
  });
  sortDirectionButton_->onClick.Add([this] {
    sortNormal_ = !sortNormal_;
    const float way = sortNormal_ ? 1 : -1;
    if (sortDirectionImage_) sortDirectionImage_->Object().SetScale({way, way});  // point the arrow the other way
    ShowRanks();
  });
}

void GuildWarDataLeaderboardScreenController::BeginScreen() {
  const GuildWarData* war = LocalPlayer().Get<GuildWarManager>().guildWar();
  // An activity that was set before stays. Without one and without a war, the screen stays empty.
  if (activityID_.empty() && war) SetActivity(war->GetActivityID().ToString());
}

void GuildWarDataLeaderboardScreenController::SetActivity(const std::string& activityID) {
  activityID_ = activityID;
  setUpForTabData("banners");
}

void GuildWarDataLeaderboardScreenController::setUpForTabData(const std::string& tab) {
  const auto keys = StatisticsOf(tab);
  if (keys.empty()) return;
  // A tab with a single statistic, such as "banners", leaves nothing to choose.
  SafeSetActive(sortStyleDropdown_, keys.size() > 1);
  if (keys.size() > 1) {
    std::vector<std::string> options;
    for (const std::string_view key : keys)
      options.push_back(Localized("guildwar_dataleaderboard_option_" + std::string(key)));
    sortStyleDropdown_->SetOptions(std::move(options));
  }
  // A new tab starts with its first statistic, so "energy" loads the board for "energy" and not
  // the one for "forts".
  changeLB(keys.front());
}

std::string GuildWarDataLeaderboardScreenController::BoardID() const {
  // The result of find is used unchecked. This holds because currentLB_ starts as "banners" and
  // later gets only keys from the table.
  return FormatLeaderboardID(activityID_, std::ranges::find(statistics, currentLB_, &Statistic::key)->board);
}

void GuildWarDataLeaderboardScreenController::changeLB(std::string_view statistic) {
  if (activityID_.empty()) return;
  currentLB_ = statistic;
  // Remembers the board of this request. If the player goes from "attacks" to "defense" before the
  // answer arrives, the IDs differ and the late answer doesn't redraw the list. The flag is
  // ignored, so the ranks at hand are shown in either case.
  const auto show = [this, board = BoardID()](const LeaderboardDataSource&, bool) {
    if (board == BoardID()) ShowRanks();
  };
  LocalPlayer().getLeaderboardData(BoardID()).loadTopRanksWithCallback(Bound(this, show));
}

void GuildWarDataLeaderboardScreenController::ShowRanks() {
  if (activityID_.empty()) return;
  // A copy, because the filter and the reversal below must not change the list of the data source.
  std::vector<QxLeaderboardRank> ranks = LocalPlayer().getLeaderboardData(BoardID()).top100ranks();
  if (guildOrCorvaneTabGroup_->CurrentlySelectedTabButton()->tabData == "corvane") {
    const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
    // The filter works on the loaded top ranks only: a member below them does not appear. Without
    // a guild, nobody remains.
    std::erase_if(ranks, [guild](const auto& rank) { return !guild || !guild->FindMember(rank.entityID); });
  }
  // Only the order of the rows changes. Each row keeps its rank, so 1, 2, 3 becomes 3, 2, 1.
  if (!sortNormal_) std::ranges::reverse(ranks);
  ShowItems(*scrollView_, std::move(ranks));
}

void GuildWarDataLeaderboardScreenController::Show(GenericEventLeaderboardContentCell& cell,
                                                   const QxLeaderboardRank& rank) {
  cell.configureForPlayer(rank, "guildwar_dataleaderboard_" + currentLB_);
}

}  // namespace corvane
