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

/// Everything the player owns: heroes in the barracks and in reserve, equipment, jewels, airships, buildings and saved
/// teams. Lists have the order in which items were added. Look-ups return null for missing items and can report them.
class OwnedItems {
 public:
  using Heroes = std::vector<std::shared_ptr<Character>>;
  using Pieces = std::vector<std::shared_ptr<Equipment>>;
  using Jewels = std::vector<std::shared_ptr<Jewel>>;

  explicit OwnedItems(const QxGukey& owner) : owner_(owner) {}
  OwnedItems(const OwnedItems&) = delete;
  ~OwnedItems();

  bool Owns(const QxGukey& id) const;

  // --- heroes; "inactive" means in reserve, where they cannot fight ---
  std::shared_ptr<Character> getHeroByID(const QxGukey& id, bool logOnFail = false) const;
  std::shared_ptr<Character> getInactiveHeroByID(const QxGukey& id, bool logOnFail = false) const;
  std::shared_ptr<Character> FindAnyHero(const QxGukey& id) const;  ///< in the barracks or in reserve
  bool checkHeroIDExists(const QxGukey& id) const { return heroesByID_.Has(id); }
  bool checkInactiveHeroIDExists(const QxGukey& id) const { return inactiveHeroesByID_.Has(id); }
  const Heroes& getAllHeroes() const { return heroesByID_.All(); }
  const Heroes& getAllInactiveHeroes() const { return inactiveHeroesByID_.All(); }
  // Shadow and ethereal heroes have separate barracks.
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

  // --- saved teams; every change fires an event ---
  std::shared_ptr<Team> getTeamByID(const QxGukey& id) const { return teams_.Find(id); }
  const std::vector<std::shared_ptr<Team>>& getAllTeams() const { return teams_.All(); }
  void addTeam(std::shared_ptr<Team> team);
  void updateTeam(std::shared_ptr<Team> team);
  void removeTeam(const QxGukey& teamID);

  // --- changes from the server ---
  /// Adds a hero to the barracks or reserve, or updates an existing one. Reports unknown heroes and returns null.
  std::shared_ptr<Character> AddHero(QxItem_HeroItem record);
  /// Returns false for items of other kinds. Reports and replaces an existing item.
  bool AddItem(const std::shared_ptr<InventoryItem>& item);
  /// Removes the hero from the barracks or reserve and from all teams. Deletes empty teams.
  void removeCharacterByID(const QxGukey& id);
  void removeEquipmentByID(const QxGukey& id) { equipmentByID_.Remove(id); }
  void updateCharacter(const QxItem_HeroItem& record);
  void updateHeroXp(const QxHero_XpUpdateMessage& message);
  void UpdateBuilding(const QxItem_BuildingItem& record);

 protected:
  std::vector<Subscription> ListenForItems();
  /// Does not fire an event.
  void KeepTeam(std::shared_ptr<Team> team);

 private:
  /// Called after a hero's equipment has changed.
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
