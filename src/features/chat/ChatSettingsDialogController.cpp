#include "features/chat/ChatSettingsDialogController.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/chat/ChatManager.h"
#include "features/profile/ProfileScreenDialogController.h"
#include "foundation/LocalizationService.h"
#include "foundation/Localized.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

ChatManager& Chat() { return LocalPlayer().Get<ChatManager>(); }

}  // namespace

void ChatSettingsDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("SelectedChatLanguage", SelectedChatLanguage_);
  bind("SelectedChatChannel", SelectedChatChannel_);
  bind("previousChannel", previousChannel_);
  bind("nextChannel", nextChannel_);
  bind.Action("OnNextChatLanguage", [this] { OnChatLanguageChanged(true); });
  bind.Action("OnPreviousChatLanguage", [this] { OnChatLanguageChanged(false); });
  bind.Action("OnNextChannel", [this] { OnChannelChanged(true); });
  bind.Action("OnPreviousChannel", [this] { OnChannelChanged(false); });
  bind.Action("OnBlockListClicked", [] { ScreenDirector::Director().PushDialogWithKey("BlockList"); });
}

void ChatSettingsDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  selectedRegion_ = initialSelectedRegion_ = Chat().SelectedChatRegion();
  selectedChannel_ = initialSelectedChannel_ = Chat().SelectedGlobalChannelIndex();
  ConfigureLabels();
}

void ChatSettingsDialogController::ConfigureLabels() {
  const LocaleInfo* region = Services::Get<LocalizationService>().GetLocaleInfo(selectedRegion_);
  NullSafeSetText(SelectedChatLanguage_, region ? region->displayName : selectedRegion_);
  for (const auto& button : {previousChannel_, nextChannel_})
    button->SetInteractable(Chat().AvailableChatChannelsForRegion(selectedRegion_) > 0);
  // There is no number before the first room is joined.
  NullSafeSetText(SelectedChatChannel_,
                  selectedChannel_ > 0 ? std::to_string(selectedChannel_) : Localized("chat_default_chat_channel"));
}

void ChatSettingsDialogController::OnChatLanguageChanged(bool forward) {
  selectedRegion_ = forward ? ProfileScreenDialogController::GetNextLocaleForCurrentLocale(selectedRegion_)
                            : ProfileScreenDialogController::GetPreviousLocaleForCurrentLocale(selectedRegion_);
  selectedChannel_ = 0;
  ConfigureLabels();
}

void ChatSettingsDialogController::OnChannelChanged(bool forward) {
  const std::int32_t last = Chat().AvailableChatChannelsForRegion(selectedRegion_);
  selectedChannel_ += forward ? 1 : -1;
  if (selectedChannel_ > last) selectedChannel_ = 0;
  if (selectedChannel_ < 0) selectedChannel_ = last;
  ConfigureLabels();
}

void ChatSettingsDialogController::DialogDidConfirm() {
  if (selectedRegion_ != initialSelectedRegion_ || selectedChannel_ != initialSelectedChannel_) {
    Chat().SetSelectedChatRegion(selectedRegion_);
    Chat().SetSelectedGlobalChannelIndex(selectedChannel_);
    Chat().RejoinGlobalChatDueToSettingsChange();
  }
  ScreenDialogController::DialogDidConfirm();
}

}  // namespace corvane
