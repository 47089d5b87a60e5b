/*
 * Sets up a unit from its hero definition, answers questions about its identity, and starts
 * missions and stages for it. MissionBegin and StageBegin pass the event on to the abilities, and
 * StageBegin then to the effects. Both end by marking the stats as outdated, since those calls may
 * have changed what the stats depend on.
 */
#include "battle/units/BattleEntity.h"

#include "battle/abilities/Ability.h"
#include "battle/effects/CombatEffect.h"
#include "battle/flow/BaseMissionData.h"
#include "battle/flow/BattleTrace.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/EnhancementBonus.h"
#include "battle/units/HeroTables.h"
#include "foundation/EnumTable.h"
#include "gamedata/FromGameData.h"

namespace corvane {
namespace {

bool IsNamed(std::string_view wanted, std::string_view name, bool emptyOK) {
  // An empty filter gives the caller's choice instead of a comparison.
  return wanted.empty() ? emptyOK : EqualsIgnoringCase(wanted, name);
}

/// Visits abilities, then passive ones that are not among them.
template <class Visit>
void ForEachAbility(const BattleEntity& unit, Visit&& visit) {
  for (const auto& ability : unit.Abilities) visit(*ability);
  // An ability can be in both lists. Comparing the pointers makes sure that it is visited once.
  for (const auto& ability : unit.PassiveAbilities)
    if (std::ranges::count(unit.Abilities, ability) == 0) visit(*ability);
}

}  // namespace

BattleEntity::BattleEntity(std::string_view baseXMLName, const QxGukey& uniqueID)
    : InventoryItem(QxItem_InventoryType::Hero, uniqueID) {
  BaseXMLName = baseXMLName;
  ReadHeroData();
}

BattleEntity::~BattleEntity() = default;

void BattleEntity::ReadHeroData() {
  // Holding a share keeps heroData_ valid, which points into this data, even after newer game data
  // becomes current.
  heroDataShare_ = GameData::CurrentShare();
  heroData_ = &heroDataShare_->heroData[BaseXMLName];
  tables_ = FromGameData<HeroTables>();
  NaturalStars = heroData_->natStars;
  EntityType = heroData_->heroType;
  EntitySubType = heroData_->subType;
  Element = heroData_->element;
  Faction = heroData_->faction;
  Archetype = heroData_->archetype;
  // Without an archetype, the name up to its last underscore is used: "knight_red_3" gives
  // "knight_red". A name without an underscore is used whole.
  if (const std::size_t end = BaseXMLName.rfind('_'); Archetype.empty()) Archetype = BaseXMLName.substr(0, end);
  GrowthChanged();
}

const std::string& BattleEntity::XmlName() const {
  // An ascended unit without an ascended name keeps its base name.
  return IsAscended && IsAscendable() ? heroData_->ascendedXmlName : BaseXMLName;
}

// Player and Ally form one side, Opponent the other. Any other type matches nothing, not even
// itself.
bool BattleEntity::IsSameTeam(TeamType a, TeamType b) {
  const auto isPlayers = [](TeamType team) { return team == TeamType::Player || team == TeamType::Ally; };
  return isPlayers(a) ? isPlayers(b) : a == TeamType::Opponent && b == TeamType::Opponent;
}

bool BattleEntity::IsElement(std::string_view name, bool emptyOK) const {
  return IsNamed(name, convertToString(Element, elementNames), emptyOK);
}

bool BattleEntity::IsFaction(std::string_view name, bool emptyOK) const {
  return IsNamed(name, convertToString(Faction, factionNames), emptyOK);
}

bool BattleEntity::IsRole(std::string_view name, bool emptyOK) const { return IsNamed(name, EntitySubType, emptyOK); }

std::string BattleEntity::GetTelemetryContextString() const {
  // Ranks from 2 on continue the count of stars: 6 stars with rank 3 give 8, with rank 1 they give
  // 6.
  return XmlName() + ',' + std::to_string(Rank >= 2 ? Stars + Rank - 1 : Stars) + ',' + std::to_string(Level());
}

std::int32_t BattleEntity::EnhancementBonusOfTypeCount(QxEquipment_SetType type) const {
  return static_cast<std::int32_t>(
      std::ranges::count_if(EnhancementBonuses, [type](const auto& bonus) { return bonus->setType == type; }));
}

void BattleEntity::MissionBegin(MissionInstance& mission, AreaRestriction area, const Team& team, Show& show) {
  GrowthChanged();  // commander skills may have changed since it was created
  // Must follow GrowthChanged, so that the unit is filled up to its recalculated maximum. It also
  // precedes the abilities, which therefore start from full health.
  if (maxHPOnMissionBegin) SetCurrentHP(getStatValue(StatType::HP));
  ForEachAbility(*this, [&](Ability& ability) { ability.missionBegin(mission, area, team, show); });
  OnMissionBegin();
  StatsChanged();
}

void BattleEntity::StageBegin(MissionInstance& mission, int stage, AreaRestriction, Show& show, StageBeginPhase phase) {
  if (BattleTrace::attacks) BattleTrace::Say({"stageBegin for ", XmlName()});
  // The unit is both attacker and original target, without an ability. One record collects the
  // results of all its abilities in this phase.
  AttackRecord record(this, nullptr, this);
  ForEachAbility(*this, [&](Ability& ability) { ability.stageBegin(mission, stage, show, &record, phase); });
  ForEachEffect(Hook::StageBegin, mission, show, [&](CombatEffect& effect) {
    effect.stageBegin(mission, stage, show, phase);
    // Returning false would end the loop and skip the remaining effects.
    return true;
  });
  StatsChanged();
}

}  // namespace corvane
