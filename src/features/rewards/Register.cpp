/*
 * Connects the reward features to the rest of the game at startup. RegisterRewards is the entry
 * point and runs RegisterCalendars first. Together they register dialog templates under string
 * keys, rows of the HUD, a daily reminder and example contents for the dialogs. The level-up
 * messages are tied to their dialogs here as well: an arriving message pushes the dialog by its
 * key, and the dialog's Init then receives the message. A key must be spelled the same wherever a
 * dialog is registered and opened.
 */
#include "account/ClientAccountData.h"
#include "account/ItemManager.h"
#include "engine/Templates.h"
#include "features/hud/HudRows.h"
#include "features/notifications/NotificationsHandler.h"
#include "features/rewards/CalendarDialogs.h"
#include "features/rewards/ExampleRewards.h"
#include "features/rewards/ItemRewardDialog.h"
#include "features/rewards/LevelUpDialogs.h"
#include "features/rewards/RewardItemPanel.h"
#include "features/rewards/RewardItemVis.h"
#include "features/rewards/TimedRewards.h"
#include "protocol/account.h"
#include "protocol/guild.h"
#include "services/LocalNotificationsManager.h"
#include "ui/screens/Examples.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

/// Opens the dialog when the map can show notifications.
template <class Dialog, class Message>
void Open(const char* dialogKey) {
  // The handler keeps the bare pointer to the key, so callers must pass text that lives as long as
  // the program, such as a literal.
  NotificationsHandler::On<Message>([dialogKey](const std::shared_ptr<const Message>& message) {
    // The captured shared pointer keeps the message alive until the dialog has been created and
    // Init has read it.
    ScreenDirector::Director().PushDialogWithKey(dialogKey, [message](Dialog& dialog) { dialog.Init(*message); });
  });
}

/// Reminds new players of the next reward in their calendar.
void RemindOfGift(const Reminders& remind) {
  constexpr auto newcomers = DailyLoginRewardsManager::CalendarTypes::NEWPLAYER;
  const auto& calendars = LocalPlayer().Get<DailyLoginRewardsManager>();
  const auto table = calendars.GetCurrentTable(newcomers);
  // The number of rewards already granted is also the zero-based index of the next one: after 3
  // grants, index 3 is the fourth reward. Once it equals the table's length, nothing is left to
  // announce.
  const std::int32_t next = calendars.GetNumGranted(newcomers);
  if (calendars.HasCompletedNewPlayerCalendar() || !table || next >= table->GetRewardsLength()) return;
  const CalendarRewardTableEntry& gift = table->getRewardByIndex(next);
  if (gift.rewardItems.empty()) return;
  // The text names just the first item, even if the gift holds several. A text key of the gift's
  // own takes precedence over the general one.
  const RewardItem& item = gift.rewardItems.front();
  remind.At(LocalNotificationsManager::NextDailyReset(),
            gift.notifString.empty() ? "notif_calendar_reward" : gift.notifString,
            {ItemManager::GetItemLocalizedName(item.rewardItemKey, -1, item.quantity), item.quantity});
}

