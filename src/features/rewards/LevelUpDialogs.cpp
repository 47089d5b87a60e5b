/*
 * Fills the dialogs that announce a new level and its rewards. Each Init takes a server message,
 * writes the heading through ShowLevel and then adds one tile per reward through ShowRewards.
 * Every tile comes from AddTile, which copies one prototype into a shared group. Nothing here
 * removes tiles, so a second Init on the same dialog would append to the tiles of the first.
 */
#include "features/rewards/LevelUpDialogs.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/notifications/NotificationsHandler.h"
#include "features/rewards/RewardItemPanel.h"
#include "features/rewards/RewardItems.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "gamedata/GuildLookups.h"
#include "gamedata/Lookups.h"
#include "protocol/account.h"
#include "protocol/guild.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

void RewardedLevelUpDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("TitleText", titleText_);
  bind("NewLevelText", newLevelText_);
  bind("rewardItemsGroup", rewardItemsGroup_);
  bind("rewardPrefab", rewardPrefab_);
}

void RewardedLevelUpDialog::ShowLevel(const std::string& title, const std::string& newLevel) {
  NullSafeSetText(titleText_, title);
  NullSafeSetText(newLevelText_, newLevel);
}

RewardItemPanel& RewardedLevelUpDialog::AddTile() {
  RewardItemPanel& tile = rewardPrefab_.Copy(rewardItemsGroup_.Get());
  tile.Object().SetActive(true);
  return tile;
}

// Currencies come first, and an amount of zero or less gets no tile. Both loops pass false to
// setItem, so even equipment and jewels get no sell button here.
void RewardedLevelUpDialog::ShowRewards(const QxReward_RewardDefinition& rewards) {
  for (const QxCurrency_Pair& pair : rewards.currencyAwarded)
    if (pair.currencyAmount > 0) AddTile().setItem(std::make_shared<CurrencyItem>(pair), false);
  for (auto& item : RewardedItems(rewards)) AddTile().setItem(std::move(item), false);
}

// --- VIP levels ---

void VIPLevelUpDialogController::Bind(engine::Binding& bind) {
  RewardedLevelUpDialog::Bind(bind);
  bind("airshipReward", airshipReward_, Need::Optional);
}

void VIPLevelUpDialogController::Init(const QxAccount_AccountVIPLevelUpMessage& levelUp) {
  Show("account_vip_level_up_new_level", levelUp.newVIPLevel, levelUp.addedAirships, levelUp.rewards);
}

void VIPLevelUpDialogController::Init(const QxAccount_CorvaneRaidVIPLevelUpMessage& levelUp) {
  Show("corvane_raid_vip_level_up_new_level", levelUp.newCorvaneRaidVIPLevel, levelUp.addedAirships, levelUp.rewards);
}

// Shared by both VIP messages, which differ only in their text key and level field. The airship
// line is hidden unless airships were added: 0 hides it, 2 shows it with the number 2.
void VIPLevelUpDialogController::Show(const char* levelKey, std::int32_t level, std::int32_t addedAirships,
                                      const QxReward_RewardDefinition& rewards) {
  ShowLevel(Localized("account_level_up"), Localized(levelKey, {level}));
  SafeSetActive(airshipReward_, addedAirships > 0);
  NullSafeSetTextFromLoc(airshipReward_, "account_level_up_new_airship", {addedAirships});
  ShowRewards(rewards);
}

// --- guild levels ---

void GuildLevelUpDialogController::Bind(engine::Binding& bind) {
  RewardedLevelUpDialog::Bind(bind);
  bind("GuildAvatar", guildAvatar_, Need::Optional);
}

void GuildLevelUpDialogController::Init(const QxGuild_LevelUpMessage& levelUp) {
  // The message carries the guild's experience, not its level, so the level has to be looked up.
  const std::int32_t level = GuildLevelForXP(levelUp.newGuildXp);
  // May be null. The message then gets an empty guild name, and the avatar is left as it is.
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  ShowLevel(Localized("guild_level_up_dialog_title"),
            Localized("guild_level_up_dialog_message", {guild ? AsTyped(guild->name) : std::string(), level}));
  if (guild) SafeSetSpriteAsync(guildAvatar_, "guild-icons", emblemIDToPath(guild->emblemID, true));
  ShowNewShopRewards(level);
  ShowRewards(levelUp.rewards);
}

void GuildLevelUpDialogController::ShowNewShopRewards(std::int32_t newGuildLevel) {
  const auto& levels = GameData::Current().guildLevelsRewardsData;
  // Levels count from 1 and table rows from 0, so level 5 reads row 4. Testing for less than 1
  // first keeps a negative level from turning into a huge unsigned index.
  if (newGuildLevel < 1 || static_cast<std::size_t>(newGuildLevel) > levels.Size()) return;
  const Row row = levels[static_cast<std::size_t>(newGuildLevel) - 1];
  // The columns are numbered from 1, and the loop stops at the first number that is absent, so a
  // gap hides the columns after it. An empty icon or text skips just that one number.
  for (int n = 1; row.Has("newShopItemIcon" + std::to_string(n)); ++n) {
    const auto cell = [&](const char* column) { return row.GetOr(column + std::to_string(n), ""); };
    const std::string icon = cell("newShopItemIcon"), text = cell("newShopItemText");
    if (!icon.empty() && !text.empty()) AddTile().showUnlockItem(cell("assetBundleIcon"), icon, Localized(text));
  }
}

}  // namespace corvane
