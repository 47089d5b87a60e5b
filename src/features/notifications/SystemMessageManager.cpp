/*
 * Keeps the server's announcement in the languages it was sent in. An update replaces the stored
 * texts, fires an event for displays and may open a dialog. A second listener remembers the asset
 * bundle version that is compared with the stored one.
 */
#include "features/notifications/SystemMessageManager.h"

#include "engine/files/Preferences.h"
#include "features/notifications/events.h"
#include "foundation/LocalizationService.h"
#include "foundation/TextTools.h"
#include "net/CommsManager.h"
#include "protocol/systemmessage.h"
#include "session/BuildConfig.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {

void SystemMessageManager::LocalPlayerDidLogin() {
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxSystemMessage_UpdateMessage>(
      [this](const auto& message) { UpdateSystemMessages(message.localizedSystemMessages); }));
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxSystem_AssetBundleVersionChanged>(
      [this](const auto& message) { lastKnownAssetBundleVersion_ = message.assetBundleVersion; }));
}

void SystemMessageManager::UpdateSystemMessages(const std::vector<QxTextProperty>& byLocale) {
  // Has to be read before the map is cleared, to compare the old text with the new one.
  const std::string before = SystemMessageForCurrentLocale();
  localizedSystemMessages_.clear();
  for (const QxTextProperty& message : byLocale)
    localizedSystemMessages_[message.key] = ReplaceAll(message.value, "\\n", "\n");
  EventManager::Fire(StickyMessageChangedMessage());
  const std::string message = SystemMessageForCurrentLocale();
  // "A" to "B" is news. An empty text to "B" is not, so the first message after the start opens a
  // dialog only if the config value is true.
  const bool isNews = !before.empty() && !message.empty() && message != before;  // it changed during the game
  if (!isNews && !BuildConfig::GetBoolConfigValue("SYSTEM_MESSAGE_DIALOG")) return;
  BuildConfig::Set("SYSTEM_MESSAGE_DIALOG", false);  // the server repeats the message after a reconnect
  TellPlayer("system_message_title", message);
}

std::string SystemMessageManager::SystemMessageForCurrentLocale() const {
  for (const std::string& locale : {Services::Get<LocalizationService>().GetCurrentLocale(), std::string("en_us")}) {
    // An entry with an empty text counts as missing, so the loop goes on to English.
    const auto found = localizedSystemMessages_.find(locale);
    if (found != localizedSystemMessages_.end() && !found->second.empty()) return found->second;
  }
  return {};
}

bool SystemMessageManager::HasNewerContent() const {
  return engine::Preferences::GetInt("AssetBundleVersion") < lastKnownAssetBundleVersion_;
}

}  // namespace corvane
