#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "features/raids/events.h"
#include "foundation/EventManager.h"

namespace corvane {

/// How temples and dungeons are grouped: each group has a place of its own on the board.
enum class TempleType : std::int32_t { ElementalTemple, EquipmentDungeon, LostDungeon, None };
std::string GetTitle(TempleType type);
/// The regions of the group, as the table of regions has them.
std::vector<std::string> GetRegionKeys(TempleType type);

/// Regions have opened to the player.
struct TempleUnlockedMessage : EventManagerEvent {
  explicit TempleUnlockedMessage(std::vector<std::string> templeKeys) : templeKeys(std::move(templeKeys)) {}
  std::vector<std::string> templeKeys;
};

/// Opens the screen of a group. With a node it goes on to the launch of that.
void OpenTemples(TempleType type, const std::string& regionKey = {}, const std::string& nodeKey = {});
/// The same, and the group's raids at once.
void OpenTempleRaids(TempleType type, ViewRaidsEvent::StartAction startAction = ViewRaidsEvent::StartAction::None);

/// Asks the open screen to go on to the launch of a node.
struct ShowAndPlayTempleMessage : EventManagerEvent {
  ShowAndPlayTempleMessage(std::string regionKey, std::string nodeKey)
      : regionKey(std::move(regionKey)), nodeKey(std::move(nodeKey)) {}
  std::string regionKey, nodeKey;
};

}  // namespace corvane
