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

/// "GuildMembersScreen": the members of the player's guild. Leaders and officers also have tabs for requests to join
/// and for managing members.
class ViewGuildMembersScreenController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  /// Selects the tab for managing members as soon as the guild is loaded.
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
