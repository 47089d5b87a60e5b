/*
 * Builds a small battle in memory for tests of abilities. The constructor sets up an empty mission
 * with two teams, and Friend and Foe fill them with knights of fixed stats. Give then attaches
 * abilities parsed from text, Put places effects without an ability, and Strike uses an ability
 * and returns the record of what happened. Random numbers start from a fixed seed, so a test draws
 * the same ones on each run.
 */
#pragma once

#include "account/Team.h"
#include "battle/abilities/Ability.h"
#include "battle/abilities/AbilityActivationRestriction.h"
#include "battle/effects/CombatEffect.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/SmallHeroes.h"
#include "foundation/Json.h"
#include "foundation/Random.h"
#include "gamedata/StoredForms.h"

namespace corvane {

/// Knights on two sides who hit for 1000 and have a health of 10000, without luck, dodging or armour.
class SmallBattle : public SmallHeroes {
 protected:
  // The mission is built from info, so info must stay declared before it: members are initialized
  // in the order of their declaration.
  SmallBattle() : info(std::make_shared<MissionInfo>(EmptyMission())), mission(info, true, nullptr) {
    Random::Seed(1);
    mission.playerTeam = info->primaryTeam;
    mission.opponentTeam = std::make_shared<Team>(QxGukey(), "");
  }

  // Adds a knight stripped of abilities to one side. Call it once per unit; tests rely on the
  // order of the calls when they compare lists of units.
  BattleEntity& Add(TeamType side) {
    const auto knight = Knight();
    knight->Abilities.clear();
    knight->PassiveAbilities.clear();
    knight->PassivesChanged();
    const auto& team = mission.getTeam(side);
    team->teamType = side;
    team->addBattleEntity(knight, true);
    // This is a plain pointer that does not keep the knight alive.
    mission.allCharacters.push_back(knight.get());
    for (const auto& [stat, value] : std::initializer_list<std::pair<StatType, float>>{{StatType::Power, 1000},
                                                                                       {StatType::HP, 10000},
                                                                                       {StatType::Armor, 0},
                                                                                       {StatType::Crit, 0},
                                                                                       {StatType::Dodge, 0}})
      knight->SetStatBaseValue(stat, value);
    // Current health is set apart from the HP stat and after it, so the knight starts at its full
    // 10000.
    knight->SetCurrentHP(10000);
    return *knight;
  }
  BattleEntity& Friend() { return Add(TeamType::Player); }
  BattleEntity& Foe() { return Add(TeamType::Opponent); }

  /// Parses the content of an ability's definition.
  static std::shared_ptr<const AbilityXML> Rules(std::string_view text) {
    return std::make_shared<const AbilityXML>(
        FromXml<AbilityXML>("<ability><anim>strike</anim>" + std::string(text) + "</ability>", "test"));
  }
  // The index is the number of abilities before the new one is added, so the first gets 0. An
  // ability with passives is shared between both lists, and PassivesChanged must follow the
  // change, as in Add.
  static Ability& Give(BattleEntity& unit, std::string_view text, std::int32_t upgrades = 0) {
    const auto index = static_cast<std::int32_t>(unit.Abilities.size());
    unit.Abilities.push_back(std::make_shared<Ability>(Rules(text), unit, upgrades, index));
    Ability& ability = *unit.Abilities.back();
    if (!ability.passives.empty()) unit.PassiveAbilities.push_back(unit.Abilities.back());
    unit.PassivesChanged();
    return ability;
  }

  // The record is made first because apply writes the hits into it. The attacker is the ability's
  // own parent.
  std::unique_ptr<AttackRecord> Strike(Ability& ability, BattleEntity& target) {
    auto record = std::make_unique<AttackRecord>(&ability.parent(), &ability, &target);
    ability.apply(mission, ability.parent(), target, *record);
    return record;
  }
  // Returns null if the unit does not take the effect. The effect has no applier, so nothing can
  // depend on an attacker's stats.
  CombatEffect* Put(EffectType type, BattleEntity& on, float data1 = 0, std::int32_t duration = 3) {
    CombatEffect& effect =
        CombatEffect::factory(mission, nullptr, on, {.type = type, .duration = duration, .data1 = data1});
    return on.addEffect(mission, nullptr, effect, show, nullptr) ? &effect : nullptr;
  }

  std::shared_ptr<MissionInfo> info;
  MissionInstance mission;
  Show& show = Show::Silent();

 private:
  // The stages are empty because tests add their units by hand with Add.
  static JsonObject EmptyMission() {
    return {{"primaryTeam", Team(QxGukey(), "").ToJson()}, {"missionType", "Battle"}, {"stages", JsonArray()}};
  }
};

}  // namespace corvane
