/*
 * Builds a small mission with fixed numbers, so that effect tests can state exact results. The
 * constructor loads the game data with its own effect values, fills both teams and seeds the
 * random numbers. Tests then add effects with Put, send damage with Hit and count turns down with
 * Tick, all on the one mission that the fixture holds.
 */
#pragma once

#include "account/Team.h"
#include "battle/effects/EffectKind.h"
#include "battle/effects/EffectTypeAttribute.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/SmallHeroes.h"
#include "foundation/Random.h"
#include "gamedata/GameData.h"

namespace corvane {

/// Two against two of the same knight, with round stats and effect values. Tests call the rules themselves.
class SmallFight : public SmallHeroes {
 protected:
  SmallFight() {
    // The data is built once per process and shared, but made current again for each test, because
    // a test may have left other data in place.
    static const GameData::Share data = [] {
      // The values are appended to the game's own table; their leading newline keeps the first one
      // off the table's last row.
      Use({{"effects", OfTheGame("effects") + std::string(numbers)}});
      return GameData::CurrentShare();
    }();
    GameData::SetCurrent(data);
    Random::Seed(1);
    mission.emplace(std::make_shared<MissionInfo>(std::vector<std::shared_ptr<BattleEntity>>{Knight()},
                                                  "mission_story_1_1", MissionType::TestBattle),
                    true);
    mission->playerTeam = std::make_shared<Team>(QxGukey::NewRandom(), "");
    mission->opponentTeam = std::make_shared<Team>(QxGukey::NewRandom(), "");
    mission->playerTeam->teamType = TeamType::Player;
    // The player's units must be added first: hero() and ally() read places 0 and 1 of
    // allCharacters, the enemies places 2 and 3.
    for (Team* team : {mission->playerTeam.get(), mission->opponentTeam.get()})
      for (int i = 0; i < 2; ++i) {
        const auto unit = Knight();
        for (const auto& [stat, value] : stats) unit->SetStatBaseValue(stat, value);
        unit->SetCurrentHP(1000);
        team->addBattleEntity(unit, true);
        mission->allCharacters.push_back(unit.get());
      }
  }

  /// Applies the effect to the unit and starts it. Returns null if it was refused.
  CombatEffect* Put(BattleEntity& unit, const EffectRequest& request, BattleEntity* by = nullptr,
                    AttackRecord* record = nullptr) {
    return GiveEffect(*mission, by, unit, request, show, record);
  }
  CombatEffect* Put(BattleEntity& unit, EffectType type, std::int32_t duration = 3, BattleEntity* by = nullptr) {
    return Put(unit, {.type = type, .duration = duration}, by);
  }
  /// Hits the unit and returns the damage that its effects let through.
  float Hit(BattleEntity& unit, float damage, DamageType type = DamageType::Default, BattleEntity* by = nullptr,
            ElementType element = ElementType::None) {
    // The damage is written straight into the packet instead of being worked out by
    // evaluateAttack. Type and damage are set on each call, as the mission may hand back a packet
    // it already has.
    AttackPacket& packet = mission->GetOrCreatePacket(by ? *by : enemy(), &unit, element, FactionType::None, nullptr);
    packet.damageType = type;
    packet.actualDamageDealt = damage;
    unit.CheckDamage(*mission, packet, show);
    unit.TakeDamage(*mission, packet, show, "");
    return packet.actualDamageDealt;
  }
  /// Counts the effect down as the unit's turns do.
  void Tick(CombatEffect& effect) {
    // With fresh cleared, the first tick already counts, so two ticks end an effect that lasts 2
    // turns.
    effect.fresh = false;
    effect.tick(*mission, show);
    if (effect.duration < 1 && !effect.finished) effect.finish(*mission, show, nullptr, false);
    effect.target->EffectsDirty(*mission, show);
  }

  BattleEntity& hero() { return *mission->allCharacters[0]; }
  BattleEntity& ally() { return *mission->allCharacters[1]; }
  BattleEntity& enemy() { return *mission->allCharacters[2]; }
  BattleEntity& otherEnemy() { return *mission->allCharacters[3]; }

  // Optional because the mission can be built only after the constructor body has made the game
  // data current; a plain member would be built before that.
  std::optional<MissionInstance> mission;
  Show& show = Show::Silent();

 private:
  // Health and Power of 1000 make percentages easy to read, as 25 percent more is 1250, and zero
  // Crit and Dodge keep chance out of the results.
  static constexpr std::pair<StatType, float> stats[] = {
      {StatType::HP, 1000},   {StatType::Power, 1000}, {StatType::Armor, 0},
      {StatType::Speed, 100}, {StatType::Dodge, 0},    {StatType::Crit, 0},
      {StatType::Aim, 0},     {StatType::Amp, 1.5f},   {StatType::Initiative, 0}};
  static constexpr std::string_view numbers =
      "\npowerBuff_powerPerc,25\npowerBuffMult_powerPerc,25\ncritBuff_critPerc,15\n"
      "armorDebuff_armorPerc,40\nall_stat_debuff_perc,30\nspeedBuff_speedPerc,25\nspeedDebuff_speedPerc,20\n"
      "fortify_fortifyPerc,20\nhealBuff_healPerc,50\nhealDebuff_debuffPerc,50\nmarkDebuff_damagePerc,25\n"
      "damageOverTime_damagePerc,5\nhealOverTime_healPerc,10\nhealWard_healPerc,10\ndamnation_healPerc,50\n"
      "detonate_powerPerc,20\ndread_damagePerc,10\ndread_damagePerc_cleanse,5\nplague_damagePerc,10\n"
      "plague_spreadPerc,100\nreflectBuff_reflectPerc,30\nberserkBuff_powerPerc,30\nstealth_critResistPerc,50\n"
      "maxStatSteal_percent_speed,50\nmaxStatSteal_percent_hp,100";
};

}  // namespace corvane
