#pragma once

#include <string>
#include <vector>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Image;
class Slider;
class Text;
class Toggle;
}  // namespace engine

namespace corvane {

class GameLaunchData;

/// "Profile": the player's name, avatar and account, and the settings.
class ProfileScreenDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void DialogDidCancel() override;

  // Also used by links of events.
  static void OnEditPlayerNameSelected();
  static void OnRegisterEmailSelected();

  /// Return the next or previous language, wrapping around. An unknown locale is returned unchanged.
  static std::string GetNextLocaleForCurrentLocale(const std::string& currentLocale);
  static std::string GetPreviousLocaleForCurrentLocale(const std::string& currentLocale);

 private:
  void BindPages(engine::Binding& bind);
  void BindActions(engine::Binding& bind);
  void Refresh();
  void RefreshXP();
  void RefreshRenameButtons();
  void ShowSettings();
  void ShowEmailState();

  void OnEditAvatarSelected();
  void OnToggleUserID();
  void ShowUserID();
  void OnLanguageChanged(bool forward);
  void OnDevNotesClicked();
  static void OnUndeadPlayernameEditButtonClicked();

  // --- player ---
  engine::Ref<engine::Text> nameLabel_, levelText_, vipLevelText_, xpText_, userIDText_;
  engine::Ref<engine::Image> emblemImage_;
  engine::Ref<engine::Slider> xpSlider_;
  engine::Ref<engine::Button> nameEditButton_, vipLevelButton_, undeadNameEditButton_, editAvatarButton_;
  engine::Ref<engine::Text> nameEditButtonText_, undeadNameEditButtonText_;
  engine::Ref<engine::Button> registerEmailButton_, recoverAccountButton_;
  engine::Ref<engine::Text> registerEmailButtonText_, emailLabel_;

  // --- settings ---
  engine::Ref<engine::Toggle> actionCamToggle_, evolveDeselectToggle_, downloadingToggle_;
  engine::Ref<engine::Slider> musicSlider_, sfxSlider_;
  engine::Ref<engine::Text> languageText_, languageWarningText_, buildNumberText_;

  // --- web pages and news ---
  struct Page {
    engine::Ref<engine::Button> button;
    std::string GameLaunchData::*address;
  };
  std::vector<Page> pages_;
  engine::Ref<engine::Button> viewReplaysButton_;
  engine::Ref<engine::SceneObject> devNotesBadge_, helpBadge_;  // shown while there is unread news

  bool isShowingUserID_ = false;
  std::string changedLocale_;
};

}  // namespace corvane
