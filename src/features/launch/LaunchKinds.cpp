#include "features/launch/LaunchKinds.h"

#include <algorithm>

#include "battle/flow/MissionType.h"

namespace corvane {
namespace {

using enum LaunchKind::Enemies;
constexpr const char* defendButton = "missionlaunch_button_defend";

constexpr std::pair<MissionType, LaunchKind> kinds[] = {
    {MissionType::Battle, {.currency = "energy", .enemies = Shown}},
    {MissionType::StoryBattle, {.currency = "energy", .enemies = Shown}},
    {MissionType::StoryBattleOrRaid, {.currency = "energy", .enemies = Shown, .canRaid = true}},
    {MissionType::TempleBattle, {.currency = "temple_key", .enemies = Shown, .canRaid = true}},
    {MissionType::HeroEventBattle, {.currency = "hero_event_energy", .enemies = Shown, .canRaid = true}},
    {MissionType::HeroVaultBattle, {.currency = "hero_vault_energy", .enemies = Shown, .canRaid = true}},
    {MissionType::DungeonEventBattle, {.currency = "dungeon_event_key", .enemies = Shown, .canRaid = true}},
    {MissionType::PathOfTheAncients, {.currency = "energy", .enemies = Shown, .hasAttackOrder = false}},
    {MissionType::Arena,
     {.currency = "arena_energy",
      .secondCurrency = "soft_currency",
      .enemies = Shown,
      .hasAttackOrder = false,
      .canRaid = true}},
    {MissionType::GuildWarPvE, {.currency = "guild_war_energy", .enemies = Shown, .hasAttackOrder = false}},
    {MissionType::GuildWarPvP, {.currency = "guild_war_energy", .enemies = Shown, .hasAttackOrder = false}},
    {MissionType::GuildWar2PvE, {.currency = "guild_war_energy", .enemies = Shown, .hasAttackOrder = false}},
    {MissionType::GuildWar2PvP, {.currency = "guild_war_energy", .enemies = Shown, .hasAttackOrder = false}},
    {MissionType::GuildWar2Deploy,
     {.enemies = Shown, .hasAttackOrder = false, .title = "guildwar2_travel_title", .button = "guildwar2_travel"}},
    {MissionType::FriendlyBattle, {.enemies = Shown, .hasAttackOrder = false}},
    {MissionType::Tournament, {.enemies = Hidden, .hasAttackOrder = false}},
    {MissionType::RegionRaid, {.currency = "energy", .title = "missionlaunch_title_raid", .button = nullptr}},
    {MissionType::Explore, {.title = "missionlaunch_title_explore", .button = "missionlaunch_button_explore"}},
    {MissionType::MineDefense, {.title = "missionlaunch_title_defend", .button = defendButton}},
    {MissionType::SetFriendlyDefense,
     {.hasAttackOrder = false, .title = "missionlaunch_title_defend", .button = defendButton}},
};

}  // namespace

const LaunchKind& LaunchKind::Of(MissionType type) {
  static constexpr LaunchKind plain;
  const auto* found = std::ranges::find(kinds, type, &std::pair<MissionType, LaunchKind>::first);
  return found == std::end(kinds) ? plain : found->second;
}

bool LaunchKind::IsDefense() const { return button == defendButton; }

}  // namespace corvane
