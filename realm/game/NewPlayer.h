#pragma once

#include <string>
#include <string_view>

#include "foundation/Json.h"

namespace corvane::realm {

class Guilds;
class Player;

/// The account of a new player, as a JSON table. All entries are optional. `realm/players/` has examples.
///
///   "name", "accountXp", "vipXp", "emblem", "airships", "capacity"
///   "developer": true                   can skip regions of the story and take territories in guild wars
///   "daysAgo": 1                        age of the account; from 1 on, the first login brings a gift
///   "guild": {"name": "Lamplighters", "grade": "officer"}
///   "currencies": {"energy": 60}    "perks": {"MaxEnergy": 60}    "buildings": {"barracks": 1}
///   "heroes": [{"key": "knight_fire", "stars": 4, "level": 30, "rank": 1, "rankXp": 200, "ascended": true,
///               "skills": 2, "reserve": true, "wears": "armor"}]     six pieces of this set
///   "equipment": [{"key": "hp_helm", "stars": 3, "level": 5, "rarity": "Rare", "wornBy": 0}]   index of a hero
///   "jewels": [{"type": "Power", "stars": 2, "level": 3}]
///   "vouchers": [{"brings": "5000 soft_currency", "count": 2, "waitsFor": "festival_lanterns"},
///                {"boost": "MissionXPIncrease", "minutes": 60}]     gifts in the inbox
///   "storyRegions": [{"key": "story_1", "highestNode": 7, "completedDifficulties": ["story_diff01"]}]
///   "dungeons": [{"key": "coop_dungeon_1", "floors": 2}]    won with a partner
///   "quests": {"rewarded": ["first_steps"], "completed": ["light_lantern"]}
class NewPlayer {
 public:
  /// An empty text stands for the built-in table. Throws if the text is not a JSON object.
  explicit NewPlayer(const std::string& json = {});
  explicit NewPlayer(JsonObject table) : table_(std::move(table)) {}

  /// Applies the table to the player. `language`, such as "German", decides the initial name. Throws if the table
  /// contains unknown names.
  void Equip(Player& player, Guilds& guilds, std::string_view language = {}) const;

 private:
  JsonObject table_;
};

}  // namespace corvane::realm
