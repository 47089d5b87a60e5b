#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>

#include "account/ItemsByID.h"
#include "foundation/EventManager.h"

namespace corvane {

class Airship;
class Building;
class Character;
class Equipment;
class InventoryItem;
class Jewel;
class QxHero_XpUpdateMessage;
class QxItem_BuildingItem;
class QxItem_HeroItem;
class Team;
enum class QxEquipment_JewelShape : std::uint8_t;
enum class QxEquipment_JewelType : std::uint8_t;
enum class QxEquipment_SlotType : std::uint8_t;

/// What the player has: heroes in the barracks and in reserve, equipment, jewels, airships, buildings and saved teams.
/// Lists are in the order in which things came. What is looked up and not there is null, and reported when that is
/// asked for.
class OwnedItems {
 public:
  using Heroes = std::vector<std::shared_ptr<Character>>;
  using Pieces = std::vector<std::shared_ptr<Equipment>>;
  using Jewels = std::vector<std::shared_ptr<Jewel>>;

  explicit OwnedItems(const QxGukey& owner) : owner_(owner) {}
  OwnedItems(const OwnedItems&) = delete;
  ~OwnedItems();

  bool Owns(const QxGukey& id) const;

  // --- heroes; those in reserve, which is called inactive, cannot fight ---
  std::shared_ptr<Character> getHeroByID(const QxGukey& id, bool logOnFail = false) const;
  std::shared_ptr<Character> getInactiveHeroByID(const QxGukey& id, bool logOnFail = false) const;
  std::shared_ptr<Character> FindAnyHero(const QxGukey& id) const;  ///< in the barracks or in reserve
  bool checkHeroIDExists(const QxGukey& id) const { return heroesByID_.Has(id); }
  bool checkInactiveHeroIDExists(const QxGukey& id) const { return inactiveHeroesByID_.Has(id); }
  const Heroes& getAllHeroes() const { return heroesByID_.All(); }
  const Heroes& getAllInactiveHeroes() const { return inactiveHeroesByID_.All(); }
  // Heroes of shadow and ether have barracks of their own.
  std::int32_t getRegularHeroesCount() const;
  std::int32_t getEtherealShadowHeroesCount() const;
  std::int32_t getRegularInactiveHeroesCount() const;
  std::int32_t getEtherealShadowInactiveHeroesCount() const;
  std::int32_t GetHeroesWithNStars(std::int32_t stars) const;
  std::int32_t GetHeroesAtLeastNStars(std::int32_t stars) const;
  std::int32_t GetHeroesWithNaturalStars(std::int32_t stars) const;

  // --- equipment ---
  std::shared_ptr<Equipment> getEquipmentByID(const QxGukey& id, bool logOnNotFound = false) const;
  const Pieces& getAllEquipment() const { return equipmentByID_.All(); }
  Pieces getUnequippedEquipment() const;
  std::int32_t getUnequippedEquipmentCount() const;
  Pieces getEquipmentBySlots(const std::set<QxEquipment_SlotType>& slots) const;

  // --- jewels ---
  std::shared_ptr<Jewel> getJewelByID(const QxGukey& id, bool logOnNotFound = true) const;
  const Jewels& getAllJewels() const { return jewelsByID_.All(); }
  Jewels getUnequippedJewels() const;
  std::int32_t getUnequippedJewelCount() const;
  Jewels getJewelsByType(QxEquipment_JewelType type, bool excludeEquipped) const;
  Jewels getJewelsByShapes(const std::set<QxEquipment_JewelShape>& shapes, bool excludeEquipped) const;

  // --- airships and buildings ---
  std::shared_ptr<Airship> getAirshipByID(const QxGukey& id) const { return airshipsByID_.Find(id); }
  const std::vector<std::shared_ptr<Airship>>& getAllAirships() const { return airshipsByID_.All(); }
  std::shared_ptr<Building> GetBuildingByID(const QxGukey& id) const { return buildingsByID_.Find(id); }
  std::shared_ptr<Building> GetBuildingByBuildingKey(std::string_view key) const;
  const std::vector<std::shared_ptr<Building>>& getAllBuildings() const { return buildingsByID_.All(); }

  // --- saved teams; each change is told by an event ---
  std::shared_ptr<Team> getTeamByID(const QxGukey& id) const { return teams_.Find(id); }
  const std::vector<std::shared_ptr<Team>>& getAllTeams() const { return teams_.All(); }
  void addTeam(std::shared_ptr<Team> team);
  void updateTeam(std::shared_ptr<Team> team);
  void removeTeam(const QxGukey& teamID);

  // --- changes, as the server tells them ---
  /// Into the barracks or the reserve, or an update of one that the player has already. Null when there is no such
  /// hero, which is reported.
  std::shared_ptr<Character> AddHero(QxItem_HeroItem record);
  /// False for a kind that is not kept here. One that the player has already is replaced, which is reported.
  bool AddItem(const std::shared_ptr<InventoryItem>& item);
  /// Takes the hero out of the barracks or the reserve, and out of every team. Teams that are left empty go too.
  void removeCharacterByID(const QxGukey& id);
  void removeEquipmentByID(const QxGukey& id) { equipmentByID_.Remove(id); }
  void updateCharacter(const QxItem_HeroItem& record);
  void updateHeroXp(const QxHero_XpUpdateMessage& message);
  void UpdateBuilding(const QxItem_BuildingItem& record);

 protected:
  std::vector<Subscription> ListenForItems();
  /// Without an event.
  void KeepTeam(std::shared_ptr<Team> team);

 private:
  /// After what it wears has changed.
  void WearerChanged(const Equipment& piece);
  void Place(const std::shared_ptr<Character>& hero, bool active);

  const QxGukey owner_;
  ItemsByID<Character> heroesByID_;
  ItemsByID<Character> inactiveHeroesByID_;
  ItemsByID<Equipment> equipmentByID_;
  ItemsByID<Jewel> jewelsByID_;
  ItemsByID<Airship> airshipsByID_;
  ItemsByID<Building> buildingsByID_;
  ItemsByID<Team> teams_;
};

}  // namespace corvane
