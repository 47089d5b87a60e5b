#pragma once

#include <memory>

#include "foundation/EventManager.h"

namespace corvane {

class Character;
class Equipment;
class Jewel;
enum class QxEquipment_JewelType : std::uint8_t;

// The parts of the screen "Equipment" communicate through these events, so that they need not know each other.

/// Fired when equipment or jewels have changed.
struct RefreshEquipmentScreenEvent : EventManagerEvent {};
/// Fired when a hero has equipped a piece.
struct EquipmentEquippedEvent : EventManagerEvent {};
/// Fired when heroes have unequipped pieces.
struct EquipmentUnequippedEvent : EventManagerEvent {};

/// Fired when a piece with many stars reaches its maximum level. The chat announces it.
struct EquipmentMaxLevelEvent : EventManagerEvent {
  explicit EquipmentMaxLevelEvent(std::shared_ptr<Equipment> piece) : piece(std::move(piece)) {}
  std::shared_ptr<Equipment> piece;
};

struct ShowItemInfoViewEvent : EventManagerEvent {
  ShowItemInfoViewEvent(bool equipped, std::shared_ptr<Character> character, std::shared_ptr<Equipment> item)
      : equipped(equipped), character(std::move(character)), item(std::move(item)) {}
  bool equipped;  ///< by `character`, which otherwise can be null
  std::shared_ptr<Character> character;
  std::shared_ptr<Equipment> item;
};
struct ShowJewelInfoViewEvent : EventManagerEvent {
  explicit ShowJewelInfoViewEvent(std::shared_ptr<Jewel> jewel) : jewel(std::move(jewel)) {}
  std::shared_ptr<Jewel> jewel;
};

/// Opens the list of jewels for a socket.
struct ShowInventoryJewelScrollViewEvent : EventManagerEvent {
  ShowInventoryJewelScrollViewEvent(std::shared_ptr<Equipment> item, std::int32_t slotNum, QxEquipment_JewelType type)
      : forItem(std::move(item)), slotNum(slotNum), type(type) {}
  std::shared_ptr<Equipment> forItem;
  std::int32_t slotNum;
  QxEquipment_JewelType type;
};
/// Fired when the jewel is in its socket.
struct EquipJewelResponseEvent : EventManagerEvent {};
/// The first event closes the list of jewels for a socket. The second is fired when the player has closed it.
struct CloseEquipJewelScollViewEvent : EventManagerEvent {};
struct ClosedEquipJewelScrollViewEvent : EventManagerEvent {};

}  // namespace corvane
