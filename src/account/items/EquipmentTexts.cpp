/*
 * Derives the display texts and the image name of a piece of equipment from its keys, set, slot
 * and rarity. The full name puts a rarity in front of the plain name, and the image of an artifact
 * depends on the archetype found in its data row.
 */
#include "account/items/Equipment.h"
#include "account/items/ItemTexts.h"
#include "battle/abilities/AbilityXML.h"
#include "battle/units/EnhancementBonus.h"
#include "foundation/TextTools.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameData.h"

namespace corvane {

std::string Equipment::GetNameWithoutLevel() const {
  const std::string set(convertToString(setType));
  // A crown is named after its ability. If that definition cannot be loaded, the name falls
  // through to the artifact or the set and slot below.
  if (IsCrown() && !abilityKey.empty())
    if (const auto ability = Definitions::Load<AbilityXML>(abilityKey)) return Localized(ability->Name);
  if (IsArtifact())
    return Localized("equipment_displayname_" + artifactKey) + " (" + Localized("equipment_set_displayname_" + set) +
           ')';
  return Localized("equipment_displayname_" + set + '_' + std::string(convertToString(slot)));
}

std::string Equipment::name() const {
  const std::string plain = GetNameWithoutLevel();
  if (IsArtifact() || !abilityKey.empty() || rarity == QxEquipment_Rarity::Normal) return plain;
  return Localized("equipment_rarity_displayname_" + LowerCase(convertToString(rarity))) + ' ' + plain;
}

std::string Equipment::setBonusDesc() const {
  const std::string bonus = EnhancementBonus::DescriptionOf(setType);
  if (bonus.empty()) return {};  // not part of a set
  const Row set = GameData::Current().equipmentSetData.Find(convertToString(setType));
  // Two pieces are assumed if the set has no row or the row has no count.
  const std::int64_t required = set ? set.GetOr("equipmentCountRequired", 2) : 2;
  return Localized("equipment_set_count_desc", {required}) + ' ' + bonus;
}

std::string Equipment::GetImageName() const {
  if (!abilityKey.empty())
    if (const auto ability = Definitions::Load<AbilityXML>(abilityKey)) return ability->Icon;
  // Not reached with an ability key: if its icon cannot be loaded, even an artifact uses
  // equipmentKey.
  if (abilityKey.empty() && IsArtifact()) return GetRequiredArchetype() + '_' + std::string(convertToString(setType));
  return equipmentKey;
}

std::string Equipment::GetRequiredArchetype() const {
  const Row artifact = IsArtifact() ? GameData::Current().equipmentArtifactData.Find(artifactKey) : Row();
  return artifact ? artifact.GetOr("required_archetype", "") : "";
}

}  // namespace corvane
