#include "features/profile/DevNotesDialogController.h"

#include "account/ClientAccountData.h"
#include "engine/device/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "foundation/Localized.h"
#include "gamedata/DevNotesManager.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void DevNotesDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("messageText", messageText_);
  bind("forumButton", forumButton_);
}

void DevNotesDialogController::OnCreated() {
  forumButton_->onClick.Add([] { engine::Device::OpenURL(Localized("devnotes_forum_url")); });
}

void DevNotesDialogController::BeginScreen() {
  auto* notes = Services::Find<DevNotesManager>();
  if (!notes) return;
  notes->OnView();
  EventManager::Fire(ClientAccountData::Updated());  // updates the badges for unread news
  NullSafeSetText(messageText_, notes->devNotesText);
}

}  // namespace corvane
