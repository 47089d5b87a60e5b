#include "features/guilds/GuildMembersPreviewDialogController.h"

#include "engine/ui/Text.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void GuildMembersPreviewDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("title", title_);
  bind("membersCountlabel", membersCountlabel_);
  bind("members", members_);
}

void GuildMembersPreviewDialogController::SetMembers(const std::string& guildName,
                                                     const std::vector<QxGuildMembership>& members) {
  NullSafeSetTextFromLoc(title_, "guildMainMembersPreview", {AsTyped(guildName)});
  NullSafeSetTextFromLoc(membersCountlabel_, "guild_members_previes_count", {static_cast<int>(members.size())});
  members_->SetMembers(members);
}

}  // namespace corvane
