#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/festivals/EventActions.h"
#include "features/guilds/GuildConquestViews.h"
#include "features/guilds/GuildContributeController.h"
#include "features/guilds/GuildCreateDialogController.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/guilds/GuildMainScreenController.h"
#include "features/guilds/GuildManageDialogController.h"
#include "features/guilds/GuildMembersPreviewDialogController.h"
#include "features/guilds/GuildRequestsScrollViewController.h"
#include "features/guilds/GuildSearchDialogController.h"
#include "features/guilds/PlainGuildDialogs.h"
#include "features/guilds/ViewGuildContributionScreenController.h"
#include "features/guilds/ViewGuildLeaderboardScreenController.h"
#include "features/guilds/ViewGuildMembersScreenController.h"
#include "features/guilds/ViewGuildProfileScreenController.h"
#include "features/rewards/RewardItemPanel.h"
#include "features/store/OfferTexts.h"
#include "features/store/StoreManager.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "services/LocalNotificationsManager.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/Examples.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

void GoToGuild(const EventActions::Action& action) {
  ScreenDirector& director = ScreenDirector::Director();
  if (!LocalPlayer().Get<AccountGuild>().HasGuild()) return director.PushDialogWithKey("GuildSearch", action.onDone);
  if (action.subData == "conquest") return director.PushDialogWithKey("GuildTempleRewards", action.onDone);
  director.ReplaceCurrentScreenWithKey("GuildMain", [action] {
    if (action.subData == "contribute")
      ScreenDirector::Director().PushScreenWithKey("GuildContributeScreen", action.onDone);
  });
}

/// Reminds the player when contributions are available again.
void RemindOfContribution(const Reminders& remind) {
  if (!LocalPlayer().Get<AccountGuild>().HasGuild()) return;
  const auto& store = LocalPlayer().Get<StoreManager>();
  const std::string offerIDs = GameData::Current().gameDefs.GetOr("guild_contribution_notif_offer_ids", "");
  for (const std::string_view id : Split(offerIDs, ',')) {
    const QxStore_OfferItem* offer = store.GetStoreOfferForOfferID(id, true);
    if (!offer || !store.IsLimitedOffer(id) || store.GetRedeemsRemainingForLimitedOffer(id) > 0) continue;
    const TimeSpan wait = offer->refreshType == QxStore_OfferRefreshType::none
                              ? store.GetTimeRemainingForLimitedOffer(id)
                              : GetTimeUntilNextOfferRefresh(offer->refreshType);
    remind.At(ClientTime::CurrentTime() + wait, "notif_guild_contribution");
  }
}

}  // namespace

void RegisterGuilds() {
  LocalNotificationsManager::Add({"guildContributionReady", RemindOfContribution});
  using engine::Templates;
  Templates::Register<GuildSearchDialogController>("GuildSearch");
  Templates::Register<GuildMembersPreviewDialogController>("GuildMembersPreview");
  Templates::Register<GuildCreateDialogController>("GuildCreate");
  Templates::Register<GuildMainScreenController>("GuildMain");
  Templates::Register<JoinGuildScreenDialogController>("JoinGuild");
  Templates::Register<GuildSettingsAndCreateScreenController>("GuildSettings");
  Templates::Register<GuildContributeRewardDialogController>("GuildContributeReward");
  Templates::Register<ViewGuildMembersScreenController>("GuildMembersScreen");
  Templates::Register<ViewGuildProfileScreenController>("GuildInfo");
  Templates::Register<GuildManageDialogController>("GuildManage");
  Templates::Register<ViewGuildContributionScreenController>("GuildContributeScreen");
  Templates::Register<ViewGuildLeaderboardScreenController>("GuildLeaderboards");
  Templates::Register<ViewGuildTempleLeaderboardDialog>("GuildTempleRewards");
  Templates::Components<GuildContributeController, GuildContributionCountControl, GuildInfoPanel, GuildInfoVis,
                        GuildRequestsCountControl>();
  EventActions::Add("corvane", GoToGuild);
  Examples::Add([](GuildContributeRewardDialogController& dialog) {
    const std::string gift = "offer_guild_xp_contribution_gold_";
    BasicDialogContent{.title = gift + "title", .message = gift + "text"}.FillIn(dialog);
    QxCurrency_Pair medals;
    medals.currencyKey = "guild_currency";
    medals.currencyAmount = 20;
    for (const auto& panel : {dialog.reward1, dialog.reward2})
      panel->setItem(std::make_shared<CurrencyItem>(medals), false);
  });
  Examples::Add([](GuildMembersPreviewDialogController& dialog) {
    QxGuildMembership member;
    member.playerID = LocalPlayer().KesplayerGukey().ToString();
    member.grade = convertToString(QxGuild_Grade::owner);
    dialog.SetMembers("Paper Boats", {member});
  });
}

}  // namespace corvane
