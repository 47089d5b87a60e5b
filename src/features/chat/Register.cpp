/*
 * Makes the chat known to the rest of the program: its features, its dialogs by template name, and
 * the components that templates can contain. It also supplies sample content for two dialogs that
 * show nothing useful without a player or an item.
 */
#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "engine/Templates.h"
#include "features/chat/BlockListScreenController.h"
#include "features/chat/ChatBox.h"
#include "features/chat/ChatCoopDialogController.h"
#include "features/chat/ChatDialogController.h"
#include "features/chat/ChatInfoDialogs.h"
#include "features/chat/ChatManager.h"
#include "features/chat/ChatNews.h"
#include "features/chat/ChatSettingsDialogController.h"
#include "features/chat/ChatStrip.h"
#include "features/chat/IgnoreButton.h"
#include "ui/screens/Examples.h"

namespace corvane {

void RegisterChat() {
  using engine::Templates;
  // ChatNews, IgnoreButton and the mini HUD fetch this feature from the local player with Get, so
  // they depend on its being added here.
  FeatureManager::Add<ChatManager>();
  FeatureManager::Add<ChatNews>();
  // The names are the keys by which dialogs are opened. ChatMiniHUD pushes "Chat", so renaming it
  // here alone would break the tap on the strip.
  Templates::Register<ChatDialogController>("Chat");
  Templates::Register<ChatSettingsDialogController>("ChatSettingsDialog");
  Templates::Register<BlockListScreenController>("BlockList");
  Templates::Register<ChatPlayerInfoDialog>("PlayerInfo");
  Templates::Register<ChatItemInfoDialog>("ItemInfo");
  // Classes registered without a name of their own, being parts of templates and not dialogs to
  // open by key.
  Templates::Components<ChatBox, ChatCoopDialogController, ChatMiniHUD, ChatMostRecentMessageTextController,
                        ChatStickyMessageController, IgnoreButton>();

  Examples::Add([](ChatPlayerInfoDialog& dialog) {
    const auto& members = LocalPlayer().Get<AccountGuild>().guildmateSummaries();
    // Takes the first guildmate as the sample. Without a guild or other members the list is empty
    // and the dialog gets no player.
    if (!members.empty()) dialog.SetPlayerGukey(members.front().playerID);
  });
  Examples::Add([](ChatItemInfoDialog& dialog) {
    const auto piece = Equipment::FromEquipmentKey("power_helm", 6);
    // Fills two sockets of type Power, so the example shows jewels as well as the piece. This
    // happens before SetEquipment, so the dialog receives the finished piece.
    for (const char* jewel : {"triangle", "square"})
      piece->jewelSlots.push_back({QxEquipment_JewelType::Power, Jewel::FromJewelKey(jewel, 5)});
    dialog.SetEquipment(piece);
  });
}

}  // namespace corvane
