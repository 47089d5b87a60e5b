/*
 * Builds the localization keys for a hero's name, class, element and type from its data, and tells
 * from its kind whether it is released and can fight. GetName returns a key, which LocalizedName
 * turns into text.
 */
#include "battle/units/Character.h"
#include "foundation/EnumTable.h"
#include "foundation/Localized.h"
#include "gamedata/HeroLookups.h"

namespace corvane {
std::string Character::GetName(bool forceAscended, bool forceUnascended) const {
  const std::string& key = EntityData().heroNameKey;
  // forceUnascended wins over both the hero's own state and forceAscended. Ascended names append
  // the element and "_a" to the plain key.
  if (forceUnascended || !(IsAscended || forceAscended)) return key;
  return key + '_' + std::string(convertToString(Element, elementNames)) + "_a";
}

std::string Character::LocalizedName() const { return Localized(GetName()); }

std::string Character::localizedClassName() const {
  const std::string& key = EntityData().classNameKey;
  return key.empty() ? key : Localized(key);
}

std::string Character::GetLocalizedElementName(ElementType element) {
  return Localized("element_" + std::string(convertToString(element, elementNames)));
}

std::string Character::heroTypeStr() const {
  return Localized("hero_type_" + std::string(convertToString(EntityType, heroTypeNames)));
}

std::string Character::heroSubTypeStr() const { return Localized("hero_subtype_" + EntitySubType); }

// The qualifier is required: inside the class the member of the same name hides the free function.
bool Character::IsReleased() const { return corvane::IsReleased(EntityData()); }

bool Character::IsUsableInCombat() const {
  const HeroData& kind = EntityData();
  return !(kind.isEvoHero || kind.isSkillHero || kind.isXpHero || kind.isRankHero || kind.isRankXpHero);
}

}  // namespace corvane
