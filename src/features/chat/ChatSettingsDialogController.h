#pragma once

#include <string>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

/// "ChatSettingsDialog": the choice of a global room by language and number.
class ChatSettingsDialogController final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void DialogDidConfirm() override;

 private:
  void ConfigureLabels();
  void OnChatLanguageChanged(bool forward);
  void OnChannelChanged(bool forward);

  engine::Ref<engine::Text> SelectedChatLanguage_, SelectedChatChannel_;
  engine::Ref<engine::Button> previousChannel_, nextChannel_;
  std::string initialSelectedRegion_, selectedRegion_;
  std::int32_t initialSelectedChannel_ = 0, selectedChannel_ = 0;
};

}  // namespace corvane
