#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/abilities/Ability.h"
#include "battle/flow/BattleHost.h"
#include "battle/units/Character.h"
#include "battle/units/EnhancementBonus.h"
#include "battle/units/HeroTables.h"
#include "foundation/EnumTable.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameData.h"
#include "gamedata/HeroLookups.h"

namespace corvane {

// --- equipped pieces ---

void Character::ReportUnlessEquipmentIsLoaded(const char* what) const {
  if (!hasLoadedEquipment_)
    Logger::Error("trying to call " + std::string(what) + " before equipment has been loaded!", Logger::LocalAndRemote);
}

const std::vector<std::shared_ptr<Equipment>>& Character::GetEquipment() const {
  ReportUnlessEquipmentIsLoaded("GetEquipment");
  return equipment_;
}

std::shared_ptr<Equipment> Character::getEquipmentInSlot(QxEquipment_SlotType slot) const {
  ReportUnlessEquipmentIsLoaded("GetEquipmentInSlot");
  const auto found = std::ranges::find(equipment_, slot, [](const auto& piece) { return piece->slot; });
  return found == equipment_.end() ? nullptr : *found;
}

std::int32_t Character::GetEquipmentCount() const {
  return static_cast<std::int32_t>(hasLoadedEquipment_ ? equipment_.size() : unloadedEquipment_.size());
}

bool Character::CanEquipItem(const Equipment& piece) const {
  const std::string archetype = piece.GetRequiredArchetype();
  return archetype.empty() || archetype == Archetype;
}

void Character::equipEquipment(std::shared_ptr<Equipment> piece, QxEquipment_SlotType slot,
                               bool shouldReloadAbilities) {
  std::erase_if(equipment_, [slot](const auto& worn) { return worn->slot == slot; });
  const bool changesAbilities = !piece || !piece->abilityKey.empty();
  if (piece) equipment_.push_back(std::move(piece));
  GrowthChanged();
  if (shouldReloadAbilities && changesAbilities) ReloadAbilities();
}

void Character::updateEquipment(std::span<const QxEquipment_EquipmentSlot> equippedSlots) {
  const bool isOwn = !NotOwnedByLocalPlayer();
  unloadedEquipment_.clear();
  hasLoadedEquipment_ = true;
  for (const auto& [slot, name] : QxEquipment_SlotType_Names) {
    QxEquipment_EquipmentSlot given;
    for (const QxEquipment_EquipmentSlot& equipped : equippedSlots)
      if (equipped.slotType == slot) given = equipped;
    const bool isTaken = !given.itemID.IsEmpty();
    auto piece = isTaken && isOwn ? LocalPlayer().getEquipmentByID(given.itemID) : nullptr;
    if (isTaken) unloadedEquipment_.push_back(given);
    if (isTaken && !piece)
      hasLoadedEquipment_ = false;
    else
      equipEquipment(std::move(piece), slot, false);
  }
  if (hasLoadedEquipment_)
    unloadedEquipment_.clear();
  else
    IsArtifactEquipped = hasArtifactInSummary_;
  ReloadAbilities();
  if (hasLoadedEquipment_) SetCurrentHP(getStatValue(StatType::HP));
}

void Character::LoadEquipmentIfNeeded(std::vector<std::shared_ptr<Character>> characters,
                                      std::function<void()> onLoaded) {
  if (std::erase(characters, nullptr) > 0)
    Logger::Error("LoadEquipmentIfNeeded: Character is null", Logger::LocalAndRemote);
  std::erase_if(characters, [](const auto& hero) { return hero->hasLoadedEquipment_; });
  std::vector<QxGukey> ids;
  for (const auto& hero : characters) ids.push_back(hero->uniqueID);
  LocalPlayer().LoadCharacterEquipment(ids, [characters = std::move(characters), onLoaded = std::move(onLoaded)] {
    for (const auto& hero : characters) {
      if (hero->hasLoadedEquipment_) continue;
      hero->hasLoadedEquipment_ = true;
      hero->updateEquipment(std::exchange(hero->unloadedEquipment_, {}));
    }
    if (onLoaded) onLoaded();
  });
}

// --- bonuses ---

void Character::OnReloadAbilities(std::int32_t nextIndex) {
  if (!hasLoadedEquipment_) return;
  const auto add = [&](const auto& item, Ability::Source source) {
    if (item.abilityKey.empty()) return;
    const auto rules = Definitions::Load<AbilityXML>(item.abilityKey);
    if (!rules) return;
    Ability& ability = AddAbility(rules, nextIndex++, item.level - 1);
    ability.source = source;
    ability.sourceStars = item.stars;
  };
  for (const auto& piece : equipment_) {
    add(*piece, Ability::Source::Equipment);
    for (const Equipment::JewelSlot& socket : piece->jewelSlots)
      if (socket.jewel) add(*socket.jewel, Ability::Source::Jewel);
  }
  RefreshSetBonuses();
}

void Character::RefreshSetBonuses() {
  IsArtifactEquipped = false;
  EnhancementBonuses.clear();
  std::vector<std::pair<QxEquipment_SetType, std::int32_t>> sets;  // in order of appearance
  for (const auto& piece : equipment_) {
    IsArtifactEquipped |= piece->IsArtifact();
    const auto set = std::ranges::find(sets, piece->setType, &std::pair<QxEquipment_SetType, std::int32_t>::first);
    if (set == sets.end())
      sets.emplace_back(piece->setType, 1);
    else
      ++set->second;
  }
  for (const auto& [set, count] : sets) {
    const Row row = GameData::Current().equipmentSetData.Find(convertToString(set, QxEquipment_SetType_Names));
    const std::int32_t required = row ? row.GetOr("equipmentCountRequired", 10) : 0;
    for (std::int32_t i = 0; required > 0 && i < count / required; ++i) {
      auto bonus = EnhancementBonus::factory(set, *this);
      if (!bonus) continue;
      if (bonus->passive) PassiveAbilities.push_back(bonus->passive);
      EnhancementBonuses.push_back(std::move(bonus));
    }
  }
  GrowthChanged();
}

void Character::AddGrowthStats(StatPart::Source source, StatSums& sums) const {
  if (source == StatPart::Source::StatAscension) {
    for (const auto& [stat, count] : statAscensionCount_)
      if (count > 0) sums.AddPart(stat, static_cast<float>(count) * getStatAscensionMult(stat) / 100);
  } else if (source == StatPart::Source::EquipmentBonus) {
    for (const auto& piece : equipment_) piece->AddStats(sums);
  } else if (source == StatPart::Source::CommanderSkill && !CommanderSkillDisabled && !ownerGukey_.IsEmpty()) {
    for (const auto& [stat, name] : statTypeNames) {
      const float points = BattleHost::Current().CommanderSkill(*this, stat);
      if (stat == StatType::Speed)
        sums[stat].add += points;
      else
        sums.AddPart(stat, points / 100);
    }
  }
}

void Character::OnMissionBegin() { ReportUnlessEquipmentIsLoaded("mission begin"); }

std::int32_t Character::GetPowerScore() const {
  if (powerScore_) return *powerScore_;
  const HeroData& kind = EntityData();
  if (kind.isEvoHero || kind.isXpHero || kind.isRankXpHero) return *(powerScore_ = 1);

  const HeroTables::Stars& born = Tables().AtStars(NaturalStars);
  const float base = born.bases[StatType::PowerScore];
  const float ascension = IsAscended ? GameData::Current().gameDefs.GetOr("ascensionPowerScoreMultiplier", 1.0f) : 1.0f;
  std::int32_t score = RoundToInt32((base * born.starPowerScoreMultiplier +
                                     base * (static_cast<float>(Level() - 1) * born.levelPowerScoreMultiplier)) *
                                    ascension);
  for (const auto& piece : equipment_) score = SaturatingAdd(score, piece->getPowerScore());
  return *(powerScore_ = score);
}

}  // namespace corvane
