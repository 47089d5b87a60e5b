/*
 * Shows the guild's members and, for officers, tabs for join requests and for managing members.
 * Opening the screen shows the data already held and then asks for a reload; the change event
 * brings the screen up to date. The refresh button is disabled while a reload runs, and this state
 * also tells whether a request to open the management tab has to wait.
 */
#include "features/guilds/ViewGuildMembersScreenController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildActions.h"
#include "features/guilds/GuildMainScreenController.h"
#include "features/guilds/GuildMembersManageScrollViewController.h"
#include "features/guilds/GuildRequestsScrollViewController.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void ViewGuildMembersScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("guildNameText", guildNameText_);
  bind("memberCountText", memberCountText_);
  bind("refreshButton", refreshButton_);
  bind("tabGroup", tabGroup_);
  bind("membersScrollViewController", membersScrollViewController_);
  bind("requestsScrollViewController", requestsScrollViewController_);
  bind("membersManageScrollViewController", membersManageScrollViewController_);
  ExpectTabs(tabGroup_, {{"members", &membersScrollViewController_->Object()},
                         {"requests", &requestsScrollViewController_->Object()},
                         {"manage", &membersManageScrollViewController_->Object()}});
}

void ViewGuildMembersScreenController::OnCreated() {
  refreshButton_->onClick.Add([this] { OnRefreshMembersButtonClicked(); });
  // Requests and management are brought up to date when their tab is selected. Manual refreshing
  // is offered on the members tab alone.
  tabGroup_->onSelected.Add([this](TabButton& tab) {
    if (tab.tabData == "requests") requestsScrollViewController_->Refresh();
    if (tab.tabData == "manage") membersManageScrollViewController_->Open();
    SafeSetActive(refreshButton_, tab.tabData == "members");
  });
  // Returns to the members in either case, but reloads the guild only if something was saved.
  membersManageScrollViewController_->onDone = [this](bool hasSaved) {
    if (hasSaved) OnRefreshMembersButtonClicked();
    tabGroup_->setSelectedByData("members");
  };
  Listen<RemoveGuildRequestsEvent>([this](const auto&) { ShowMembers(); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) {
    // Refresh copes with a missing guild, so it can run before the check that closes the screen.
    Refresh();
    CloseWithoutGuild(*this);
  });
}

void ViewGuildMembersScreenController::BeginScreen() {
  Refresh();
  OnRefreshMembersButtonClicked();
}

void ViewGuildMembersScreenController::OnRefreshMembersButtonClicked() {
  // Enabled again by the callback whether or not the reload succeeded, so that the player can
  // retry.
  refreshButton_->SetInteractable(false);
  LocalPlayer().Get<AccountGuild>().reloadGuildInformation(
      Bound(this, [this](bool) { refreshButton_->SetInteractable(true); }));
}

void ViewGuildMembersScreenController::ShowManagement() {
  // A disabled button means that a reload is running. The wish is then remembered and fulfilled by
  // the next Refresh, when the officer rights are read again.
  if (refreshButton_->Interactable())
    tabGroup_->setSelectedByData("manage");
  else
    showsManagementAfterRefresh_ = true;
}

void ViewGuildMembersScreenController::Refresh() {
  const bool manages = LocalPlayer().Get<AccountGuild>().HasGuildOfficerPriviledges();
  // Players without officer rights don't see the tabs, so they are also put back on the members
  // below; otherwise someone who loses the rights could be stuck on a tab they can't leave.
  SafeSetActive(tabGroup_, manages);
  ShowMembers();
  // The exchange stands before the check of rights so that the wish is used up even if it is
  // refused, and can't switch tabs at some later refresh.
  if (std::exchange(showsManagementAfterRefresh_, false) && manages)
    tabGroup_->setSelectedByData("manage");
  else if (!manages)
    tabGroup_->setSelectedByData("members");
}

void ViewGuildMembersScreenController::ShowMembers() {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  if (!guild) return;
  NullSafeSetText(guildNameText_, AsTyped(guild->name));
  NullSafeSetTextFromLoc(memberCountText_, "guild_members_num_members",
                         {static_cast<int>(guild->members.size()), guild->maxMembers});
  membersScrollViewController_->SetMembers(guild->members);
}

}  // namespace corvane
