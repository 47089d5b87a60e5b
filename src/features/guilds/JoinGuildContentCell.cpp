#include "features/guilds/JoinGuildContentCell.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildActions.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/guilds/GuildMembersPreviewDialogController.h"
#include "gamedata/GuildLookups.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void JoinGuildContentCell::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScrollViewContentCell::Bind(bind);
  bind("guildName", guildName_);
  bind("joinButton", joinButton_);
  bind("joinButtonLabel", joinButtonLabel_, Optional);
  bind("guildLevelText", guildLevelText_);
  bind("bannerImage", bannerImage_, Optional);
  bind("guildMotto", guildMotto_, Optional);
  bind("guildNumMembers", guildNumMembers_);
  bind("openStatusText", openStatusText_);
  bind.Action("ShowMembers", [this] { ShowMembers(); });
}

void JoinGuildContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  joinButton_->onClick.Add([this] { Join(); });
}

void JoinGuildContentCell::SetGuild(const QxGuild& guild) {
  guild_ = guild;
  NullSafeSetText(guildName_, AsTyped(guild.name));
  NullSafeSetText(guildMotto_, AsTyped(guild.motto));
  NullSafeSetTextFromLoc(openStatusText_, guild.open ? "guild_search_guild_open" : "guild_search_guild_closed");
  const bool isFull = guild.maxMembers > 0 && guild.memberCount >= guild.maxMembers;
  const bool isAsked = LocalPlayer().Get<AccountGuild>().askedGuilds.contains(guild.guildID.ToString());
  NullSafeSetTextFromLoc(joinButtonLabel_, isFull       ? "guild_search_guild_full_label"
                                           : guild.open ? "guild_search_guild_open_label"
                                           : isAsked    ? "guild_search_guild_asked_label"
                                                        : "guild_search_guild_closed_label");
  joinButton_->SetInteractable(!isFull && (guild.open || !isAsked));
  NullSafeSetTextFromLoc(guildLevelText_, "guild_join_level", {GuildLevelForXP(guild.xp)});
  NullSafeSetTextFromLoc(guildNumMembers_, "guild_join_num_members", {guild.memberCount, guild.maxMembers});
  ShowGuildEmblem(bannerImage_, guild.emblemID);
}

void JoinGuildContentCell::Join() {
  const std::string id = guild_.guildID.ToString();
  if (guild_.open) return GuildActions::Join(id);
  GuildActions::AskToJoin(id, Bound(this, [this] { SetGuild(guild_); }));
}

void JoinGuildContentCell::ShowMembers() {
  ScreenDirector::Director().PushDialogWithKey(
      "GuildMembersPreview", [name = guild_.name, members = guild_.members](
                                 GuildMembersPreviewDialogController& dialog) { dialog.SetMembers(name, members); });
}

}  // namespace corvane
