#pragma once

#include <string>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Image;
class InputField;
class Text;
}  // namespace engine

namespace corvane {

/// "GuildCreate": creates a guild with a name, an emblem and texts, for a price.
class GuildCreateDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void ShowPrice();
  void SetEmblemID(const std::string& emblemID);
  void ChooseEmblem();
  void Create();
  void OnUndeadCreateButtonClicked();

  engine::Ref<engine::InputField> guildNameInput_, guildMottoInput_, guildAnnouncementInput_;
  engine::Ref<engine::Button> createGuildButton_, undeadCreateGuildButton_, changeEmblemButton_;
  engine::Ref<engine::Text> createGuildButtonText_, undeadCreateGuildButtonText_;
  engine::Ref<engine::Image> emblemImage_;
  std::string emblemID_;
};

}  // namespace corvane
