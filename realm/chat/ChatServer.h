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

/// The chat server with rooms and direct messages, which the inhabitants use, too. Only for the loop's thread, except
/// for the constructor.
class ChatServer {
 public:
  ChatServer(Loop& loop, Players& players, const std::string& address, std::uint16_t port);
  void Open() { door_.Open(); }
  void HangUp() { door_.SeeAllOut(); }

  /// Adds a fault for the next data from clients, including logins. The fault's class is ignored.
  void Disturb(Fault fault) { faults_.push_back(std::move(fault)); }
  /// The offered login methods. Only DIGEST-MD5 works.
  std::string mechanisms = "DIGEST-MD5";
  /// Returns the latest data from clients, unchanged.
  const std::string& Heard() const { return heard_; }
  ChatRooms& Rooms() { return rooms_; }

  // --- for the connections ---
  const std::string& Host() const { return host_; }
  Players& GetPlayers() { return players_; }
  void Remember(std::string_view said);
  void Take(const std::shared_ptr<ChatCaller>& caller, const XmlElement& stanza);
  void Forget(ChatCaller& caller);

 private:
  struct Talk {
    std::map<std::string, std::size_t> next;
  };

  bool GoesWrong(const std::shared_ptr<ChatCaller>& caller, const XmlElement& stanza);
  void Handle(ChatCaller& caller, const XmlElement& stanza);
  void TakeQuery(ChatCaller& caller, const XmlElement& query);
  void TakePresence(ChatCaller& caller, const XmlElement& presence);
  void TakeMessage(ChatCaller& caller, XmlElement message);
  void Bind(ChatCaller& caller, std::string_view resource);
  /// Returns the members of the player's guild, who are informed when the player comes and goes.
  std::vector<std::shared_ptr<Player>> MatesOf(const Player& player) const;
  void TellMates(ChatCaller& caller, bool isThere);
  /// Lets an inhabitant speak later, unless another one does so earlier.
  void SpeakLater(const std::string& room, double seconds);

  Loop& loop_;
  Players& players_;
  const std::string host_;
  std::string heard_;
  std::list<Fault> faults_;
  std::map<const Player*, ChatCaller*> callers_;     // players who are online
  std::map<std::string, double, std::less<>> next_;  // time of the next message in a room
  std::map<std::string, std::size_t>& talk_;         // number of the next sentence in a room, or for a player
  ChatRooms rooms_;
  Door door_;
};

}  // namespace corvane::realm
