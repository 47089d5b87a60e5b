/*
 * Applies changes to the player's items and announces them. ListenForItems connects server
 * messages to their handlers, which update the data before they fire an event, so that listeners
 * see the new state. Heroes enter the barracks or the reserve only through Place, which keeps them
 * out of the other collection. Changes to equipment and jewels are passed on to the hero through
 * WearerChanged instead of an event.
 */
#include <algorithm>

#include "account/OwnedItems.h"
#include "account/Team.h"
#include "account/events.h"
#include "account/items/Airship.h"
#include "account/items/Building.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "protocol/building.h"
#include "protocol/hero.h"

namespace corvane {

void OwnedItems::addTeam(std::shared_ptr<Team> team) {
  // Hands over a copy of the pointer, since the event still needs the team.
  if (!teams_.Add(team->teamID, team))
    throw ArgumentError("The account already has the team " + team->teamID.ToString());
  EventManager::Fire(TeamAddedMessage(std::move(team)));
}

void OwnedItems::KeepTeam(std::shared_ptr<Team> team) {
  // Copied first because arguments are evaluated in no fixed order, and the move could empty the
  // pointer before the ID is read.
  const QxGukey id = team->teamID;
  teams_.Put(id, std::move(team));
}

// The team need not exist yet, whereas addTeam throws if its ID is already taken.
void OwnedItems::updateTeam(std::shared_ptr<Team> team) {
  KeepTeam(team);
  EventManager::Fire(TeamUpdatedMessage(std::move(team)));
}

// The event fires even if there was no such team. The ID must not be a reference into the stored
// team, which the removal may destroy.
void OwnedItems::removeTeam(const QxGukey& teamID) {
  teams_.Remove(teamID);
  EventManager::Fire(TeamRemovedMessage(teamID));
}

// An existing hero is updated in place, so pointers to it held elsewhere stay current.
std::shared_ptr<Character> OwnedItems::AddHero(QxItem_HeroItem record) {
  auto hero = FindAnyHero(record.uniqueID);
  record.ownerGukey = owner_;  // needed to find its equipment
  if (hero)
    hero->updateFromInventoryItem(record);
  else
    hero = Character::fromInventoryItem(record);
  if (hero) Place(hero, record.isActive);
  return hero;
}

// If Add refuses, the hero is already in the right collection and nothing changes. A hero in
// reserve that becomes active is added to the barracks and then removed from the reserve.
void OwnedItems::Place(const std::shared_ptr<Character>& hero, bool active) {
  auto& here = active ? heroesByID_ : inactiveHeroesByID_;
  if (!here.Add(hero->uniqueID, hero)) return;
  (active ? inactiveHeroesByID_ : heroesByID_).Remove(hero->uniqueID);
}

// Tries one kind after another and stops at the first one the item can be cast to. Heroes do not
// belong here; they go through AddHero.
bool OwnedItems::AddItem(const std::shared_ptr<InventoryItem>& item) {
  const QxGukey& id = item->uniqueID;
  const auto put = [&]<class T>(ItemsByID<T>& items) {
    auto its = std::dynamic_pointer_cast<T>(item);
    if (!its) return false;
    if (items.Has(id))
      Logger::Error("Failed attempt to add key to value, unexpected collision", Logger::LocalAndRemote,
                    {{"itemID", id.ToString()}});
    items.Put(id, std::move(its));
    return true;
  };
  return put(equipmentByID_) || put(jewelsByID_) || put(airshipsByID_) || put(buildingsByID_);
}

// Teams are only checked if the hero was in the barracks. The roster event fires in any case,
// after the teams have been cleaned up.
void OwnedItems::removeCharacterByID(const QxGukey& id) {
  inactiveHeroesByID_.Remove(id);
  if (heroesByID_.Remove(id)) {
    // Collected first because removeTeam changes teams_, which must not happen while the loop runs
    // over it. The copied IDs also outlive their teams.
    std::vector<QxGukey> empty;
    for (const auto& team : teams_) {
      if (team->getAllEntities().empty()) continue;  // a new team
      team->removeBattleEntity(id);
      if (team->getAllEntities().empty()) empty.push_back(team->teamID);
    }
    for (const QxGukey& team : empty) removeTeam(team);
  }
  EventManager::Fire(CharacterRosterChangeMessage());
}

// The check keeps unknown heroes out, as AddHero would create them.
void OwnedItems::updateCharacter(const QxItem_HeroItem& record) {
  if (FindAnyHero(record.uniqueID)) EventManager::Fire(CharacterRosterChangeMessage(AddHero(record)));
}

void OwnedItems::updateHeroXp(const QxHero_XpUpdateMessage& message) {
  const auto hero = FindAnyHero(message.heroID);
  if (!hero) return;
  hero->updateFromServerXpMessage(message);
  EventManager::Fire(CharacterRosterChangeMessage(hero));
}

void OwnedItems::UpdateBuilding(const QxItem_BuildingItem& record) {
  const auto building = GetBuildingByID(record.uniqueID);
  if (!building) {
    Logger::Warning("Building update received for unknown building", Logger::LocalAndRemote,
                    {{"buildingKey", record.buildingKey}});
    return;
  }
  // Must be compared before the update overwrites the level. Going from 4 to 5 fires both events,
  // a record that stays at 5 only the first.
  const bool isHigher = building->GetLevel() < record.level;
  building->updateFromServerMessage(record);
  EventManager::Fire(BuildingChangeMessage(building));
  // A tutorial may continue immediately and read the level.
  if (isHigher) EventManager::Fire(TutorialSignal(TutorialSignal::Kind::BuildingUpgrade, record.buildingKey));
}

// Does nothing if no owned hero wears the piece. Heroes in reserve are refreshed too.
void OwnedItems::WearerChanged(const Equipment& piece) {
  const auto hero = FindAnyHero(piece.equippedHeroID);
  if (!hero) return;
  if (piece.GivesAbility())
    hero->ReloadAbilities();  // abilities can depend on the equipment
  else
    hero->GrowthChanged();
}

std::vector<Subscription> OwnedItems::ListenForItems() {
  std::vector<Subscription> subscriptions;
  // The message type is deduced from a function pointer, which is why the handlers below are
  // written with a plus sign and capture nothing. The listeners keep `this`, so they must not
  // outlive the object.
  const auto on = [&]<class Message>(void (*handle)(OwnedItems&, const Message&)) {
    subscriptions.push_back(CommsManager::Instance().AddServerMessageListener<Message>(
        [this, handle](const Message& message) { handle(*this, message); }));
  };
  on(+[](OwnedItems& items, const QxHero_RemovedMessage& message) { items.removeCharacterByID(message.uniqueID); });
  on(+[](OwnedItems& items, const QxHero_UpdateMessage& message) { items.updateCharacter(message.hero); });
  on(+[](OwnedItems& items, const QxHero_XpUpdateMessage& message) { items.updateHeroXp(message); });
  on(+[](OwnedItems& items, const QxHero_ActivationStateChangedMessage& message) {
    // Only the second look-up logs, so a hero in reserve causes no report and one that is in
    // neither collection causes a single one.
    auto hero = items.getHeroByID(message.heroID);
    if (!hero) hero = items.getInactiveHeroByID(message.heroID, true);
    if (!hero) return;
    items.Place(hero, message.activate);
    EventManager::Fire(CharacterRosterChangeMessage(hero));
  });
  on(+[](OwnedItems& items, const QxBuilding_UpdateMessage& message) { items.UpdateBuilding(message.building); });
  on(+[](OwnedItems& items, const QxEquipment_ItemsRemovedMessage& message) {
    // The message mixes jewels and equipment, so an ID that is not a jewel is tried as equipment.
    for (const QxGukey& id : message.itemIDs)
      if (!items.jewelsByID_.Remove(id)) items.equipmentByID_.Remove(id);
  });
  on(+[](OwnedItems& items, const QxEquipment_UpdateMessage& message) {
    const auto piece = items.getEquipmentByID(message.updatedEquipment.uniqueID);
    if (!piece) return Logger::Warning("Equipment update received for unknown equipment", Logger::LocalAndRemote);
    // The update comes first because WearerChanged reads the wearer from the piece.
    piece->update(message.updatedEquipment, [&](const QxGukey& id) { return items.getJewelByID(id); });
    items.WearerChanged(*piece);
  });
  on(+[](OwnedItems& items, const QxEquipment_JewelUpdateMessage& message) {
    const auto jewel = items.getJewelByID(message.updatedJewel.uniqueID, false);
    if (!jewel) return Logger::Warning("Jewel Update received for unknown jewel", Logger::LocalAndRemote);
    jewel->update(message.updatedJewel);
    // Follows the jewel to its piece and from there to the hero. The chain ends quietly if the
    // jewel is in no known piece.
    if (const auto piece = items.getEquipmentByID(jewel->equippedEquipmentID)) items.WearerChanged(*piece);
  });
  return subscriptions;
}

}  // namespace corvane
