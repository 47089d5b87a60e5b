/*
 * Copies the unlock condition of a region out of its schedule row, then either lets `WorldMap`
 * judge it or turns it into a text for the player. The row is read once, in the constructor, while
 * `IsMet` asks again on each call.
 */
#include "features/worldmap/temples/TempleUnlock.h"

#include "account/ClientAccountData.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"

namespace corvane {

TempleUnlock::TempleUnlock(std::string_view regionKey) {
  const Row row = GameData::Current().regionSchedulesData[regionKey];
  // Without a row the defaults stay, so the region counts as inactive.
  if (!row) return;
  row.Read("active", isActive);
  row.Read("unlockKey", storyKey);
  row.Read("unlockDifficulty", difficulty);
  row.Read("unlockNode", node);
}

bool TempleUnlock::IsMet() const {
  return LocalPlayer().Get<WorldMap>().CheckUnlockForUnlockKeyDiff(storyKey, difficulty, node);
}

std::string TempleUnlock::LockedText() const {
  const Row story = GameData::Current().storyRegionData[storyKey];
  std::string place = Localized(story ? story.GetOr("title", "") : std::string());
  // It opens when the player can play this node, so the previous one must be won.
  if (node > 1) place += ' ' + std::to_string(node - 1);
  return Localized("worldmap_temple_defeat_to_unlock", {place});
}

}  // namespace corvane
