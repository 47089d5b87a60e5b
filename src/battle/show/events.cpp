/*
 * Converts battle events to JSON and back. Each stored format carries a classIdent, by which
 * EventFromJson picks the type to rebuild before it reads the remaining fields. The use of an
 * ability is stored in its simple form, so reading it back gives a SimpleAbilityUsedMessage.
 */
#include "battle/show/events.h"

#include "battle/abilities/Ability.h"
#include "battle/abilities/PreparedAbility.h"
#include "battle/flow/events.h"
#include "battle/units/BattleEntity.h"
#include "foundation/EnumTable.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"

namespace corvane {

void FloatyTextMessage::ToJson(JsonObject& out) const {
  out = {{"classIdent", "FloatyTextMessage"},
         {"uniqueID", uniqueID.ToString()},
         {"text", text},
         {"floatyTextType", convertToString(floatyTextType, floatyTextTypeNames)},
         {"offset", offset}};
}

void SimpleAbilityUsedMessage::ToJson(JsonObject& out) const {
  out = {{"ability", ability}, {"attacker", attacker}, {"classIdent", "SimpleAbilityUsedMessage"}};
}

void StageCompleteMessage::ToJson(JsonObject& out) const { out = {{"classIdent", "StageCompleteMessage"}}; }

void AbilityUsedMessage::ToJson(JsonObject& out) const {
  // With the setting off, the object stays as the caller passed it. A missing setting counts as
  // on.
  if (!GameData::Current().gameDefs.GetOr("mission_ability_use_panel_coop_dungeon_enabled", true)) return;
  // Delegating writes the classIdent that EventFromJson knows, and keeps names instead of pointers
  // to battle objects.
  SimpleAbilityUsedMessage simple;
  simple.ability = ability->rules().Name;
  simple.attacker = attacker->XmlName();
  simple.ToJson(out);
}

std::shared_ptr<const EventManagerEvent> EventFromJson(const JsonObject& json) {
  const auto classIdent = json.Get<std::string>("classIdent");
  if (classIdent == "FloatyTextMessage") {
    const auto message = std::make_shared<FloatyTextMessage>();
    message->uniqueID = QxGukey(json.Get<std::string>("uniqueID"));
    message->text = json.Get<std::string>("text");
    const auto type = json.Get<std::string>("floatyTextType");
    // The type is stored by name, so this must search the same table that ToJson writes from. A
    // name outside the table gives no member and ends in the exception.
    const auto member = FindEnum(type, floatyTextTypeNames);
    if (!member) throw FormatError("Unknown floating text '" + type + "'.");
    message->floatyTextType = *member;
    message->offset = json.Get<float>("offset");
    return message;
  }
  if (classIdent == "SimpleAbilityUsedMessage") {
    const auto message = std::make_shared<SimpleAbilityUsedMessage>();
    message->ability = json.Get<std::string>("ability");
    message->attacker = json.Get<std::string>("attacker");
    return message;
  }
  // This event has no fields, so its classIdent alone restores it.
  if (classIdent == "StageCompleteMessage") return std::make_shared<StageCompleteMessage>();
  Logger::Error("failed to FactoryFromJson in EventManagerEvent with classIdent " + classIdent);
  return nullptr;
}

}  // namespace corvane
