#pragma once

#include <set>
#include <string>

namespace corvane {
class GameData;
class QxItem_HeroItem;
}  // namespace corvane

namespace corvane::realm {

/// All heroes that the player ever had. Ascended heroes have their own names.
struct Collection {
  std::set<std::string> known, unseen;

  /// Call this when a hero arrives or ascends.
  void Add(const GameData& data, const QxItem_HeroItem& hero);
};

}  // namespace corvane::realm
