#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "foundation/DateTime.h"
#include "net/XmlStream.h"

namespace corvane::realm {

class ChatCaller;
class Player;
class Players;

/// Rooms of the chat with what was last said in them. Each is there as soon as somebody comes or speaks.
class ChatRooms {
 public:
  /// What a room's history begins with: says it by `Tell`.
  using Opening = std::function<void(const std::string& room)>;
  ChatRooms(Players& players, std::string host, Opening opening);

  /// As the presence wishes: to which room, by which name, and with how much of the history.
  void Enter(ChatCaller& caller, const std::string& room, const XmlElement& presence);
  void Leave(const ChatCaller& caller, std::string_view room);
  void LeaveAll(const ChatCaller& caller);

  /// Everybody there hears it. False when the player is not there.
  bool Speak(const ChatCaller& caller, XmlElement message);
  /// An inhabitant says it, now or so long ago.
  void Tell(const std::string& room, const Player& inhabitant, const std::string& body, TimeSpan ago = {});
  /// Whether there is a player to hear what is said.
  bool HasListeners(std::string_view room) const;
  /// The inhabitants who belong there: those of the guild, or all.
  std::vector<Player*> InhabitantsOf(std::string_view room) const;
  std::string AddressOf(const Player& player) const;

 private:
  struct Line {
    DateTime time;
    std::string speaker;
    XmlElement message;
  };
  struct Room {
    std::map<std::string, ChatCaller*, std::less<>> occupants;  // by nickname
    std::deque<Line> history;

    void Keep(const auto& keep) { keep("history", history); }
  };
  struct AllRooms {
    std::map<std::string, Room, std::less<>> byName;
  };

  Room& Get(const std::string& room);
  void TellHistory(ChatCaller& caller, const std::string& name, const XmlElement* wish);
  void Keep(Room& room, const std::string& speaker, XmlElement message, TimeSpan ago);

  Players& players_;
  const std::string host_;
  const Opening opening_;
  std::map<std::string, Room, std::less<>>& rooms_;
};

}  // namespace corvane::realm
