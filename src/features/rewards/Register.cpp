#include "engine/Templates.h"
#include "features/notifications/NotificationsHandler.h"
#include "features/rewards/ExampleRewards.h"
#include "features/rewards/ItemRewardDialog.h"
#include "features/rewards/LevelUpDialogs.h"
#include "features/rewards/RewardItemPanel.h"
#include "features/rewards/RewardItemVis.h"
#include "protocol/account.h"
#include "protocol/guild.h"
#include "ui/screens/Examples.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

/// Opens it when the map has time for it.
template <class Dialog, class Message>
void Open(const char* dialogKey) {
  NotificationsHandler::On<Message>([dialogKey](const std::shared_ptr<const Message>& message) {
    ScreenDirector::Director().PushDialogWithKey(dialogKey, [message](Dialog& dialog) { dialog.Init(*message); });
  });
}

}  // namespace

void RegisterRewards() {
  engine::Templates::Register<ItemRewardDialog>("ItemRewardDialog");
  engine::Templates::Register<RewardInfoPopUpDialogController>("RewardInfo");
  engine::Templates::Register<VIPLevelUpDialogController>("VIPLevelUP");
  engine::Templates::Register<GuildLevelUpDialogController>("GuildLevelUp");
  Open<VIPLevelUpDialogController, QxAccount_AccountVIPLevelUpMessage>("VIPLevelUP");
  Open<VIPLevelUpDialogController, QxAccount_CorvaneRaidVIPLevelUpMessage>("VIPLevelUP");
  Open<GuildLevelUpDialogController, QxGuild_LevelUpMessage>("GuildLevelUp");

  Examples::Add([](ItemRewardDialog& dialog) { dialog.show(ExampleRewards(), ItemRewardDialogStyle::NeverFloaty); });
  Examples::Add([](RewardInfoPopUpDialogController& dialog) { dialog.SetInfo("knight_fire", -1, 1); });
  Examples::Add([](VIPLevelUpDialogController& dialog) {
    QxAccount_AccountVIPLevelUpMessage levelUp;
    levelUp.newVIPLevel = 3;
    levelUp.addedAirships = 1;
    levelUp.rewards = ExampleRewards();
    dialog.Init(levelUp);
  });
  Examples::Add([](GuildLevelUpDialogController& dialog) {
    QxGuild_LevelUpMessage levelUp;
    levelUp.newGuildXp = 1000000;
    levelUp.rewards = ExampleRewards();
    dialog.Init(levelUp);
  });
}

}  // namespace corvane
