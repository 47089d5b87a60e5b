#pragma once

#include <vector>

#include "foundation/QxGukey.h"
#include "protocol/mine.h"

namespace corvane::realm {

class Player;

// Regions that come and go with the time. The map is brought up to date before the client gets it as a whole, which is
// when these tell nothing; whoever opens new parts of the story calls them, too.
enum class Tell : bool { No, Yes };

/// As many rifts as the player's level has places for.
void SendRifts(Player& player, Tell tell = Tell::Yes);
/// The mine, once the story has come to it.
void SendMine(Player& player, Tell tell = Tell::Yes);

/// The node of the player's mine, which the map only holds as a text.
struct Mine {
  QxWorldMap_ServerMineNode node;
};
/// Once that has changed.
void WriteMine(Player& player);

/// Whether one of these heroes and airships explores, raids or defends the mine.
bool AnyBusy(Player& player, const std::vector<QxGukey>& ids);

/// Equipment and jewels, with those that are set in it. Nothing that somebody wears.
void Sell(Player& player, std::vector<QxGukey> items);

/// A new part of the story, of which nothing is done yet. The client is not told.
QxWorldMap_ServerStoryRegion& OpenStoryRegion(Player& player, const std::string& key);

/// A task that begins now.
QxWorldMap_TimedTask Lasting(double seconds, std::vector<QxGukey> participants = {});

/// Puts the temples, dungeons and hero events that are open now on the player's map, and takes the others off.
void UpdateTimedRegions(Player& player);
/// The client gets the whole map anew, with the regions that are open now.
void SendMap(Player& player);

}  // namespace corvane::realm
