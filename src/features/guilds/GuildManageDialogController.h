#pragma once

#include <string>

#include "protocol/guild.h"
#include "ui/screens/BasicDialogController.h"

namespace engine {
class Image;
class Toggle;
}  // namespace engine

namespace corvane {

/// "GuildManage": leaders and officers edit the guild's texts. Leaders can also change its emblem, and its name for a
/// fee.
class GuildManageDialogController : public BasicDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  /// Saves the changes. The dialog closes after the server has accepted them.
  void DialogDidConfirm() override;

 private:
  void OnGuildInfoChanged();
  void RefreshConfirmButtons();
  void OnUndeadConfirmButtonClicked();
  void Save();
  void RequestUpdate();
  void ChooseEmblem();
  void SaveEmblem(const std::string& emblemID);
  /// Used by templates that save each text separately.
  template <class Request>
  void SaveText(const engine::Ref<engine::InputField>& input, std::string Request::*sent, std::string QxGuild::*kept,
                const std::string& texts);

  engine::Ref<engine::Button> UndeadConfirmButton_, changeEmblemButton_;
  engine::Ref<engine::Text> UndeadConfirmButtonText_, guildNameText_, guildNameInfoText_;
  engine::Ref<engine::InputField> guildNameInput_, guildMottoInput_, guildAnnouncementInput_;
  engine::Ref<engine::Image> emblemImage_;
  engine::Ref<engine::Toggle> AutoJoinToggle_;
  QxGuild shown_;  // the values first shown in the fields, to detect changes by the player
};

}  // namespace corvane
