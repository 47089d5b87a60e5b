#pragma once

#include "features/guilds/GuildMembersScrollViewController.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
}

namespace corvane {

/// "GuildMembersScreen": who belongs to the player's guild.
class ViewGuildMembersScreenController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void OnRefreshMembersButtonClicked();
  void Refresh();

  engine::Ref<GuildMembersScrollViewController> membersScrollViewController_;
  engine::Ref<engine::Button> refreshButton_;
  engine::Ref<engine::Text> guildNameText_, memberCountText_;
};

}  // namespace corvane
