/*
 * Holds what is needed to draw an effect's icon, taken from a live effect or from JSON, and writes
 * it back under the same keys.
 */
#include "battle/effects/EffectIcon.h"

#include "battle/effects/CombatEffect.h"
#include "battle/effects/EffectTypeAttribute.h"
#include "foundation/EnumTable.h"
#include "foundation/Json.h"

namespace corvane {
namespace {

EffectType TypeIn(const JsonObject& stored) {
  const auto name = stored.Get<std::string>("type");
  if (const auto type = FindEnum(name, effectTypeMembers)) return *type;
  throw FormatError("Unknown type of effect '" + name + "'.");
}

}  // namespace

EffectIcon::EffectIcon(const CombatEffect& effect)
    : type(effect.type),
      icon(effect.getTextureSource()),
      iconValue(effect.getBillboardValue()),
      duration(effect.duration),
      critical(effect.critical) {}

EffectIcon::EffectIcon(const JsonObject& stored)
    : type(TypeIn(stored)),
      icon(stored.Get("icon", std::string())),
      iconValue(stored.Get("iconValue", std::string())),
      duration(stored.Get<std::int32_t>("duration")),
      critical(stored.Get<bool>("critical")) {
  // Missing and empty texts are treated alike and filled from the type and the duration, which are
  // already set at this point.
  if (icon.empty()) icon = CombatEffect::AttributeOf(type).iconPath;
  if (iconValue.empty()) iconValue = CombatEffect::BillboardValue(duration);
}

JsonObject EffectIcon::ToJson() const {
  // Stored by name, so renaming a member in effectTypeMembers makes earlier records fail in
  // TypeIn().
  return {{"type", convertToString(type, effectTypeMembers)},
          {"icon", icon},
          {"iconValue", iconValue},
          {"duration", duration},
          {"critical", critical}};
}

}  // namespace corvane
