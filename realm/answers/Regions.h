#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/QxGukey.h"
#include "protocol/mine.h"

namespace corvane {
class QxItem_EquipmentItem;
}

namespace corvane::realm {

class Player;

// Regions with limited time. Before a login sends the complete map, they are updated with `Tell::No`. The functions are
// also called when new parts of the story open.
enum class Tell : bool { No, Yes };

/// Adds rifts until all places for the player's level are used.
void SendRifts(Player& player, Tell tell = Tell::Yes);
/// Adds the mine if the story has unlocked it.
void SendMine(Player& player, Tell tell = Tell::Yes);

/// The node of the player's mine, which the map only contains as JSON text.
struct Mine {
  QxWorldMap_ServerMineNode node;
  DateTime attack = {};  ///< when rivals take it from the player
};
/// Writes the mine to the map. Call it after every change.
void WriteMine(Player& player);

/// Returns true if one of these heroes and airships is exploring, raiding, in a co-op dungeon or defending the mine.
bool AnyBusy(Player& player, const std::vector<QxGukey>& ids);

/// Sells equipment and jewels, including jewels in sockets. Throws Refusal if one is in use.
void Sell(Player& player, std::vector<QxGukey> items);

/// Returns true for pieces that are never destroyed when they are replaced.
bool IsPrecious(const QxItem_EquipmentItem& piece);
/// Returns the rank that a hero needs to wear the piece.
std::int32_t RankOf(const QxItem_EquipmentItem& piece);
/// Returns the strength of a piece of equipment with its jewels, as the client calculates it.
float PowerScoreOf(const Player& player, const QxItem_EquipmentItem& piece);

/// Adds a new region of the story without informing the client.
QxWorldMap_ServerStoryRegion& OpenStoryRegion(Player& player, const std::string& key);

/// Returns true if the player has won this battle of the story at least once.
bool HasWon(const Player& player, std::string_view node);

/// Returns a task that starts now.
QxWorldMap_TimedTask Lasting(double seconds, std::vector<QxGukey> participants = {});

/// Adds the temples, dungeons and hero events that are open now to the player's map and removes the others.
void UpdateTimedRegions(Player& player);
/// Sends the complete map with the regions that are open now.
void SendMap(Player& player);

}  // namespace corvane::realm
