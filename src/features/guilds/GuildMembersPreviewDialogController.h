#pragma once

#include "features/guilds/GuildMembersScrollViewController.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

/// "GuildMembersPreview": the members of a guild that the player could join.
class GuildMembersPreviewDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void SetMembers(const std::string& guildName, const std::vector<QxGuildMembership>& members);

 private:
  engine::Ref<GuildMembersScrollViewController> members_;
  engine::Ref<engine::Text> title_, membersCountlabel_;
};

}  // namespace corvane
