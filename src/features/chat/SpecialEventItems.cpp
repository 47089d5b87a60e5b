/*
 * Rebuilds equipment and heroes from the JSON of a chat event, so that readers can see what
 * another player obtained. As the data comes from other games, stars, levels, ranks and socket
 * counts are checked before use, and a failed check throws FormatError. Members read with a
 * default are optional; the others are required.
 */
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "battle/units/HeroTables.h"
#include "features/chat/ChatJson.h"
#include "features/chat/ChatSpecialEvent.h"
#include "gamedata/FromGameData.h"
#include "gamedata/HeroLookups.h"
#include "gamedata/ItemLevels.h"

namespace corvane {
namespace {

// Limits how much work and memory a single message can cause.
constexpr std::size_t mostSockets = 8;

// Enums travel as names in the JSON, so a reader needs to know the same names as the sender.
template <class Enum>
Enum Read(const JsonObject& data, const char* member) {
  return convertToEnum<Enum>(data.Get<std::string>(member));
}

void Expect(bool isTrue, const char* otherwise) {
  if (!isTrue) throw FormatError(otherwise);
}

// The jewel takes its type from the socket, so the two can't disagree. If stars, level or stat is
// absent, the socket counts as empty, even if the other two are present; the ability key is
// optional.
std::shared_ptr<Jewel> ReadJewel(const JsonObject& data, QxEquipment_JewelType type) {
  for (const char* member : {CHATJSON_JEWEL_STARS, CHATJSON_JEWEL_LEVEL, CHATJSON_JEWEL_STAT})
    if (!data.Has(member)) return nullptr;  // empty socket
  QxItem_JewelItem record;
  record.type = QxItem_InventoryType::Jewel;
  record.quantity = 1;
  record.jewelType = type;
  record.stars = data.Get<std::int32_t>(CHATJSON_JEWEL_STARS);
  record.level = data.Get<std::int32_t>(CHATJSON_JEWEL_LEVEL);
  record.primaryStat = Read<QxEquipment_StatType>(data, CHATJSON_JEWEL_STAT);
  record.abilityKey = data.Get<std::string>(CHATJSON_JEWEL_ABILITY_KEY, "");
  // Stars and level are looked up as a pair. Each can be plausible alone and still have no entry
  // together.
  Expect(static_cast<bool>(FindJewelLevel(record.stars, record.level)), "Invalid stars or level of a jewel");
  return std::make_shared<Jewel>(record);
}

}  // namespace

std::shared_ptr<Equipment> ChatSpecialEvent::EquipmentFromSpecialEventData(const JsonObject& data) {
  QxItem_EquipmentItem record;
  record.type = QxItem_InventoryType::Equipment;
  record.quantity = 1;
  record.equipmentKey = data.Get<std::string>(CHATJSON_EQUIPMENT_KEY);
  record.setType = Read<QxEquipment_SetType>(data, CHATJSON_EQUIPMENT_SET);
  record.slotType = Read<QxEquipment_SlotType>(data, CHATJSON_EQUIPMENT_SLOT);
  record.rarity = Read<QxEquipment_Rarity>(data, CHATJSON_EQUIPMENT_RARITY);
  record.statType = Read<QxEquipment_StatType>(data, CHATJSON_EQUIPMENT_STAT);
  record.stars = data.Get<std::int32_t>(CHATJSON_EQUIPMENT_STARS);
  record.level = data.Get<std::int32_t>(CHATJSON_EQUIPMENT_LEVEL);
  record.artifactKey = data.Get<std::string>(CHATJSON_EQUIPMENT_ARTIFACT_KEY, "");
  record.abilityKey = data.Get<std::string>(CHATJSON_EQUIPMENT_ABILITY_KEY, "");
  const bool isCrown = record.slotType == QxEquipment_SlotType::crown;
  // Crowns are looked up separately, so the slot type must be read first. The check comes before
  // the Equipment is created, which therefore gets only a pair that the game data knows.
  Expect(static_cast<bool>(FindEquipmentLevel(record.stars, record.level, isCrown)),
         "Invalid stars or level of a piece of equipment");

  const auto piece = std::make_shared<Equipment>(record);
  const JsonArray& sockets = data.GetArray(CHATJSON_EQUIPMENT_JEWELS);
  // Checked before the loop, so an overlong list is refused without reading its sockets: 8 pass
  // and 9 throw.
  Expect(sockets.Size() <= mostSockets, "Too many sockets");
  for (const JsonValue& socket : sockets) {
    const JsonObject* json = socket.AsObject();
    Expect(json != nullptr, "A socket is not an object");
    const auto type = Read<QxEquipment_JewelType>(*json, CHATJSON_JEWEL_SLOT);
    // An empty socket is added too, with its type and a null jewel. Users of jewelSlots must
    // expect the null.
    piece->jewelSlots.push_back({type, ReadJewel(*json, type)});
  }
  return piece;
}

std::shared_ptr<Character> ChatSpecialEvent::CharacterFromSpecialEventData(const JsonObject& data) {
  // An event without a rank gives a hero of rank 1, but stars and the ascended flag must be
  // present.
  const Character::Growth growth{.stars = data.Get<std::int32_t>(CHATJSON_STARS),
                                 .rank = data.Get<std::int32_t>(CHATJSON_RANK, 1),
                                 .ascended = data.Get<bool>(CHATJSON_IS_ASCENDED)};
  // Both ranges include their ends and are checked before the hero is created from them.
  Expect(growth.stars >= 1 && growth.stars <= FromGameData<HeroTables>()->GetMaxStars() && growth.rank >= 1 &&
             growth.rank <= RANK_HERO_MAX_RANK(),
         "Invalid stars or rank of a hero");
  const auto hero = Character::factoryBaseCharacterWithLevel(data.Get<std::string>(CHATJSON_BASE_XML_NAME), growth);
  // The null test must come first, as it guards the call to IsReleased. An unreleased hero is
  // refused like an invalid one, so its event can't reveal it.
  Expect(hero && hero->IsReleased(), "Abort this chat message, because this character is not yet released.");
  return hero;
}

}  // namespace corvane
