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

/// The chat rooms and their latest messages. Rooms are created when somebody enters or speaks.
class ChatRooms {
 public:
  /// Fills the history of a new room by calling `Tell`.
  using Opening = std::function<void(const std::string& room)>;
  ChatRooms(Players& players, std::string host, Opening opening);

  /// Joins a room. The presence contains the nickname and the requested length of the history.
  void Enter(ChatCaller& caller, const std::string& room, const XmlElement& presence);
  void Leave(const ChatCaller& caller, std::string_view room);
  void LeaveAll(const ChatCaller& caller);

  /// Sends the message to everybody in the room. Returns false if the player is not there.
  bool Speak(const ChatCaller& caller, XmlElement message);
  /// Adds a message of an inhabitant, now or in the past.
  void Tell(const std::string& room, const Player& inhabitant, const std::string& body, TimeSpan ago = {});
  /// Returns true if a player is in the room.
  bool HasListeners(std::string_view room) const;
  /// Returns the inhabitants who use this room: those of the guild, or all.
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
