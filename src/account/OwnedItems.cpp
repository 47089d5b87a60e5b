/*
 * Answers questions about the player's items without changing them. Single items are found by ID
 * in a separate collection for each kind, while filtered lists and counts walk a whole collection
 * on each call. Heroes are split into two collections, barracks and reserve, and most hero queries
 * look at just one of them. Returned lists of filtered items are new, but their pointers lead to
 * the same items the account holds.
 */
#include "account/OwnedItems.h"

#include <algorithm>
#include <iterator>

#include "account/Team.h"
#include "account/items/Airship.h"
#include "account/items/Building.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

template <class T>
using Items = std::vector<std::shared_ptr<T>>;

// Keeps the order of the input and copies only the pointers, so changing a returned item changes
// the owned one. No pointer may be null, since the test receives the item itself.
template <class T, class Test>
Items<T> Those(const Items<T>& items, Test test) {
  Items<T> chosen;
  std::ranges::copy_if(items, std::back_inserter(chosen), [&](const auto& item) { return test(*item); });
  return chosen;
}

template <class T, class Test>
std::int32_t Count(const Items<T>& items, Test test) {
  return static_cast<std::int32_t>(std::ranges::count_if(items, [&](const auto& item) { return test(*item); }));
}

std::int32_t CountSpirits(const Items<Character>& heroes) {
  return Count(heroes, [](const Character& hero) { return hero.IsSpiritHero(); });
}

LogData Missing(const char* name, const QxGukey& id) { return {{name, id.ToString()}}; }

}  // namespace

OwnedItems::~OwnedItems() = default;

// Covers heroes in reserve too, but saved teams are not searched.
bool OwnedItems::Owns(const QxGukey& id) const {
  return FindAnyHero(id) || equipmentByID_.Has(id) || jewelsByID_.Has(id) || airshipsByID_.Has(id) ||
         buildingsByID_.Has(id);
}

// Place keeps a hero in only one of the two collections, so searching the barracks first merely
// saves the second look-up.
std::shared_ptr<Character> OwnedItems::FindAnyHero(const QxGukey& id) const {
  auto hero = heroesByID_.Find(id);
  return hero ? hero : inactiveHeroesByID_.Find(id);
}

// A hero in reserve counts as missing here and is logged as such if logOnFail is set.
std::shared_ptr<Character> OwnedItems::getHeroByID(const QxGukey& id, bool logOnFail) const {
  auto hero = heroesByID_.Find(id);
  if (!hero && logOnFail)
    Logger::Warning("getHeroByID couldn't find hero", Logger::LocalAndRemote, Missing("heroID", id));
  return hero;
}

// The counterpart for the reserve. It logs a missing hero as an error, not as a warning.
std::shared_ptr<Character> OwnedItems::getInactiveHeroByID(const QxGukey& id, bool logOnFail) const {
  auto hero = inactiveHeroesByID_.Find(id);
  if (!hero && logOnFail)
    Logger::Error("getInactiveHeroByID couldn't find hero", Logger::LocalAndRemote, Missing("heroID", id));
  return hero;
}

// Subtracts the spirit heroes from the size of the collection: 50 heroes with 8 spirit heroes
// among them give 42. Every call walks the list again, so the result follows each change.
std::int32_t OwnedItems::getRegularHeroesCount() const {
  return static_cast<std::int32_t>(heroesByID_.Size()) - getEtherealShadowHeroesCount();
}
std::int32_t OwnedItems::getEtherealShadowHeroesCount() const { return CountSpirits(getAllHeroes()); }
std::int32_t OwnedItems::getRegularInactiveHeroesCount() const {
  return static_cast<std::int32_t>(inactiveHeroesByID_.Size()) - getEtherealShadowInactiveHeroesCount();
}
std::int32_t OwnedItems::getEtherealShadowInactiveHeroesCount() const { return CountSpirits(getAllInactiveHeroes()); }

