#pragma once

#include <string>
#include <string_view>

namespace corvane::realm {

class ChatRooms;
class Player;

/// Kept of each player: inhabitants answer in the language of the device.
struct Tongue {
  bool isGerman = false;
};

/// What was said in a room before anybody came: some talk, and news of every kind that is told there.
void TellHistory(ChatRooms& rooms, const std::string& room, bool isGerman);

/// What an inhabitant says next, as the chat carries it; empty where only players speak. Without a room it is an answer
/// for one player alone.
std::string NextLine(Player& speaker, std::string_view room, bool isGerman);

}  // namespace corvane::realm
