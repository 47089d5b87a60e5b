#pragma once

#include <string>
#include <string_view>

namespace corvane::realm {

class ChatRooms;
class Player;

/// The language in which inhabitants answer the player: the game's, or that of the device before the first login.
struct Tongue {
  bool isGerman = false;
  bool isOfGame = false;
};

/// Fills a new room with some talk and news of every kind. Sets `talk`, which `NextLine` needs.
void TellHistory(ChatRooms& rooms, const std::string& room, bool isGerman, std::size_t& talk);

/// Returns the next message of an inhabitant, or an empty text for rooms where only players speak. Without a room, it
/// is an answer to a direct message. Sentences have a fixed order; `talk` counts them.
std::string NextLine(const Player& speaker, std::string_view room, bool isGerman, std::size_t& talk);

}  // namespace corvane::realm
