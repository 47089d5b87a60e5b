/*
 * Lets the player contribute to the guild through store offers and shows what this brings: the
 * guild's progress, the rewards of its levels and the ranking of its members. Guild data is read
 * afresh from the account on opening and on each change event, while the points in the list of
 * levels come from the loaded member statistics. A contribution sets a flag shared by the four
 * buttons, and its callback clears the flag and reloads the ranking, which in turn updates the
 * bars of the levels.
 */
#include "features/guilds/ViewGuildContributionScreenController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/LeaderboardDataSource.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildActions.h"
#include "features/guilds/GuildContributeController.h"
#include "features/guilds/GuildMainScreenController.h"
#include "features/guilds/RewardStages.h"
#include "features/leaderboards/LeaderboardScrollViewDataSource.h"
#include "features/rewards/RewardItemPanel.h"
#include "features/store/StoreManager.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/GuildLookups.h"
#include "gamedata/RewardTexts.h"
#include "protocol/leaderboard.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

// Row i of the tables belongs to level i + 1. Row 0 is skipped, so the first stage of the result
// is level 2 and level n has index n - 2.
std::vector<RewardStage> LevelsAboveTheFirst() {
  const GameData& data = GameData::Current();
  std::vector<RewardStage> levels;
  for (std::size_t i = 1; i < data.guildLevelsData.Size(); ++i) {
    const std::int32_t threshold = data.guildLevelsData[i].GetOr("xpRequired", 0);
    RewardStage& level = levels.emplace_back();
    level.title = Localized("guild_level_reward_text", {static_cast<std::int32_t>(i) + 1, threshold});
    level.threshold = threshold;
    // The table of rewards may be shorter than that of levels; such levels are still listed, with
    // title and threshold but no rewards.
    if (i >= data.guildLevelsRewardsData.Size()) continue;
    const Row row = data.guildLevelsRewardsData[i];
    level.rewards = getCurrencyRewardsFromString(row.GetOr("rewardItems", ""));
    const std::string texts = row.GetOr("rewardsText", "");
    for (const std::string_view text : Split(texts, ',')) level.moreRewards += Localized(text) + "\n";
  }
  return levels;
}

}  // namespace

void ViewGuildContributionScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("guildNameText", guildNameText_);
  bind("guildLevelText", guildLevelText_);
  bind("guildXpSlider", guildXpSlider_);
  bind("guildXpText", guildXpText_);
  bind("nextLevelRewardsText", nextLevelRewardsText_);
  bind("rewardPanels", rewardPanels_);
  bind("contributeFree", contributeFree_);
  bind("contributeGold", contributeGold_);
  bind("contributeHonor", contributeHonor_);
  bind("contributeGems", contributeGems_);
  bind("tabGroup", tabGroup_);
  bind("rewardsScrollViewContentController", levels_);
  bind("membersDataSource", membersDataSource_);
  bind("playerXPText", playerXPText_);
  bind("playerRankText", playerRankText_);
  // Must come after the binds above, since it dereferences the list of levels and the members'
  // data source.
  ExpectTabs(tabGroup_, {"gifts", {"rewards", &levels_->Object()}, {"members", &membersDataSource_->Object()}});
}

void ViewGuildContributionScreenController::OnCreated() {
  for (const auto& button : {contributeFree_, contributeGold_, contributeHonor_, contributeGems_}) {
    // The buttons read the flag through this callback, so a contribution started by one of them is
    // visible to the others.
    button->anyContributionInProgress = [this] { return contributionInProgress_; };
    button->onContribute = [this](const std::string& offerID) { Contribute(offerID); };
  }
  tabGroup_->onSelected.Add([this](TabButton& tab) {
    // The exchange runs only for the rewards tab, as || stops at the first true operand. The list
    // therefore scrolls by itself the first time that tab is selected and later keeps out of the
    // player's way.
    if (tab.tabData != "rewards" || std::exchange(openedLevelsTabBefore_, true)) return;
    const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
    // The index is that of the next level: at level 3 it is 2, which holds level 4. At the highest
    // level it lies past the end, and ScrollTo limits it to the last stage.
    if (guild) levels_->ScrollTo(GuildLevelForXP(guild->xp) - 1);
  });
  // The bars use the total from the loaded statistics instead of the guild's own xp, so they stay
  // empty until these arrive.
  membersDataSource_->StatsLoaded.Add([this] { levels_->SetPoints(membersDataSource_->total()); });
  membersDataSource_->RanksLoaded.Add([this] { ShowOwnRank(); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) {
    OnGuildInfoChanged();
    CloseWithoutGuild(*this);
  });
}

