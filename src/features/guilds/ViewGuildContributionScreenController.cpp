#include "features/guilds/ViewGuildContributionScreenController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildActions.h"
#include "features/guilds/GuildContributeController.h"
#include "features/guilds/GuildMainScreenController.h"
#include "features/rewards/RewardItemPanel.h"
#include "features/store/StoreManager.h"
#include "gamedata/GameData.h"
#include "gamedata/RewardTexts.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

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
}

void ViewGuildContributionScreenController::OnCreated() {
  for (const auto& button : {contributeFree_, contributeGold_, contributeHonor_, contributeGems_}) {
    button->anyContributionInProgress = [this] { return contributionInProgress_; };
    button->onContribute = [this](const std::string& offerID) { Contribute(offerID); };
  }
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
  if (sellsGems) contributeGems_->SetOfferID(gems);
}

void ViewGuildContributionScreenController::OnGuildInfoChanged() {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  if (!guild) return ShowNextRewards(0);
  const GuildProgress progress(guild->xp);
  NullSafeSetText(guildNameText_, AsTyped(guild->name));
  NullSafeSetTextFromLoc(guildLevelText_, "guild_contribute_level", {progress.level});
  guildXpSlider_->SetValue(progress.fraction);
  if (progress.fraction < 1)
    NullSafeSetTextFromLoc(guildXpText_, "guild_contribute_progress", {progress.wanted - progress.reached});
  else
    NullSafeSetText(guildXpText_, "");
  ShowNextRewards(progress.level);
}

void ViewGuildContributionScreenController::ShowNextRewards(std::int32_t level) {
  const auto& levels = GameData::Current().guildLevelsRewardsData;
  const auto next = static_cast<std::size_t>(level);  // levels count from 1
  const bool hasNext = next < levels.Size();
  const auto rewards =
      hasNext ? getCurrencyPairsFromString(levels[next].GetOr("rewardItems", "")) : std::vector<QxCurrency_Pair>();
  NullSafeSetTextFromLoc(nextLevelRewardsText_,
                         hasNext ? "guildContributeScreen_nextLvlTxt" : "guildContributeRewards_all_earned");
  for (std::size_t i = 0; i < rewardPanels_.size(); ++i) {
    SafeSetActive(rewardPanels_[i], i < rewards.size());
    if (i < rewards.size()) rewardPanels_[i]->setItem(std::make_shared<CurrencyItem>(rewards[i]), false);
  }
}

void ViewGuildContributionScreenController::Contribute(const std::string& offerID) {
  if (contributionInProgress_) return;
  if (!LocalPlayer().Get<StoreManager>().CanAffordStoreOffer(offerID))
    return BasicDialogPresenter::PresentDefaultBasicDialog(
        {.title = "guild_contribute_failed", .message = "guild_contribute_insufficient_currency"});
  contributionInProgress_ = true;
  RefreshButtons();
  GuildActions::Contribute(offerID, Bound(this, [this] {
                             contributionInProgress_ = false;
                             RefreshButtons();
                           }));
}

void ViewGuildContributionScreenController::RefreshButtons() {
  for (const auto& button : {contributeFree_, contributeGold_, contributeHonor_, contributeGems_}) button->Refresh();
}

}  // namespace corvane
