#include "realm/chat/ChatServer.h"

#include <algorithm>

#include "foundation/Clock.h"
#include "net/XmppSession.h"
#include "realm/chat/ChatCaller.h"
#include "realm/chat/Talk.h"
#include "realm/web/Loop.h"

namespace corvane::realm {
namespace {

constexpr std::size_t mostHeard = 256 << 10;
constexpr double secondsToAnswer = 4, secondsOfSilence = 90;

/// Returns true if the inhabitants speak German in this room. The room's name decides, or in a guild the players in it.
bool IsGerman(const Players& players, std::string_view room) {
  const std::string_view guild = XmppStanza::UserOf(room);
  if (!QxGukey::IsGukey(guild)) return room.starts_with("global-de");
  return std::ranges::any_of(players, [id = QxGukey(guild)](const auto& entry) {
    const Player& player = *entry.second;
    return player.guild == id && player.Of<Tongue>().isGerman;
  });
}

}  // namespace

ChatServer::ChatServer(Loop& loop, Players& players, const std::string& address, std::uint16_t port)
    : loop_(loop),
      players_(players),
      host_(address),
      talk_(players.Of<Talk>().next),
      rooms_(players, address,
             [this](const std::string& room) { TellHistory(rooms_, room, IsGerman(players_, room), talk_[room]); }),
      door_(loop, address, port, [this](Door& door, Socket socket) {
        return std::make_shared<ChatCaller>(*this, door, std::move(socket));
      }) {}

void ChatServer::Remember(std::string_view said) {
  heard_.append(said);
  if (heard_.size() > mostHeard) heard_.erase(0, mostHeard / 2);
}

void ChatServer::Take(const std::shared_ptr<ChatCaller>& caller, const XmlElement& stanza) {
  if (faults_.empty() || !GoesWrong(caller, stanza)) Handle(*caller, stanza);
}

bool ChatServer::GoesWrong(const std::shared_ptr<ChatCaller>& caller, const XmlElement& stanza) {
  const Fault fault = faults_.front();
  if (fault.times != Fault::Always && --faults_.front().times == 0) faults_.pop_front();
  if (fault.kind == Fault::Kind::Refuse) caller->Refuse(stanza, fault.reason);
  if (fault.kind == Fault::Kind::Garble) caller->Say("<<");
  if (fault.kind == Fault::Kind::HangUp) caller->SeeOut();
  if (fault.kind == Fault::Kind::Delay) loop_.After(fault.seconds, [this, caller, stanza] { Handle(*caller, stanza); });
  return fault.kind != Fault::Kind::Push;  // the chat has no messages that could be pushed
}

void ChatServer::Handle(ChatCaller& caller, const XmlElement& stanza) {
  if (!caller.player) return caller.LogIn(stanza);
  if (stanza.name == "iq") return TakeQuery(caller, stanza);
  if (caller.address.empty()) return;
  if (stanza.name == "presence") TakePresence(caller, stanza);
  if (stanza.name == "message") TakeMessage(caller, stanza);
}

void ChatServer::Forget(ChatCaller& caller) {
  rooms_.LeaveAll(caller);
  const auto its = callers_.find(caller.player.get());
  if (its == callers_.end() || its->second != &caller) return;
  callers_.erase(its);
  TellMates(caller, false);
}

void ChatServer::TakeQuery(ChatCaller& caller, const XmlElement& query) {
  XmlElement answer{"iq", {}, {{"type", "result"}, {"id", std::string(query.Attribute("id"))}}};
  if (const XmlElement* bind = query.Find("bind", xmpp::Binding)) {
    Bind(caller, bind->TextOf("resource"));
    answer.children = {{"bind", std::string(xmpp::Binding), {}, {}, {{"jid", {}, {}, caller.address}}}};
  } else if (query.Find("query", xmpp::Roster)) {
    XmlElement& roster = answer.children.emplace_back(XmlElement{"query", std::string(xmpp::Roster)});
    for (const auto& mate : MatesOf(*caller.player))
      roster.children.push_back({"item", {}, {{"jid", rooms_.AddressOf(*mate)}, {"subscription", "both"}}});
  } else if (!query.Find("ping", xmpp::Ping)) {
    return caller.Refuse(query, "service-unavailable");
  }
  caller.Send(answer);
}

void ChatServer::Bind(ChatCaller& caller, std::string_view resource) {
  caller.address = rooms_.AddressOf(*caller.player) + "/" + std::string(resource);
  ChatCaller* before = std::exchange(callers_[caller.player.get()], &caller);
  if (!before || before == &caller) return;
  before->Say("<stream:error><conflict xmlns='urn:ietf:params:xml:ns:xmpp-streams'/></stream:error></stream:stream>");
  before->SeeOut();
}

std::vector<std::shared_ptr<Player>> ChatServer::MatesOf(const Player& player) const {
  std::vector<std::shared_ptr<Player>> mates;
  if (const QxGuild* guild = players_.guilds.Find(player.guild))
    for (const QxGuildMembership& member : guild->members)
      if (auto its = players_.Find(member.playerID); its && its.get() != &player) mates.push_back(std::move(its));
  return mates;
}

void ChatServer::TellMates(ChatCaller& caller, bool isThere) {
  XmlElement presence{"presence", {}, {{"from", caller.address}}};
  if (!isThere) presence.Put("type", "unavailable");
  for (const auto& mate : MatesOf(*caller.player)) {
    const auto its = callers_.find(mate.get());
    if (its != callers_.end()) its->second->Send(presence);
    const bool isHome = its != callers_.end() || std::ranges::count(players_.Inhabitants(), mate.get()) > 0;
    if (isThere && isHome) caller.Send({"presence", {}, {{"from", rooms_.AddressOf(*mate) + "/client"}}});
  }
}

void ChatServer::TakePresence(ChatCaller& caller, const XmlElement& presence) {
  const std::string_view to = presence.Attribute("to");
  const bool isThere = presence.Attribute("type") != "unavailable";
  if (to.empty()) return TellMates(caller, isThere);
  const std::string room(XmppStanza::BareOf(to));
  if (!isThere) return rooms_.Leave(caller, room);
  if (to.size() <= room.size() + 1) return caller.Refuse(presence, "jid-malformed");
  rooms_.Enter(caller, room, presence);
  SpeakLater(room, secondsOfSilence);
}

void ChatServer::TakeMessage(ChatCaller& caller, XmlElement message) {
  const std::string to(message.Attribute("to"));
  if (message.Attribute("type") == "groupchat") {
    if (!rooms_.Speak(caller, message)) return caller.Refuse(message, "not-acceptable");
    return SpeakLater(to, secondsToAnswer);
  }
  message.Put("from", caller.address);
  const auto other = players_.Find(XmppStanza::UserOf(to));
  if (!other) return caller.Refuse(message, "item-not-found");
  if (const auto its = callers_.find(other.get()); its != callers_.end()) return its->second->Send(message);
  if (std::ranges::count(players_.Inhabitants(), other.get()) == 0)
    return caller.Refuse(message, "service-unavailable");
  loop_.After(secondsToAnswer, [this, other, asker = caller.player] {
    other->BeginSession({});
    const std::string line = NextLine(*other, "", asker->Of<Tongue>().isGerman, talk_[asker->id.ToString()]);
    const XmlElement answer{
        "message", {}, {{"from", rooms_.AddressOf(*other) + "/client"}}, {}, {{"body", {}, {}, line}}};
    if (const auto its = callers_.find(asker.get()); its != callers_.end()) its->second->Send(answer);
  });
}

void ChatServer::SpeakLater(const std::string& room, double seconds) {
  const std::vector<Player*> all = rooms_.InhabitantsOf(room);
  const double time = Clock::Seconds() + seconds;
  if (all.empty() || (next_.contains(room) && next_[room] <= time)) return;
  next_[room] = time;
  loop_.After(seconds, [this, room, time] {
    const auto next = next_.find(room);
    if (next == next_.end() || next->second != time) return;
    next_.erase(next);
    if (!rooms_.HasListeners(room)) return;
    const std::vector<Player*> speakers = rooms_.InhabitantsOf(room);
    if (speakers.empty()) return;
    Player& speaker = *speakers[speakers.front()->Draw(speakers.size())];
    const std::string line = NextLine(speaker, room, IsGerman(players_, room), talk_[room]);
    if (line.empty()) return;
    speaker.BeginSession({});
    rooms_.Tell(room, speaker, line);
    SpeakLater(room, secondsOfSilence);
  });
}

}  // namespace corvane::realm