void ViewGuildContributionScreenController::BeginScreen() {
  OnGuildInfoChanged();
  contributeFree_->SetOfferID("guild_xp_contribution_free");
  contributeGold_->SetOfferID("guild_xp_contribution_gold");
  contributeHonor_->SetOfferID("guild_xp_contribution_honor");
  const std::string gems = "guild_xp_contribution_gem";
  const bool sellsGems = LocalPlayer().Get<StoreManager>().IsStoreOfferPurchasable(gems, true);
  SafeSetActive(contributeGems_, sellsGems);
  // The gem button gets its offer only if that can be bought; otherwise it is hidden and left
  // without one.
  if (sellsGems) contributeGems_->SetOfferID(gems);
  levels_->SetStages(LevelsAboveTheFirst());
  LoadMembers();
}

void ViewGuildContributionScreenController::LoadMembers() {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  if (guild)
    membersDataSource_->loadLeaderboard(FormatLeaderboardID(guild->guildID.ToString(), "guild-leaderboard-xp"));
}

void ViewGuildContributionScreenController::ShowOwnRank() {
  const QxLeaderboardRank own = membersDataSource_->entityRank();
  NullSafeSetTextFromLoc(playerXPText_, "guild_xp_leaderboard_player_xp", {own.score});
  NullSafeSetTextFromLoc(playerRankText_, "guild_xp_leaderboard_player_rank", {own.rank});
  // With a rank of 0 there is no own position to show, so the list changes to the top 100.
  if (own.rank == 0) membersDataSource_->changeMode(LeaderboardMode::Top100);
}

void ViewGuildContributionScreenController::OnGuildInfoChanged() {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  // Level 0 makes the first row of the reward table the next one. The name, level and progress
  // keep their last values.
  if (!guild) return ShowNextRewards(0);
  const GuildProgress progress(guild->xp);
  NullSafeSetText(guildNameText_, AsTyped(guild->name));
  NullSafeSetTextFromLoc(guildLevelText_, "guild_contribute_level", {progress.level});
  guildXpSlider_->SetValue(progress.fraction);
  // Shows the xp still missing, for example 700 when 300 of 1000 are reached. A full bar has
  // nothing missing, so the text is cleared.
  if (progress.fraction < 1)
    NullSafeSetTextFromLoc(guildXpText_, "guild_contribute_progress", {progress.wanted - progress.reached});
  else
    NullSafeSetText(guildXpText_, "");
  ShowNextRewards(progress.level);
}

// Uses the level as a row index: level 3 reads row 3, which holds the rewards of level 4. Once the
// level equals the number of rows, the panels are hidden and the text says that all is earned.
void ViewGuildContributionScreenController::ShowNextRewards(std::int32_t level) {
  const auto& levels = GameData::Current().guildLevelsRewardsData;
  const auto next = static_cast<std::size_t>(level);  // levels start at 1, so this is the next one
  const bool hasNext = next < levels.Size();
  const auto rewards =
      hasNext ? getCurrencyRewardsFromString(levels[next].GetOr("rewardItems", "")) : std::vector<QxCurrency_Pair>();
  NullSafeSetTextFromLoc(nextLevelRewardsText_,
                         hasNext ? "guildContributeScreen_nextLvlTxt" : "guildContributeRewards_all_earned");
  for (std::size_t i = 0; i < rewardPanels_.size(); ++i) {
    SafeSetActive(rewardPanels_[i], i < rewards.size());
    if (i < rewards.size()) rewardPanels_[i]->setItem(std::make_shared<CurrencyItem>(rewards[i]), false);
  }
}

void ViewGuildContributionScreenController::Contribute(const std::string& offerID) {
  // Ignores further taps until the running contribution has been answered.
  if (contributionInProgress_) return;
  if (!LocalPlayer().Get<StoreManager>().CanAffordStoreOffer(offerID))
    return TellPlayer("guild_contribute_failed", "guild_contribute_insufficient_currency");
  // Set before the refresh, because the buttons ask for this flag.
  contributionInProgress_ = true;
  RefreshButtons();
  // The callback takes no result, so the buttons are released and the ranking is reloaded whatever
  // the outcome. Nothing else clears the flag.
  GuildActions::Contribute(offerID, Bound(this, [this] {
                             contributionInProgress_ = false;
                             RefreshButtons();
                             LoadMembers();
                           }));
}

void ViewGuildContributionScreenController::RefreshButtons() {
  for (const auto& button : {contributeFree_, contributeGold_, contributeHonor_, contributeGems_}) button->Refresh();
}

}  // namespace corvane
