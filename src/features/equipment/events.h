#pragma once

#include <memory>

#include "foundation/EventManager.h"

namespace corvane {

class Character;
class Equipment;
class Jewel;
enum class QxEquipment_JewelType : std::uint8_t;

// The parts of the screen "Equipment" don't know each other: they tell it what the player wants to see, and that items
// have changed.

/// Pieces or jewels are no longer as they were.
struct RefreshEquipmentScreenEvent : EventManagerEvent {};
/// A hero has put something on.
struct EquipmentEquippedEvent : EventManagerEvent {};
/// Heroes have taken something off.
struct EquipmentUnequippedEvent : EventManagerEvent {};

/// A piece of many stars has reached its highest level, which others may hear of.
struct EquipmentMaxLevelEvent : EventManagerEvent {
  explicit EquipmentMaxLevelEvent(std::shared_ptr<Equipment> piece) : piece(std::move(piece)) {}
  std::shared_ptr<Equipment> piece;
};

struct ShowItemInfoViewEvent : EventManagerEvent {
  ShowItemInfoViewEvent(bool equipped, std::shared_ptr<Character> character, std::shared_ptr<Equipment> item)
      : equipped(equipped), character(std::move(character)), item(std::move(item)) {}
  bool equipped;  ///< by that hero; otherwise there need be none
  std::shared_ptr<Character> character;
  std::shared_ptr<Equipment> item;
};
struct ShowJewelInfoViewEvent : EventManagerEvent {
  explicit ShowJewelInfoViewEvent(std::shared_ptr<Jewel> jewel) : jewel(std::move(jewel)) {}
  std::shared_ptr<Jewel> jewel;
};

/// The player wants to choose a jewel for that socket.
struct ShowInventoryJewelScrollViewEvent : EventManagerEvent {
  ShowInventoryJewelScrollViewEvent(std::shared_ptr<Equipment> item, std::int32_t slotNum, QxEquipment_JewelType type)
      : forItem(std::move(item)), slotNum(slotNum), type(type) {}
  std::shared_ptr<Equipment> forItem;
  std::int32_t slotNum;
  QxEquipment_JewelType type;
};
/// The jewel sits in its socket.
struct EquipJewelResponseEvent : EventManagerEvent {};
/// The list of jewels for a socket is no longer wanted; and, it was closed by the player.
struct CloseEquipJewelScollViewEvent : EventManagerEvent {};
struct ClosedEquipJewelScrollViewEvent : EventManagerEvent {};

}  // namespace corvane
