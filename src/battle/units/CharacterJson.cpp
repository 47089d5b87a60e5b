/*
 * Converts a hero to JSON and back. ToJson extends the fields of ToJsonWithoutEquipment with
 * equipment and owner, and FactoryFromJson reads the same keys into an inventory item, has
 * fromInventoryItem build the hero and then applies boss flag, scale and equipment to it. A key
 * changed on one side must change on the other.
 */
#include "account/items/Equipment.h"
#include "battle/units/Character.h"
#include "foundation/Json.h"
#include "foundation/Numbers.h"
#include "protocol/hero.h"

namespace corvane {

JsonObject Character::ToJsonWithoutEquipment() const {
  const std::vector<JsonValue> counts(AbilityUpgradeCount.begin(), AbilityUpgradeCount.end());
  JsonObject json;
  json.Put("uniqueID", uniqueID.ToString());
  json.Put("baseXMLName", BaseXMLName);
  json.Put("stars", Stars);
  json.Put("xp", XP);
  json.Put("rankXP", RankXP);
  json.Put("rank", Rank);
  json.Put("ascended", IsAscended);
  json.Put("visualScale", VisualScale);
  json.Put("boss", IsBoss);
  json.Put("abilityUpgradeCount", JsonArray::Of(counts));
  return json;
}

JsonObject Character::ToJson() const {
  ReportUnlessEquipmentIsLoaded("ToJson");
  JsonArray equipment;
  for (const auto& piece : equipment_) equipment.Add(piece->ToJson());
  JsonObject json = ToJsonWithoutEquipment();
  json.Add("equipment", std::move(equipment));
  // A missing owner is written as an empty string, which FactoryFromJson treats as no owner.
  json.Add("ownerGukey", ownerGukey_.IsEmpty() ? std::string() : ownerGukey_.ToString());
  return json;
}

std::shared_ptr<Character> Character::FactoryFromJson(const JsonObject& json) {
  QxItem_HeroItem item;
  item.uniqueID = QxGukey(json.Get<std::string>("uniqueID"));
  item.heroKey = json.Get<std::string>("baseXMLName");
  item.stars = json.Get<std::int32_t>("stars");
  item.xp = json.Get<std::int64_t>("xp");
  item.rankXP = json.Get<std::int64_t>("rankXP");
  item.rank = json.Get("rank", 1);
  item.isAscended = json.Get<bool>("ascended");
  item.abilityUpgradeCount = json.GetList<std::int32_t>("abilityUpgradeCount");
  if (const std::string owner = json.Get<std::string>("ownerGukey", ""); !owner.empty())
    item.ownerGukey = QxGukey(owner);

  const auto hero = fromInventoryItem(item);
  if (!hero) return nullptr;
  hero->IsBoss = json.Get("boss", false);
  hero->VisualScale = json.Get("visualScale", 1.0f);
  for (const JsonValue& value : json.GetArray("equipment"))
    if (const JsonObject* piece = value.AsObject()) {
      auto equipment = Equipment::FactoryFromJson(*piece);
      // The slot is read before the call because the pointer is moved away there, and the order in
      // which arguments are evaluated is not fixed.
      const QxEquipment_SlotType slot = equipment->slot;
      hero->equipEquipment(std::move(equipment), slot, false);
    }
  hero->ReloadAbilities();
  // HP is filled last, so that the maximum already reflects the equipment and abilities set up
  // above.
  hero->SetCurrentHP(hero->getStatValue(StatType::HP));
  return hero;
}

}  // namespace corvane
