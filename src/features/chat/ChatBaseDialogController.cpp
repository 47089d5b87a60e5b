#include "features/chat/ChatBaseDialogController.h"

#include "account/ClientAccountData.h"
#include "battleview/replays/ReplayDialogs.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "engine/Templates.h"
#include "features/chat/ChatBox.h"
#include "features/chat/ChatInfoDialogs.h"
#include "features/chat/ChatJson.h"
#include "features/chat/events.h"
#include "foundation/Logger.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

ScreenDirector& Screens() { return ScreenDirector::Director(); }

/// Shows the hero as it was at the time of the message.
void ShowNewHero(const ChatChannelMessage& message) {
  const auto hero = ChatSpecialEvent::CharacterFromSpecialEventData(message.SpecialEventData());
  Screens().PushDialogWithKey("CharacterSummaryDialog", [hero](IHeroSummary& dialog) { dialog.SetCharacter(hero); });
}

/// Shows the hero's current state.
void ShowHero(const ChatChannelMessage& message) {
  const auto hero = ChatSpecialEvent::CharacterFromSpecialEventData(message.SpecialEventData());
  const std::string id = message.SpecialEventData().GetOr(CHATJSON_ITEMGUKEY, "");
  Screens().PushDialogWithKey("CharacterSummaryDialog", [=, owner = message.SenderGukey()](IHeroSummary& dialog) {
    dialog.SetCharacter(hero);
    if (QxGukey::IsGukey(id)) dialog.RequestCharacterUpdate(owner, QxGukey(id));
  });
}

void ShowEquipment(const ChatChannelMessage& message) {
  const auto piece = ChatSpecialEvent::EquipmentFromSpecialEventData(message.SpecialEventData());
  Screens().PushDialogWithKey("ItemInfo", [piece](ChatItemInfoDialog& dialog) { dialog.SetEquipment(piece); });
}

void ShowReplay(const ChatChannelMessage& message) {
  if (BaseMissionVisualizer::GetCurrentVisualizer())
    return BasicDialogPresenter::PresentDefaultBasicCloseDialog(
        {.title = "refusal_title", .message = "replays_unavailableincombat_message"});
  const QxGukey id(message.SpecialEventData().Get<std::string>(CHATJSON_REPLAY_GUKEY));
  Screens().PushDialogWithKey("ReplayViewShareDialog", [id](ReplayViewShareDialog& dialog) { dialog.SetReplayID(id); });
}

void JoinDungeon(const ChatChannelMessage& message) {
  EventManager::Fire(CoopInvitationAccepted(message.SenderGukey()));
}

void ShowTemple(const ChatChannelMessage&) {
  if (engine::Templates::Has("GuildTempleRewards")) Screens().PushDialogWithKey("GuildTempleRewards");
}

void ShowPlayer(const ChatChannelMessage& message) {
  ChatBaseDialogController::ShowPlayerInfoPopup(message.SenderGukey());
}

using enum ChatSpecialEvent::SpecialEventType;
/// Special events and what a tap on them opens. Other messages open the sender's profile.
constexpr std::pair<ChatSpecialEvent::SpecialEventType, void (*)(const ChatChannelMessage&)> taps[] = {
    {EquipmentMax, ShowEquipment},
    {Summoning, ShowNewHero},
    {Summoning_HeroGroup, ShowNewHero},
    {Evolution, ShowHero},
    {Ascension, ShowHero},
    {HeroMax, ShowHero},
    {RankUp, ShowHero},
    {GuildConquestThreshold, ShowTemple},
    {GuildConquestMaxReached, ShowTemple},
    {ShareReplay, ShowReplay},
    {ArenaReplay, ShowReplay},
    {MultiplayerInvite, JoinDungeon},
    {GuildLeveledUp, [](const ChatChannelMessage&) {}},
};

void OnTapped(const ChatChannelMessage& message) {
  for (const auto& [type, show] : taps)
    if (message.Is(type)) {
      Logger::Guard([&] { show(message); }, Logger::LocalOnly);  // data from other players can be invalid
      return;
    }
  ShowPlayer(message);
}

}  // namespace

void ChatBaseDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("chatBox", chatBox_);
}

void ChatBaseDialogController::OnCreated() {
  ScreenDialogController::OnCreated();
  chatBox_->onTapped = OnTapped;
}

void ChatBaseDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  chatBox_->Follow(currentlySelectedChannel);
}

void ChatBaseDialogController::ShowPlayerInfoPopup(const QxGukey& player) {
  if (player.IsEmpty()) return;  // messages from the server have no sender
  Screens().PushDialogWithKey("PlayerInfo",
                              [player](IPlayerInfo& dialog) { dialog.SetPlayerGukey(player.ToString()); });
}

}  // namespace corvane
