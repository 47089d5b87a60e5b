#pragma once

#include <string>
#include <string_view>

#include "foundation/Json.h"

namespace corvane::realm {

class Guilds;
class Player;

/// What somebody begins with: one JSON table, of which `realm/players/` has examples. Everything in it may be left out.
///
///   "name", "accountXp", "vipXp", "emblem", "airships", "capacity"
///   "developer": true                   can skip regions of the story and take territories in wars of guilds
///   "daysAgo": 1                        when the account was made; who comes back gets gifts
///   "guild": {"name": "Lamplighters", "grade": "officer"}
///   "currencies": {"energy": 60}    "perks": {"MaxEnergy": 60}    "buildings": {"barracks": 1}
///   "heroes": [{"key": "knight_fire", "stars": 4, "level": 30, "rank": 1, "rankXp": 200, "ascended": true,
///               "skills": 2, "reserve": true, "wears": "armor"}]     six pieces of that set
///   "equipment": [{"key": "hp_helm", "stars": 3, "level": 5, "rarity": "Rare", "wornBy": 0}]   a hero's place, from 0
///   "jewels": [{"type": "Power", "stars": 2, "level": 3}]
///   "storyRegions": [{"key": "story_1", "highestNode": 7, "completedDifficulties": ["story_diff01"]}]
///   "dungeons": [{"key": "coop_dungeon_1", "floors": 2}]    won with a partner
///   "quests": {"rewarded": ["first_steps"], "completed": ["light_lantern"]}
class NewPlayer {
 public:
  /// The built-in table when the text is empty. Throws when the text is no JSON object.
  explicit NewPlayer(const std::string& json = {});
  explicit NewPlayer(JsonObject table) : table_(std::move(table)) {}

  /// Throws when something in the table has no known name. The language, as "German", is that of a name to begin with.
  void Equip(Player& player, Guilds& guilds, std::string_view language = {}) const;

 private:
  JsonObject table_;
};

}  // namespace corvane::realm
