#include "engine/Templates.h"
#include "features/chat/ChatManager.h"
#include "features/chat/ChatNews.h"
#include "features/chat/ChatSettingsDialogController.h"

namespace corvane {

void RegisterChat() {
  FeatureManager::Add<ChatManager>();
  FeatureManager::Add<ChatNews>();
  engine::Templates::Register<ChatSettingsDialogController>("ChatSettingsDialog");
}

}  // namespace corvane
