#include "features/corvaneraids/CorvaneRaidRegionController.h"

#include <algorithm>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "engine/Driver.h"
#include "features/corvaneraids/CorvaneRaidBossSelectView.h"
#include "features/corvaneraids/CorvaneRaidManager.h"
#include "foundation/TextTools.h"
#include "net/CommsManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

bool HasBountyCores() {
  return std::ranges::any_of(QxCorvaneRaid_BountyCoreQuality_Names, [](const auto& quality) {
    return LocalPlayer().currency.getCurrency("raid_bounty_" + LowerCase(quality.second) + "_core") > 0;
  });
}

}  // namespace

void CorvaneRaidRegionController::Bind(engine::Binding& bind) {
  using engine::Need;
  RiftUnlockController::Bind(bind);
  bind("redDot", redDot_, Need::Optional);
  bind("readyIndicator", readyIndicator_, Need::Optional);
  bind("completeToolTip", completeToolTip_, Need::Optional);
}

void CorvaneRaidRegionController::OnCreated() {
  RiftUnlockController::OnCreated();
  SafeSetActive(redDot_, false);
  Listen<CorvaneRaidManager::Updated>([this](const auto&) { Check(); });
  Keep(CommsManager::Instance().AddServerMessageListener<QxCorvaneRaid_RaidBountyActionsAvailableMessage>(
      [this](const auto& message) {
        if (message.success) SafeSetActive(redDot_, message.actionsAvailable);
      }));
  focus_ = engine::Driver::Current().OnFocus([this](bool) { Check(); });
}

void CorvaneRaidRegionController::OnEnabled() {
  RiftUnlockController::OnEnabled();
  Check();
}

void CorvaneRaidRegionController::Check() {
  const auto& raids = LocalPlayer().Get<CorvaneRaidManager>();
  CommsManager::Instance().SendServerMessage(QxCorvaneRaid_GetRaidBountyActionsAvailable());
  SafeSetActive(readyIndicator_, HasBountyCores() && raids.CanSummonMoreBounties() && IsUnlocked());
  SafeSetActive(completeToolTip_, raids.HasATaskReadyToClaim());
}

void CorvaneRaidRegionController::OnClick() {
  if (!IsUnlocked()) return RiftUnlockController::OnClick();
  if (!LocalPlayer().Get<AccountGuild>().HasGuild()) return ScreenDirector::Director().PushDialogWithKey("GuildSearch");
  if (!CorvaneRaidBossSelectView::IsClosed()) RiftUnlockController::OnClick();
}

}  // namespace corvane
