/*
 * Shows which guild members have opened a co-op room, judging by the guild's chat. A filter on the
 * chat room keeps the messages about rooms apart, ToldByChat turns them into at most one
 * invitation per leader, and Join merges these with the items on display. Refresh runs this chain
 * every ten seconds and when a matching message arrives. A click on a cell's button goes to
 * CoopGame::JoinFromInvite.
 */
#include "features/coop/CoopDungeonInvitesView.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/chat/ChatJson.h"
#include "features/chat/ChatManager.h"
#include "features/chat/events.h"
#include "features/coop/CoopGame.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using Type = ChatSpecialEvent::SpecialEventType;

/// A separate list of the guild's room, so that other messages do not push out invitations.
constexpr const char* filterKey = "coop_dungeon_invites_only";

/// How to combine the previous list with the one from the chat.
enum class JoinStyle : std::int32_t { NONE, AUTHORITATIVE, UNION, INTERSECT };

IChatRoom* GuildRoom() {
  return Session::Current().HasLocalPlayer()
             ? LocalPlayer().Get<ChatManager>().GetChatRoomForChatChannel(ChatChannel::Guild)
             : nullptr;
}

bool IsAboutRooms(const ChatMessage& message) {
  return message.Is(Type::MultiplayerInvite) || message.Is(Type::MultiplayerRoomStatus);
}

// Both callbacks must apply the same test: the first judges one message, the second prunes a whole
// list.
void KeepInvitations() {
  if (IChatRoom* room = GuildRoom())
    room->AddOptionalFilter(
        filterKey, [](IChatRoom::Messages&, const ChatChannelMessage& message) { return IsAboutRooms(message); },
        [](IChatRoom::Messages& messages) {
          std::erase_if(messages, [](const auto& message) { return !IsAboutRooms(*message); });
        });
}

/// Only the newest message of each leader counts: an invitation, or a note that somebody has joined.
std::vector<CoopInvitation> ToldByChat() {
  std::vector<CoopInvitation> invitations;
  const IChatRoom* room = GuildRoom();
  const IChatRoom::Messages* messages = room ? room->GetChatMessagesFromOptionalFilter(filterKey, true) : nullptr;
  if (!messages) return invitations;
  for (const auto& message : *messages) {
    if (!IsAboutRooms(*message)) continue;
    // Each message replaces what the same sender said before, so the list has to run from old to
    // new. If A invites and then reports that somebody has joined, the first message adds A and
    // the second removes A without a new entry.
    std::erase_if(invitations, [&](const auto& one) { return one.leader == message->SenderGukey(); });
    if (!message->Is(Type::MultiplayerInvite) || !message->IsMessageRecent("coop_dungeon_invite_expire_minutes"))
      continue;
    const std::int32_t floor = message->SpecialEventData().GetOr(CHATJSON_COOP_DIFFICULTY, 0);
    invitations.push_back(
        {message->SenderGukey(), floor > 0 ? std::to_string(floor) : std::string("?"), message->UTCTimeStamp()});
  }
  return invitations;
}

std::vector<CoopInvitation> Join(std::vector<CoopInvitation> before, std::vector<CoopInvitation> told) {
  const auto isIn = [](const std::vector<CoopInvitation>& all) {
    return
        [&all](const CoopInvitation& one) { return std::ranges::count(all, one.leader, &CoopInvitation::leader) > 0; };
  };
  // With A and B on display and B and C told by the chat, AUTHORITATIVE gives B and C, UNION gives
  // A, B and C, and INTERSECT gives B. Where both lists have a leader, UNION and INTERSECT take
  // the chat's entry. A missing setting counts as 0, which keeps the displayed list.
  switch (JoinStyle(GameData::Current().gameDefs.GetOr("coop_dungeon_invite_view_listener_join_style_chat", 0))) {
    case JoinStyle::AUTHORITATIVE:
      return told;
    case JoinStyle::UNION:
      std::erase_if(before, isIn(told));
      before.insert(before.end(), told.begin(), told.end());
      return before;
    case JoinStyle::INTERSECT:
      std::erase_if(told, std::not_fn(isIn(before)));
      return told;
    default:
      return before;
  }
}

}  // namespace

// --- cells ---

void CoopDungeonScrollViewContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("infoPanel", infoPanel_);
  bind("floor", floor_);
  bind("timestamp", timestamp_);
  bind("enterRoomButton", enterRoomButton_);
}

void CoopDungeonScrollViewContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  // Reads leader_ at the time of the click, so one handler serves whichever invitation the cell
  // shows then.
  enterRoomButton_->onClick.Add([this] { CoopGame::JoinFromInvite(leader_, true); });
}

void CoopDungeonScrollViewContentCell::Init(const CoopInvitation& invitation) {
  // A repeated call with the same leader leaves the panel alone and updates just the button, floor
  // and age.
  if (std::exchange(leader_, invitation.leader) != invitation.leader)
    infoPanel_->setPlayer(leader_.ToString(), false, true);
  SafeSetActive(enterRoomButton_, leader_ != LocalPlayer().KesplayerGukey());
  NullSafeSetTextFromLoc(floor_, "coop_dungeon_floor_x", {invitation.floor});
  NullSafeSetText(timestamp_, TimeTools::GetStringForPastTime(ClientTime::CurrentTime() - invitation.time));
}

// --- list ---

void CoopDungeonInvitesView::Bind(engine::Binding& bind) {
  bind.List("controller", controller_).Cells<CoopDungeonScrollViewContentCell>(this);
}

void CoopDungeonInvitesView::OnCreated() {
  KeepInvitations();
  Listen<ChatConnected>([](const auto&) { KeepInvitations(); });  // the guild's room may have been replaced
  Listen<ChatMessageReceived>([this](const ChatMessageReceived& event) {
    if (event.message->Channel() == ChatChannel::Guild && IsAboutRooms(*event.message)) Refresh();
  });
}

void CoopDungeonInvitesView::OnEnabled() { Run(KeepRefreshing()); }

void CoopDungeonInvitesView::OnDestroying() {
  if (IChatRoom* room = GuildRoom()) room->RemoveOptionalFilter(filterKey);
}

engine::Routine CoopDungeonInvitesView::KeepRefreshing() {
  constexpr double interval = 10;
  while (true) {
    // Ages and expiry depend on the clock, so the list is rebuilt even when no message arrives.
    Refresh();
    co_await engine::RealSeconds(interval);
  }
}

void CoopDungeonInvitesView::Refresh() {
  if (undead_) return;
  // Once the region is inactive, this call empties the list and sets the flag that makes later
  // calls return at once. The list stays empty even if a region becomes active again.
  undead_ = !CoopRegion::IsActive();
  RefreshItems(*controller_, undead_ ? std::vector<CoopInvitation>() : Join(Items(), ToldByChat()));
}

}  // namespace corvane