std::int32_t OwnedItems::GetHeroesWithNStars(std::int32_t stars) const {
  return Count(getAllHeroes(), [=](const Character& hero) { return hero.Stars == stars; });
}
std::int32_t OwnedItems::GetHeroesAtLeastNStars(std::int32_t stars) const {
  return Count(getAllHeroes(), [=](const Character& hero) { return hero.Stars >= stars; });
}
// Looks at NaturalStars instead of Stars. A hero with 3 natural stars and 5 stars counts for 3
// here, but for 5 in GetHeroesWithNStars.
std::int32_t OwnedItems::GetHeroesWithNaturalStars(std::int32_t stars) const {
  return Count(getAllHeroes(), [=](const Character& hero) { return hero.NaturalStars == stars; });
}

std::shared_ptr<Equipment> OwnedItems::getEquipmentByID(const QxGukey& id, bool logOnNotFound) const {
  auto piece = equipmentByID_.Find(id);
  if (!piece && logOnNotFound)
    Logger::Error("getEquipmentByID couldn't find equipment", Logger::LocalAndRemote, Missing("equipmentID", id));
  return piece;
}

OwnedItems::Pieces OwnedItems::getUnequippedEquipment() const {
  return Those(getAllEquipment(), [](const Equipment& piece) { return !piece.IsEquipped(); });
}
// Counts directly, which spares the list that getUnequippedEquipment() would build.
std::int32_t OwnedItems::getUnequippedEquipmentCount() const {
  return Count(getAllEquipment(), [](const Equipment& piece) { return !piece.IsEquipped(); });
}
// An empty set selects nothing.
OwnedItems::Pieces OwnedItems::getEquipmentBySlots(const std::set<QxEquipment_SlotType>& slots) const {
  return Those(getAllEquipment(), [&](const Equipment& piece) { return slots.contains(piece.slot); });
}

std::shared_ptr<Jewel> OwnedItems::getJewelByID(const QxGukey& id, bool logOnNotFound) const {
  auto jewel = jewelsByID_.Find(id);
  if (!jewel && logOnNotFound)
    Logger::Error("getJewelByID couldn't find jewel ID", Logger::LocalAndRemote, Missing("jewelID", id));
  return jewel;
}

OwnedItems::Jewels OwnedItems::getUnequippedJewels() const {
  return Those(getAllJewels(), [](const Jewel& jewel) { return !jewel.IsEquipped(); });
}
std::int32_t OwnedItems::getUnequippedJewelCount() const {
  return Count(getAllJewels(), [](const Jewel& jewel) { return !jewel.IsEquipped(); });
}
// Equipped jewels are dropped only if excludeEquipped is set; otherwise the type alone decides.
OwnedItems::Jewels OwnedItems::getJewelsByType(QxEquipment_JewelType type, bool excludeEquipped) const {
  return Those(getAllJewels(),
               [=](const Jewel& jewel) { return jewel.jewelType == type && !(excludeEquipped && jewel.IsEquipped()); });
}
OwnedItems::Jewels OwnedItems::getJewelsByShapes(const std::set<QxEquipment_JewelShape>& shapes,
                                                 bool excludeEquipped) const {
  // The shapes can be captured by reference because Those finishes all tests before it returns.
  return Those(getAllJewels(), [&](const Jewel& jewel) {
    return shapes.contains(jewel.GetShape()) && !(excludeEquipped && jewel.IsEquipped());
  });
}

// Buildings are stored by ID, so a key needs a walk through all of them. If several share the key,
// the first in the list is returned, and if none has it, null.
std::shared_ptr<Building> OwnedItems::GetBuildingByBuildingKey(std::string_view key) const {
  const auto found = std::ranges::find(getAllBuildings(), key, [](const auto& its) { return its->GetBuildingKey(); });
  return found == getAllBuildings().end() ? nullptr : *found;
}

}  // namespace corvane
