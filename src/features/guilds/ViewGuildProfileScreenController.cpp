/*
 * Presents the player's guild and offers the actions that fit the player's role. Opening the
 * screen and each change of the guild run the same update, which first sets the buttons and then,
 * if there is a guild, the texts, emblem and progress. Leaving and disbanding exclude each other:
 * a leader who is the last member can disband, others can leave. A leader with other members is
 * sent to the members screen to hand over the guild first.
 */
#include "features/guilds/ViewGuildProfileScreenController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildActions.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/guilds/GuildMainScreenController.h"
#include "features/guilds/ViewGuildMembersScreenController.h"
#include "protocol/EnumNames.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

// The account holds the grade as text, so it is compared with the name of the enumerator.
bool IsOwner() { return LocalPlayer().Get<AccountGuild>().guildGrade() == convertToString(QxGuild_Grade::owner); }

}  // namespace

void ViewGuildProfileScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("guildNameText", guildNameText_);
  bind("guildLevelText", guildLevelText_);
  bind("guildXpSlider", guildXpSlider_);
  bind("guildXpText", guildXpText_);
  bind("emblemImage", emblemImage_);
  bind("guildMottoText", guildMottoText_);
  bind("guildAnnouncementText", guildAnnouncementText_);
  bind("guildMembersValueText", guildMembersValueText_);
  bind("leaveGuildButton", leaveGuildButton_);
  bind("disbandGuildButton", disbandGuildButton_);
  bind("editGuildButton", editGuildButton_);
}

void ViewGuildProfileScreenController::OnCreated() {
  leaveGuildButton_->onClick.Add([this] { OnLeaveClicked(); });
  disbandGuildButton_->onClick.Add([this] { OnDisbandClicked(); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) {
    // The update handles a missing guild, so it may run before the check that closes the screen.
    OnGuildInfoChanged();
    CloseWithoutGuild(*this);
  });
}

void ViewGuildProfileScreenController::OnGuildInfoChanged() {
  const AccountGuild& own = LocalPlayer().Get<AccountGuild>();
  // HasGuild comes first so that the guild's data is read only when there is some. An owner in a
  // guild of one gets the disband button; with five members the same owner gets the leave button,
  // which leads to the dialog about a new leader.
  const bool isLast = own.HasGuild() && IsOwner() && own.guildData()->members.size() == 1;
  // The buttons are set before the return below, so that leaving and disbanding disappear when the
  // guild is gone.
  SafeSetActive(disbandGuildButton_, isLast);
  SafeSetActive(leaveGuildButton_, own.HasGuild() && !isLast);
  SafeSetActive(editGuildButton_, own.HasGuildOfficerPriviledges());
  const PlayerGuild* guild = own.guildData();
  if (!guild) return;
  const GuildProgress progress(guild->xp);
  guildXpSlider_->SetValue(progress.fraction);
  NullSafeSetText(guildNameText_, AsTyped(guild->name));
  NullSafeSetTextFromLoc(guildXpText_, "guild_profile_progress",
                         {progress.fraction * 100, progress.reached, progress.wanted});
  NullSafeSetTextFromLoc(guildLevelText_, "guild_profile_level", {progress.level});
  ShowGuildEmblem(emblemImage_, guild->emblemID);
  NullSafeSetText(guildMottoText_, AsTyped(guild->motto));
  NullSafeSetText(guildAnnouncementText_, AsTyped(guild->announcement));
  NullSafeSetTextFromLoc(guildMembersValueText_, "guild_profile_members_value",
                         {static_cast<std::int32_t>(guild->members.size()), guild->maxMembers});
}

void ViewGuildProfileScreenController::OnLeaveClicked() {
  // Only the owner goes on to the dialog; other members leave through the usual action.
  if (!IsOwner()) return GuildActions::Leave();
  // The leader must first choose a new one.
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "guild_owner_leave_title",
       .message = "guild_owner_leave_message",
       .onConfirmed =
           [] {
             // Runs on the members screen that replaces this one. ShowManagement can be called
             // while that screen is still reloading the guild, as it then waits for the new data.
             ScreenDirector::Director().ReplaceCurrentScreenWithKey(
                 "GuildMembersScreen", [](ViewGuildMembersScreenController& screen) { screen.ShowManagement(); });
           },
       .showsCancelButton = true});
}

void ViewGuildProfileScreenController::OnDisbandClicked() { GuildActions::Disband(); }

}  // namespace corvane
