#pragma once

#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
class Image;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

/// "GuildInfo": description of the player's guild, with buttons to edit, leave or disband it.
class ViewGuildProfileScreenController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override { OnGuildInfoChanged(); }

 private:
  void OnGuildInfoChanged();
  void OnLeaveClicked();
  void OnDisbandClicked();

  engine::Ref<engine::Text> guildNameText_, guildLevelText_, guildXpText_, guildMottoText_, guildAnnouncementText_,
      guildMembersValueText_;
  engine::Ref<engine::Slider> guildXpSlider_;
  engine::Ref<engine::Image> emblemImage_;
  engine::Ref<engine::Button> leaveGuildButton_, disbandGuildButton_, editGuildButton_;
};

}  // namespace corvane
