#include "realm/chat/ChatRooms.h"

#include <algorithm>

#include "foundation/NumberText.h"
#include "net/XmppSession.h"
#include "realm/chat/ChatCaller.h"
#include "realm/game/Players.h"

namespace corvane::realm {
namespace {

constexpr std::size_t mostLines = 50;

XmlElement Presence(const std::string& from, const std::string& speaker, bool isOwn = false, bool isThere = true) {
  XmlElement user{"x", std::string(xmpp::RoomUsers)};
  user.children = {{"item", {}, {{"jid", speaker}, {"role", isThere ? "participant" : "none"}}}};
  if (isOwn) user.children.push_back({"status", {}, {{"code", "110"}}});
  XmlElement presence{"presence", {}, {{"from", from}}, {}, {std::move(user)}};
  if (!isThere) presence.Put("type", "unavailable");
  return presence;
}

}  // namespace

ChatRooms::ChatRooms(Players& players, std::string host, Opening opening)
    : players_(players), host_(std::move(host)), opening_(std::move(opening)), rooms_(players.Of<AllRooms>().byName) {
  // In rooms without recent messages, the inhabitants start a new conversation.
  std::erase_if(rooms_, [](const auto& room) {
    const std::deque<Line>& history = room.second.history;
    return history.empty() || Now() - history.back().time > TimeSpan::FromDays(3);
  });
}

ChatRooms::Room& ChatRooms::Get(const std::string& room) {
  const auto [entry, isNew] = rooms_.try_emplace(room);
  if (isNew) opening_(room);
  return entry->second;
}

std::string ChatRooms::AddressOf(const Player& player) const { return player.id.ToString() + "@" + host_; }

void ChatRooms::Enter(ChatCaller& caller, const std::string& name, const XmlElement& presence) {
  const std::string nickname(presence.Attribute("to").substr(name.size() + 1));
  const std::string_view id = XmppStanza::UserOf(name);
  const QxGuild* guild = QxGukey::IsGukey(id) ? players_.guilds.Find(QxGukey(id)) : nullptr;
  if (guild && guild->guildID != caller.player->guild) return caller.Refuse(presence, "registration-required");
  Room& room = Get(name);
  const auto other = room.occupants.find(nickname);
  if (other != room.occupants.end() && other->second->player != caller.player)
    return caller.Refuse(presence, "conflict");

  std::erase_if(room.occupants, [&](const auto& occupant) { return occupant.second == &caller; });
  for (const Player* its : InhabitantsOf(name))
    caller.Send(Presence(name + "/" + its->account.accountName, AddressOf(*its)));
  for (const auto& [nick, occupant] : room.occupants) caller.Send(Presence(name + "/" + nick, occupant->address));
  room.occupants[nickname] = &caller;
  for (const auto& [nick, occupant] : room.occupants)
    occupant->Send(Presence(name + "/" + nickname, caller.address, occupant == &caller));
  const XmlElement* wish = presence.Find("x", xmpp::Rooms);
  TellHistory(caller, name, wish ? wish->Find("history") : nullptr);
  caller.Send({"message", {}, {{"from", name}, {"type", "groupchat"}}, {}, {{"subject"}}});
}

void ChatRooms::TellHistory(ChatCaller& caller, const std::string& name, const XmlElement* wish) {
  const std::string_view since = wish ? wish->Attribute("since") : "";
  const DateTime first = since.empty() ? DateTime() : xmpp::FromStamp(since);
  const std::size_t most = ParseInteger<std::size_t>(wish ? wish->Attribute("maxstanzas") : "").value_or(mostLines);
  const std::deque<Line>& history = rooms_.find(name)->second.history;
  for (std::size_t i = history.size() - std::min(most, history.size()); i < history.size(); ++i) {
    if (history[i].time < first) continue;
    const XmlElement speaker{"address", {}, {{"type", "ofrom"}, {"jid", history[i].speaker}}};
    const std::string stamp = xmpp::ToStamp(history[i].time);
    XmlElement told = history[i].message;
    told.children.push_back({"delay", std::string(xmpp::Delay), {{"from", name}, {"stamp", stamp}}});
    told.children.push_back({"addresses", std::string(xmpp::Addresses), {}, {}, {speaker}});
    caller.Send(told);
  }
}

void ChatRooms::Leave(const ChatCaller& caller, std::string_view name) {
  const auto entry = rooms_.find(name);
  if (entry == rooms_.end()) return;
  auto& occupants = entry->second.occupants;
  const auto its = std::ranges::find(occupants, &caller, [](const auto& occupant) { return occupant.second; });
  if (its == occupants.end()) return;
  const std::string from = entry->first + "/" + its->first;
  for (const auto& [nick, occupant] : occupants)
    occupant->Send(Presence(from, caller.address, occupant == &caller, false));
  occupants.erase(its);
}

void ChatRooms::LeaveAll(const ChatCaller& caller) {
  for (const auto& [name, room] : rooms_) Leave(caller, name);
}

bool ChatRooms::Speak(const ChatCaller& caller, XmlElement message) {
  const auto entry = rooms_.find(message.Attribute("to"));
  if (entry == rooms_.end()) return false;
  Room& room = entry->second;
  const auto its = std::ranges::find(room.occupants, &caller, [](const auto& occupant) { return occupant.second; });
  if (its == room.occupants.end()) return false;
  message.Put("from", entry->first + "/" + its->first);
  Keep(room, caller.address, std::move(message), {});
  return true;
}

void ChatRooms::Tell(const std::string& name, const Player& inhabitant, const std::string& body, TimeSpan ago) {
  XmlElement message{"message",
                     {},
                     {{"type", "groupchat"}, {"from", name + "/" + inhabitant.account.accountName}},
                     {},
                     {{"body", {}, {}, body}}};
  Keep(Get(name), AddressOf(inhabitant), std::move(message), ago);
}

void ChatRooms::Keep(Room& room, const std::string& speaker, XmlElement message, TimeSpan ago) {
  // Clients cannot set the time and sender of a message.
  std::erase_if(message.children, [](const XmlElement& child) { return child.name != "body"; });
  std::erase_if(message.attributes, [](const auto& attribute) { return attribute.first == "to"; });
  if (message.children.empty()) return;
  for (const auto& [nick, occupant] : room.occupants) occupant->Send(message);
  if (room.history.size() == mostLines) room.history.pop_front();
  room.history.push_back({Now() - ago, speaker, std::move(message)});
}

bool ChatRooms::HasListeners(std::string_view name) const {
  const auto room = rooms_.find(name);
  return room != rooms_.end() && !room->second.occupants.empty();
}

std::vector<Player*> ChatRooms::InhabitantsOf(std::string_view name) const {
  std::vector<Player*> all = players_.Inhabitants();
  const std::string_view guild = XmppStanza::UserOf(name);
  if (QxGukey::IsGukey(guild)) std::erase_if(all, [&](const Player* its) { return its->guild != QxGukey(guild); });
  return all;
}

}  // namespace corvane::realm
