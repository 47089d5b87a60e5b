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

/// What was said in a room before anybody came: some talk, and news of every kind that is told there. Sets `talk`,
/// which `NextLine` needs.
void TellHistory(ChatRooms& rooms, const std::string& room, bool isGerman, std::size_t& talk);

/// What an inhabitant says next, as the chat carries it; empty where only players speak. Without a room it is an answer
/// for one player alone. The sentences follow each other in a fixed order; `talk` counts them.
std::string NextLine(const Player& speaker, std::string_view room, bool isGerman, std::size_t& talk);

}  // namespace corvane::realm
