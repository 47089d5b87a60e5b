#pragma once

#include "features/guilds/JoinGuildContentCell.h"
#include "protocol/guild.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/BasicDialogController.h"

namespace engine {
class Button;
class InputField;
class Text;
}  // namespace engine

namespace corvane {

class RewardItemPanel;

// Simpler dialogs that content can use in place of the standard ones.

/// "JoinGuild": suggested guilds, without a search.
class JoinGuildScreenDialogController : public ScreenDialogController, public ItemsOf<JoinGuildContentCell, QxGuild> {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

 private:
  void Show(JoinGuildContentCell& cell, const QxGuild& guild) override { cell.SetGuild(guild); }

  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<engine::Text> statusText_;
};

/// "GuildSettings": creates a guild with just a name, or disbands it.
class GuildSettingsAndCreateScreenController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void RefreshSaveButton();

  engine::Ref<engine::Text> TitleText;
  engine::Ref<engine::InputField> GuildNameInput;
  engine::Ref<engine::Button> SaveButton, DisbandGuildButton;
};

/// "GuildContributeReward": a message with two rewards for a contribution. Nothing opens it yet.
class GuildContributeRewardDialogController : public BasicDialogController {
 public:
  void Bind(engine::Binding& bind) override;

  engine::Ref<RewardItemPanel> reward1, reward2;
};

}  // namespace corvane
