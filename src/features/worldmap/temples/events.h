#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "features/raids/events.h"
#include "foundation/EventManager.h"

namespace corvane {

/// Groups of temples and dungeons. Each has its own place on the board.
enum class TempleType : std::int32_t { ElementalTemple, EquipmentDungeon, LostDungeon, None };
std::string GetTitle(TempleType type);
/// Returns the regions of the group in the order of the table.
std::vector<std::string> GetRegionKeys(TempleType type);

/// Fired when the player has unlocked regions.
struct TempleUnlockedMessage : EventManagerEvent {
  explicit TempleUnlockedMessage(std::vector<std::string> templeKeys) : templeKeys(std::move(templeKeys)) {}
  std::vector<std::string> templeKeys;
};

/// Opens the screen of a group. With a node, also opens its launch screen.
void OpenTemples(TempleType type, const std::string& regionKey = {}, const std::string& nodeKey = {});
/// Also opens the raids.
void OpenTempleRaids(TempleType type, ViewRaidsEvent::StartAction startAction = ViewRaidsEvent::StartAction::None);

/// Lets the open screen continue to the launch screen of a node.
struct ShowAndPlayTempleMessage : EventManagerEvent {
  ShowAndPlayTempleMessage(std::string regionKey, std::string nodeKey)
      : regionKey(std::move(regionKey)), nodeKey(std::move(nodeKey)) {}
  std::string regionKey, nodeKey;
};

}  // namespace corvane
