/*
 * Defines the kinds of mission and two constant tables that pair each kind with text. One table
 * holds the names used in XML and is found through XmlNames, the other holds the names used in
 * recorded battles. Both are plain arrays of pairs, so a lookup works in either direction by
 * searching them.
 */
#pragma once

#include <cstdint>
#include <string_view>
#include <utility>

namespace corvane {

// The values count up from 0 in the order of declaration: Battle is 0, Explore is 6 and Unknown is
// 25. Inserting or moving an enumerator changes the numbers of those after it, which matters
// wherever the number itself is stored or sent.
enum class MissionType : std::int32_t {
  Battle,
  StoryBattleOrRaid,
  TempleBattle,
  HeroEventBattle,
  HeroVaultBattle,
  RegionRaid,
  Explore,
  MineDefense,
  SetFriendlyDefense,
  FriendlyBattle,
  Arena,
  TestBattle,
  QuestMission,
  GuildWarPvE,
  GuildWarPvP,
  GuildWar2PvE,
  GuildWar2PvP,
  GuildWar2Deploy,
  PathOfTheAncients,
  Tournament,
  DungeonEventBattle,
  Coop2VBoss,
  CorvaneRaid,
  StoryBattle,
  AerodromBattle,
  Unknown
};

// These names cannot be derived from the enumerators: Battle is "default", PathOfTheAncients is
// "pota" and Unknown is "none". A new enumerator needs a row here and another in
// missionTypeMembers, because the compiler does not report a missing one.
constexpr std::pair<MissionType, std::string_view> missionTypeNames[] = {
    {MissionType::Battle, "default"},
    {MissionType::StoryBattleOrRaid, "raidable"},
    {MissionType::TempleBattle, "temple"},
    {MissionType::HeroEventBattle, "hero_event"},
    {MissionType::HeroVaultBattle, "hero_vault"},
    {MissionType::RegionRaid, "region_raid"},
    {MissionType::Explore, "explore"},
    {MissionType::MineDefense, "mine"},
    {MissionType::SetFriendlyDefense, "set_defense"},
    {MissionType::FriendlyBattle, "friendly"},
    {MissionType::Arena, "arena"},
    {MissionType::TestBattle, "test"},
    {MissionType::QuestMission, "quest_mission"},
    {MissionType::GuildWarPvE, "guild_war_pve"},
    {MissionType::GuildWarPvP, "guild_war_pvp"},
    {MissionType::GuildWar2PvE, "guild_war2_pve"},
    {MissionType::GuildWar2PvP, "guild_war2_pvp"},
    {MissionType::GuildWar2Deploy, "guild_war2_deploy"},
    {MissionType::PathOfTheAncients, "pota"},
    {MissionType::Tournament, "tournament"},
    {MissionType::DungeonEventBattle, "dungeon_event"},
    {MissionType::Coop2VBoss, "coop"},
    {MissionType::CorvaneRaid, "corvane_raid"},
    {MissionType::StoryBattle, "story"},
    {MissionType::AerodromBattle, "aerodrome"},
    {MissionType::Unknown, "none"}};
// The argument's value is ignored. Its type alone selects this overload, so generic code can ask
// for the table of an enum, and the array is returned by reference without a copy.
constexpr const auto& XmlNames(MissionType) { return missionTypeNames; }

/// Names in recorded battles.
constexpr std::pair<MissionType, std::string_view> missionTypeMembers[] = {
    {MissionType::Battle, "Battle"},
    {MissionType::StoryBattleOrRaid, "StoryBattleOrRaid"},
    {MissionType::TempleBattle, "TempleBattle"},
    {MissionType::HeroEventBattle, "HeroEventBattle"},
    {MissionType::HeroVaultBattle, "HeroVaultBattle"},
    {MissionType::RegionRaid, "RegionRaid"},
    {MissionType::Explore, "Explore"},
    {MissionType::MineDefense, "MineDefense"},
    {MissionType::SetFriendlyDefense, "SetFriendlyDefense"},
    {MissionType::FriendlyBattle, "FriendlyBattle"},
    {MissionType::Arena, "Arena"},
    {MissionType::TestBattle, "TestBattle"},
    {MissionType::QuestMission, "QuestMission"},
    {MissionType::GuildWarPvE, "GuildWarPvE"},
    {MissionType::GuildWarPvP, "GuildWarPvP"},
    {MissionType::GuildWar2PvE, "GuildWar2PvE"},
    {MissionType::GuildWar2PvP, "GuildWar2PvP"},
    {MissionType::GuildWar2Deploy, "GuildWar2Deploy"},
    {MissionType::PathOfTheAncients, "PathOfTheAncients"},
    {MissionType::Tournament, "Tournament"},
    {MissionType::DungeonEventBattle, "DungeonEventBattle"},
    {MissionType::Coop2VBoss, "Coop2VBoss"},
    {MissionType::CorvaneRaid, "CorvaneRaid"},
    {MissionType::StoryBattle, "StoryBattle"},
    {MissionType::AerodromBattle, "AerodromBattle"},
    {MissionType::Unknown, "Unknown"}};

}  // namespace corvane