void RegisterCalendars() {
  LocalNotificationsManager::Add({"calendarReward", RemindOfGift});
  FeatureManager::Add<DailyLoginRewardsManager>();
  engine::Templates::Register<DailyLoginRewardsScreenDialogController>("DailyLoginRewards");
  engine::Templates::Register<NewPlayerRewardsScreenDialogController>("NewPlayerRewards");
  engine::Templates::Register<LapsedPlayerRewardsScreenDialogController>("LapsedPlayerRewards");
  engine::Templates::Register<DailyLoginInfoDialogController>("DailyLoginItemInfo");
  // Looks the manager up on each call instead of keeping a reference, so every check of a row asks
  // the current local player. The rows copy this lambda, so they don't depend on this function's
  // locals.
  const auto calendars = []() -> const DailyLoginRewardsManager& {
    return LocalPlayer().Get<DailyLoginRewardsManager>();
  };
  // The value of opens has to be the key of a template registered above. This row disappears once
  // the new player's calendar is completed.
  HudRows::Add({.order = 20,
                .unlockedBy = "main_hud_new_login_unlock",
                .icon = "HudNewPlayerRewards",
                .text = "hud_new_player_rewards",
                .sprite = "atlas-hud/gift",
                .opens = "NewPlayerRewards",
                .isShown = [=] { return !calendars().HasCompletedNewPlayerCalendar(); }});
  HudRows::Add({.order = 21,
                .unlockedBy = "main_hud_lapsed_login_unlock",
                .icon = "HudLapsedPlayerRewards",
                .text = "hud_lapsed_player_rewards",
                .sprite = "atlas-hud/calendar",
                .opens = "LapsedPlayerRewards",
                .isShown = [=] { return calendars().HasActiveLapsedPlayerCalendar(); }});
  HudRows::Add({.order = 22,
                .unlockedBy = "main_hud_daily_login_unlock",
                .icon = "HudDailyLoginRewards",
                .text = "hud_daily_login_rewards",
                .sprite = "atlas-hud/calendar",
                .opens = "DailyLoginRewards",
                .isShown = [=] { return calendars().HasDailyLoginCalendar(); }});
  Examples::Add([](DailyLoginInfoDialogController& dialog) {
    dialog.SetInfo({.rewardItemKey = "mystical_scroll", .rewardDescription = "calendar_reward"}, 2);
  });
}

}  // namespace

void RegisterRewards() {
  RegisterCalendars();
  engine::Templates::Components<MainHudTimedRewardsController>();
  engine::Templates::Register<TimedRewardItemInfoController>("TimedRewardItemInfo");
  // Sets just the order and the icon. The other fields keep their defaults, so this row names no
  // dialog to open.
  HudRows::Add({.order = 30, .icon = "MainHudTimedRewardsController"});
  Examples::Add([](TimedRewardItemInfoController& dialog) {
    QxItem_ItemDefinition item;
    item.currencyKey = "energy";
    item.quantity = 10;
    dialog.SetItem(item, "timed_reward_description");
  });
  // Gets a template but no message handler here. Whoever pushes this dialog has to call show on
  // it.
  engine::Templates::Register<ItemRewardDialog>("ItemRewardDialog");
  engine::Templates::Register<RewardInfoPopUpDialogController>("RewardInfo");
  engine::Templates::Register<VIPLevelUpDialogController>("VIPLevelUP");
  engine::Templates::Register<GuildLevelUpDialogController>("GuildLevelUp");
  // Two message types share one template. The type of the message selects the matching Init
  // overload at compile time.
  Open<VIPLevelUpDialogController, QxAccount_AccountVIPLevelUpMessage>("VIPLevelUP");
  Open<VIPLevelUpDialogController, QxAccount_CorvaneRaidVIPLevelUpMessage>("VIPLevelUP");
  Open<GuildLevelUpDialogController, QxGuild_LevelUpMessage>("GuildLevelUp");

  Examples::Add([](ItemRewardDialog& dialog) { dialog.show(ExampleRewards(), ItemRewardDialogStyle::NeverFloaty); });
  // The star level -1 stands for "look it up by key", as in SetRewardByKey.
  Examples::Add([](RewardInfoPopUpDialogController& dialog) { dialog.SetInfo("knight_fire", -1, 1); });
  // Builds a message and passes it to Init, so the example takes the same path as a real level-up.
  Examples::Add([](VIPLevelUpDialogController& dialog) {
    QxAccount_AccountVIPLevelUpMessage levelUp;
    levelUp.newVIPLevel = 3;
    levelUp.addedAirships = 1;
    levelUp.rewards = ExampleRewards();
    dialog.Init(levelUp);
  });
  Examples::Add([](GuildLevelUpDialogController& dialog) {
    QxGuild_LevelUpMessage levelUp;
    // Experience, not a level: Init derives the level from it.
    levelUp.newGuildXp = 1000000;
    levelUp.rewards = ExampleRewards();
    dialog.Init(levelUp);
  });
}

}  // namespace corvane
