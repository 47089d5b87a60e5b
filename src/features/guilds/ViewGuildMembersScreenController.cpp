#include "features/guilds/ViewGuildMembersScreenController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildMainScreenController.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void ViewGuildMembersScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("guildNameText", guildNameText_);
  bind("memberCountText", memberCountText_);
  bind("refreshButton", refreshButton_);
  bind("membersScrollViewController", membersScrollViewController_);
}

void ViewGuildMembersScreenController::OnCreated() {
  refreshButton_->onClick.Add([this] { OnRefreshMembersButtonClicked(); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) { CloseWithoutGuild(*this); });
}

void ViewGuildMembersScreenController::BeginScreen() {
  Refresh();
  OnRefreshMembersButtonClicked();
}

void ViewGuildMembersScreenController::OnRefreshMembersButtonClicked() {
  refreshButton_->SetInteractable(false);
  LocalPlayer().Get<AccountGuild>().reloadGuildInformation(Bound(this, [this](bool success) {
    refreshButton_->SetInteractable(true);
    if (success) Refresh();
  }));
}

void ViewGuildMembersScreenController::Refresh() {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  if (!guild) return;
  NullSafeSetText(guildNameText_, AsTyped(guild->name));
  NullSafeSetTextFromLoc(memberCountText_, "guild_members_num_members",
                         {static_cast<int>(guild->members.size()), guild->maxMembers});
  membersScrollViewController_->SetMembers(guild->members);
}

}  // namespace corvane
