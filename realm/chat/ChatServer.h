#pragma once

#include <list>
#include <map>
#include <string>
#include <vector>

#include "realm/chat/ChatRooms.h"
#include "realm/game/Fault.h"
#include "realm/game/Players.h"
#include "realm/web/Door.h"

namespace corvane::realm {

class Loop;

/// Where players talk: in rooms and with each other. The inhabitants do so, too. On the loop only, but for making it.
class ChatServer {
 public:
  ChatServer(Loop& loop, Players& players, const std::string& address, std::uint16_t port);
  void Open() { door_.Open(); }
  void HangUp() { door_.SeeAllOut(); }

  /// What shall go wrong with what clients say next, their logins included. It has no class here.
  void Disturb(Fault fault) { faults_.push_back(std::move(fault)); }
  /// The logins that are offered. Only DIGEST-MD5 leads anywhere.
  std::string mechanisms = "DIGEST-MD5";
  /// The last of what clients have said, as it came.
  const std::string& Heard() const { return heard_; }
  ChatRooms& Rooms() { return rooms_; }

  // --- for the streams ---
  const std::string& Host() const { return host_; }
  Players& GetPlayers() { return players_; }
  void Remember(std::string_view said);
  void Take(const std::shared_ptr<ChatCaller>& caller, const XmlElement& stanza);
  void Forget(ChatCaller& caller);

 private:
  bool GoesWrong(const std::shared_ptr<ChatCaller>& caller, const XmlElement& stanza);
  void Handle(ChatCaller& caller, const XmlElement& stanza);
  void TakeQuery(ChatCaller& caller, const XmlElement& query);
  void TakePresence(ChatCaller& caller, const XmlElement& presence);
  void TakeMessage(ChatCaller& caller, XmlElement message);
  void Bind(ChatCaller& caller, std::string_view resource);
  /// The player's guild, who see each other come and go.
  std::vector<std::shared_ptr<Player>> MatesOf(const Player& player) const;
  void TellMates(ChatCaller& caller, bool isThere);
  /// One of the inhabitants will say something there, unless somebody does sooner.
  void SpeakLater(const std::string& room, double seconds);

  Loop& loop_;
  Players& players_;
  const std::string host_;
  std::string heard_;
  std::list<Fault> faults_;
  std::map<const Player*, ChatCaller*> callers_;          // who is there
  std::map<std::string, double, std::less<>> next_;       // when somebody says something in a room
  std::map<std::string, std::size_t, std::less<>> talk_;  // which sentence comes next in a room, or for a player
  ChatRooms rooms_;
  Door door_;
};

}  // namespace corvane::realm
