#pragma once

#include <string>

#include "protocol/guild.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// A guild that the player can join or ask to join.
class JoinGuildContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetGuild(const QxGuild& guild);

 private:
  void Join();
  void ShowMembers();

  engine::Ref<engine::Text> guildName_, joinButtonLabel_, guildLevelText_, guildMotto_, guildNumMembers_,
      openStatusText_;
  engine::Ref<engine::Button> joinButton_;
  engine::Ref<engine::Image> bannerImage_;
  QxGuild guild_;
};

}  // namespace corvane
