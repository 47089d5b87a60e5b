#pragma once

#include "features/guilds/GuildMembersScrollViewController.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
}

namespace corvane {

class GuildMembersManageScrollViewController;
class GuildRequestsScrollViewController;
class TabButtonGroup;

/// "GuildMembersScreen": who belongs to the player's guild. Its leader and officers also see who wants to, and choose
/// who may do what: they have tabs.
class ViewGuildMembersScreenController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  /// Goes on to the choice of grades, as soon as it is known who belongs to the guild.
  void ShowManagement();

 private:
  void OnRefreshMembersButtonClicked();
  void Refresh();
  void ShowMembers();

  engine::Ref<TabButtonGroup> tabGroup_;
  engine::Ref<GuildRequestsScrollViewController> requestsScrollViewController_;
  engine::Ref<GuildMembersManageScrollViewController> membersManageScrollViewController_;
  engine::Ref<GuildMembersScrollViewController> membersScrollViewController_;
  engine::Ref<engine::Button> refreshButton_;
  engine::Ref<engine::Text> guildNameText_, memberCountText_;
  bool showsManagementAfterRefresh_ = false;
};

}  // namespace corvane
