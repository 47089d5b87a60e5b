#include "battle/units/Character.h"

#include "account/ClientAccountData.h"
#include "battle/abilities/Ability.h"
#include "battle/units/HeroTables.h"
#include "foundation/EnumTable.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "gamedata/FromGameData.h"
#include "gamedata/HeroLookups.h"
#include "protocol/hero.h"

namespace corvane {

std::shared_ptr<Character> Character::fromInventoryItem(const QxItem_HeroItem& item) {
  const HeroData* kind = FindHero(item.heroKey);
  if (!kind) {
    Logger::Error("Exception creating character", Logger::LocalAndRemote,
                  {{"xmlname", item.heroKey}, {"ascended", item.isAscended ? "True" : "False"}});
    return nullptr;
  }
  const std::shared_ptr<Character> hero(new Character(kind->heroKey, item.uniqueID));
  hero->ownerGukey_ = item.ownerGukey;
  hero->hasArtifactInSummary_ = hero->IsArtifactEquipped = item.hasArtifact;
  hero->AbilityUpgradeCount.assign(6, 0);
  hero->updateFromInventoryItem(item);
  return hero;
}

std::shared_ptr<Character> Character::factoryBaseCharacterWithLevel(std::string_view baseXMLName, const Growth& growth,
                                                                    const QxGukey& uniqueID) {
  QxItem_HeroItem item;
  item.uniqueID = uniqueID;
  item.heroKey = baseXMLName;
  item.stars = growth.stars;
  item.xp = FromGameData<HeroTables>()->xpRequiredForLevelAtStars(growth.level, growth.stars);
  if (item.xp == HeroTables::outOfReach)
    Logger::Warning("Unable to find xpRequired for Lvl and Stars", Logger::LocalAndRemote,
                    {{"level", std::to_string(growth.level)}, {"star", std::to_string(growth.stars)}});
  item.rank = growth.rank;
  item.isAscended = growth.ascended;
  return fromInventoryItem(item);
}

std::shared_ptr<Character> Character::FromHeroKey(std::string_view heroKey) {
  Growth growth{.ascended = heroKey.ends_with("_a")};
  if (growth.ascended) heroKey.remove_suffix(2);
  if (const HeroData* kind = FindHero(heroKey)) {
    growth.stars = kind->natStars;
    if (kind->isXpHero || kind->isEvoHero || kind->isRankXpHero)
      growth.level = FromGameData<HeroTables>()->AtStars(kind->natStars).maxLevel;
  }
  return factoryBaseCharacterWithLevel(heroKey, growth, QxGukey::NewRandom());
}

std::shared_ptr<Character> Character::factoryFromHeroString(std::string_view heroString) {
  if (heroString.empty()) return nullptr;
  const auto parts = SplitAll(heroString, ' ');
  const auto number = [&](std::size_t part, std::int32_t fallback) {
    std::int32_t value = fallback;
    if (part < parts.size()) std::from_chars(parts[part].begin(), parts[part].end(), value);
    return value;
  };
  const Growth growth{.stars = number(1, 0),
                      .level = number(2, 0),
                      .rank = number(4, 1),
                      .ascended = parts.size() > 3 && parts[3] == "true"};
  if (parts.size() < 4 || growth.stars < 1 || growth.level < 1) {
    Logger::Error("Incomplete description of a hero", Logger::LocalAndRemote, {{"hero", std::string(heroString)}});
    return nullptr;
  }
  return factoryBaseCharacterWithLevel(parts[0], growth);
}

std::shared_ptr<BattleEntity> Character::Clone() const {
  const std::shared_ptr<Character> clone(new Character(BaseXMLName, uniqueID));
  static_cast<UnitTraits&>(*clone) = *this;
  clone->ownerGukey_ = ownerGukey_;
  clone->statAscensionCount_ = statAscensionCount_;
  clone->equipment_ = equipment_;
  clone->unloadedEquipment_ = unloadedEquipment_;
  clone->hasLoadedEquipment_ = hasLoadedEquipment_;
  clone->hasArtifactInSummary_ = hasArtifactInSummary_;
  clone->statModOverrides = statModOverrides;

  clone->ReloadXML();
  clone->ReloadAbilities();
  clone->IsArtifactEquipped = IsArtifactEquipped;
  clone->Dead = Dead;
  for (std::size_t i = 0; i < std::min(Abilities.size(), clone->Abilities.size()); ++i)
    clone->Abilities[i]->active = Abilities[i]->active;
  for (const auto& [stat, name] : statTypeNames) clone->SetStatBaseValue(stat, getBaseValue(stat, true, true));
  return clone;
}

void Character::updateFromInventoryItem(const QxItem_HeroItem& item) {
  prevLevel = Level();
  prevStars = Stars;
  ReadHeroData();
  IsAscended = item.isAscended;
  Stars = item.stars;
  XP = item.xp;
  RankXP = item.rankXP;
  Rank = std::max(1, item.rank);
  IsLocked = item.isLocked;
  CommanderSkillDisabled = item.commanderSkillDisabled;
  if (!item.abilityUpgradeCount.empty()) AbilityUpgradeCount = item.abilityUpgradeCount;
  for (std::int32_t& count : AbilityUpgradeCount) count = std::clamp(count, 0, 100);  // so that sums don't overflow
  statAscensionCount_.clear();
  for (const QxFloatProperty& count : item.statAscensionCount)
    if (const auto stat = FindEnum(count.key, statTypeNames))
      statAscensionCount_[*stat] = TruncateToInt32(count.value);
    else
      Logger::Error("A hero has an ascension bonus for an unknown stat", Logger::LocalAndRemote,
                    {{"hero", BaseXMLName}, {"stat", count.key}});
  InitializeStats();
  ReloadXML();
  updateEquipment(item.equippedSlots);
}

void Character::updateFromServerXpMessage(const QxHero_XpUpdateMessage& message) {
  XP = message.newXp;
  RankXP = message.newRankXP;
  GrowthChanged();
  InitializeStats();
  if (hasLoadedEquipment_) SetCurrentHP(getStatValue(StatType::HP));
}

void Character::ResetToDefault() {
  ForgetEffects();
  InitializeStats();
  SetCurrentHP(getStatValue(StatType::HP));
  ReloadAbilities();
}

void Character::SetOwnerGukey(const QxGukey& owner) {
  ownerGukey_ = owner;
  GrowthChanged();
}

bool Character::NotOwnedByLocalPlayer() const {
  return ownerGukey_.IsEmpty() || !Session::Current().HasLocalPlayer() || LocalPlayer().KesplayerGukey() != ownerGukey_;
}

}  // namespace corvane
