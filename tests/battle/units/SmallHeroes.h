/*
 * Gives tests a small, fixed set of game tables and a knight built from them. Use() makes these
 * tables the current GameData and is called by the constructor, so heroes can be made from the
 * first line of a test. Knight() then builds paladin_fire with the wanted growth. Tests compute
 * their expected numbers from these rows, so changing a row changes results there.
 */
#pragma once

#include <gtest/gtest.h>

#include "assets/Assets.h"
#include "battle/units/Character.h"
#include "gamedata/GameData.h"
#include "support/LogLines.h"
#include "support/SmallGameData.h"

namespace corvane {

/// A few heroes with round numbers.
class SmallHeroes : public testing::Test {
 protected:
  // Reads a table as the game has it; the effect tables are taken over this way instead of being
  // written out here.
  static std::string OfTheGame(const char* table) { return std::string(Assets::Read("gamedata", table).Text()); }
  static void Use(Texts more = {}) {
    Texts files = {
        {"heroes",
         "heroKey,heroName,element,faction,natStars,ascendedXmlName,powerMod,powerModA,powerBonusArtifact,"
         "critBonusArtifact,statMod1,statMod2,ability1upgrades,ability2upgrades,ability1upgradesA,xpHero,fusionXpBonus,"
         "ascendedFusionXpBonus\n"
         "paladin_fire,paladin,fire,fae,5,paladin_fire_a,1,2,0.1,0.05,powerPercent,high-hpPercent,5,5,8,,1,2\n"
         "egg_fire,egg,fire,,3,,,,,,,,,,,TRUE,1,1\n"
         "egg_water,egg,water,,3,,,,,,,,,,,TRUE,1,1"},
        {"hero_stars",
         "stars,starCount,maxLevel,powerBase,armorBase,hpBase,speedBase,dodgeBase,critBase,powerScoreBase,"
         "starPowerScoreMultiplier,levelPowerScoreMultiplier\n"
         "0,0,1\n1,1,2\n2,2,2\n3,3,2,10,10,100,20,,,1,1,1\n4,4,3\n5,5,3,1000,300,10000,20,0.1,0.5,101,1.5,0.5\n"
         "6,6,4,1000,300,10000,20,0.1,0.5,101,2,1"},
        {"hero_levels",
         "starsAndLevel,xpRequired,sacrificeXp\n3_1,0,3\n3_2,10,5\n5_1,0,3\n5_2,10,5\n5_3,30,7\n5_4,60,9\n"
         "6_1,0,50\n6_2,20,60\n6_3,50,70\n6_4,90,80"},
        {"rank_stats",
         "key,maxRankXP,rankmod_power,rankmod_crit,rankmod_weakhitchance\nnat5_r1,100\n"
         "nat5_r2,200,1.5,1.25,1.1"},
        {"effects", OfTheGame("effects")},
        {"combat_effects", OfTheGame("combat_effects")},
        {"npc_stat_mods", "key,med-powerPercent,high-hpPercent\nhard,20,50"},
        {"node_levels", "nodeLevel,statModKey\n0,\n1,hard"},
        {"game_defs", R"({"max_hero_level": 4, "max_hero_level_xp": 4, "rankup_version": 1,
                          "stat_floors": {"Armor": 50, "Speed": 40},
                          "ascensionPowerScoreMultiplier": 2, "sameElementNonBattleHeroFusionBonus": 1.5})"}};
    // A table in more replaces the whole table of that name, not single rows.
    for (auto& [name, text] : more) files.insert_or_assign(name, std::move(text));
    GameData::SetCurrent(SmallGameData(std::move(files)));
  }
  // Each call draws a new random ID, so two knights are different units even with the same growth.
  static std::shared_ptr<Character> Knight(const Character::Growth& growth = {.stars = 5}) {
    return Character::factoryBaseCharacterWithLevel("paladin_fire", growth, QxGukey::NewRandom());
  }
  // The member log is constructed before this body runs, so messages from loading the tables are
  // caught too.
  SmallHeroes() { Use(); }

  const LogLines log;  // hides errors about these heroes' missing definitions
};

}  // namespace corvane
