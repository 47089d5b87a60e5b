/*
 * Connects each file of the game data with the member that it fills. `ReadFiles` first registers
 * one job per file on a local collector, and the last call runs them all in parallel. The order of
 * the lines therefore has no meaning, and a reader can't rely on what another one produces. Where
 * one file fills several members, a single reader does it; values that need finished tables are
 * derived later, in the constructor of `GameData`.
 */
#include "gamedata/GameDataFiles.h"

#include "foundation/TextTools.h"

namespace corvane {
namespace {

/// Reads the heroes of each group. A blank after a comma is part of the next name.
Keyed<std::vector<std::string>> GroupsOf(const CSVRowByKey& table) {
  Keyed<std::vector<std::string>> groups(table.FileName());
  for (const Row row : table) {
    const std::string heroes = row.GetOr("heroes", "");
    const auto names = Split(heroes, ',');
    // A group without names gets a warning and no entry in the result. Loading goes on, so code
    // that looks up a group must expect that it is absent even though the table has its row.
    if (names.empty())
      Logger::Warning("Hero Group is missing heroes", Logger::LocalAndRemote, {{"group", std::string(row.Key())}});
    else
      groups.Put(row.Key(), {names.begin(), names.end()});
  }
  return groups;
}

}  // namespace

void GameData::ReadFiles(const Source& source) {
  constexpr auto Plain = Table::Cells::Plain;
  // Keeps a reference to `source` and jobs that point into this object. Both stay valid because
  // the jobs run before the function returns.
  GameDataFiles files(source);

  files.Add("game_defs", [this](const std::string& name, std::string_view text) {
    try {
      // Errors from here don't name the file. The handler puts it in front and turns each `Error`
      // into a FormatError, so a message "x" becomes "game_defs: x".
      ReadTunables(text);
    } catch (const Error& error) {
      throw FormatError(name + ": " + error.what());
    }
  });
  // The type of the member selects the overload of `Add`, and with it how the rows are stored.
  // Changing a member's type in the class therefore changes how its file is read.
  files.Add("currencies", currencyData);
  files.Add("player_account", accountData);
  files.Add("heroes", heroData);
  // Both members come from the same rows, so they are filled in one job and in this order. A
  // second job for the required points couldn't count on `heroLevelsData` being ready.
  files.Add("hero_levels", [this](const std::string& name, std::string_view text) {
    heroLevelsData = CSVRowByKey(name, text);
    heroLevelXPRequired = GameDataFiles::ValuesOf<std::int64_t>(heroLevelsData, "xpRequired");
  });
  files.Add("hero_groups", [this](const std::string& name, std::string_view text) {
    heroGroupData = CSVRowByKey(name, text);
    heroGroups = GroupsOf(heroGroupData);
  });
  // Keeps one cell per row; the rest of the table is dropped after reading.
  files.AddColumn("summon_carousel_heroes", "heroGroup", summonCarouselHeroes);
  files.Add("hero_stars", heroStarsData);
  files.Add("npc_stat_mods", npcStatModData);
  // Several rows can share a value in this column, so a lookup gives a group of rows instead of a
  // single one.
  files.Add("hero_ascension_costs", statAscensionCosts, "ascensionCostTable");

  files.Add("map_dumps", mapDumpData);
  files.Add("zones", zoneData);
  files.Add("story_regions", storyRegionData);
  files.Add("region_types", regionTypesData);
  files.Add("region_levels", regionLevelsData);
  // Without the last argument `Add` uses `Cells::Typed`. Code that reads the rows depends on this
  // choice, so change both together.
  files.Add("node_types", nodeTypesData, Plain);
  files.Add("node_levels", nodeLevelsData);
  files.Add("item_drops", itemDropsData);
  files.Add("explore_times", exploreTimesData);
  files.Add("difficulties", difficultyData);
  // The source receives the names exactly as written, so the mixed case here has to match the name
  // of the file.
  files.Add("storyDifficulties", storyDifficultyData);
  files.Add("quest_convos", questConvosData);
  files.Add("quest_mission_info", questMissionData);
  files.Add("mines", minesData);
  files.Add("timed_modifiers", timedModifierData, Plain);

  files.Add("quest_achievement_mapping", questAchievementData);
  files.Add("buildings", buildingsData);
  files.Add("building_levels", buildingLevelsData);
  files.Add("hero_regular_inventory", heroRegularInventoryData);
  files.Add("hero_shadowethereal_inventory", heroShadowEtherealInventoryData);
  files.Add("hero_regular_inactive_inventory", heroRegularInactiveInventoryData);
  files.Add("hero_shadowethereal_inactive_inventory", heroShadowEtherealInactiveInventoryData);
  files.Add("equipment_inventory", equipmentInventoryData);
  files.Add("jewel_inventory", jewelInventoryData);
  files.Add("equipment", equipmentData);
  // The highest level for each number of stars is found later by counting through the keys of this
  // table, as for `jewel_levels`. A gap in the keys hides the levels above it.
  files.Add("equipment_levels", equipmentLevelsData);
  // The rows "supercrit", "heal", "dodge" and "ancientblock" must exist, or the constructor fails
  // after reading.
  files.Add("equipment_sets", equipmentSetData);
  files.Add("equipment_artifacts", equipmentArtifactData);
  files.Add("equipment_artifact_stats", equipmentArtifactStatData);
  files.Add("equipment_rarity", equipmentRarityData);
  files.Add("jewels", jewelData);
  files.Add("jewel_levels", jewelLevelsData);
  files.Add("rank_stats", rankStatsData);
  files.Add("vip_levels", vipLevelsData);
  files.Add("corvaneraid_vip_levels", corvaneRaidVIPLevelsData);
  files.AddColumn("effects", "value", effectsData);
  files.Add("combat_effects", combatEffectsData);

  files.Add("league_ranks", leagueRanksData);
  files.Add("leaderboard_group_data", leaderboardGroupData);
  files.Add("leaderboard_data", leaderboardData);
  files.Add("leaderboard_reward_table", leaderboardRewardTables, "rewardTableID", Plain);
  files.Add("essence_fusion", essenceFusionData);
  files.Add("guild_levels", guildLevelsData);
  files.Add("guild_levels_rewards", guildLevelsRewardsData);
  files.Add("arena_tier_data", arenaTierData);
  files.Add("emblems", emblemsData);
  files.Add("region_schedule", regionSchedulesData);
  files.Add("conditional_notifs", conditionalNotifs);
  // The two territory tables use the same key column but separate members, so the same map ID may
  // occur in both.
  files.Add("guildwar_territory", guildWarTerritoryData, "warMapID");
  files.Add("guildwar2_territory", guildWar2TerritoryData, "warMapID");
  files.Add("guildwar_tier_data", guildWarTierData);
  files.Add("guildwar_completion_rewards", guildWarCompletionRewards);

  files.Add("pathoftheancients_data", pathOfTheAncientsData, "pathID", Plain);
  files.Add("pathoftheancients_schedule", pathOfTheAncientsScheduleData);
  files.Add("coopdungeon_data", coopDungeonData);
  files.Add("corvaneraid_data", corvaneRaidData);
  files.Add("corvaneraid_icon_data", corvaneRaidIconData);
  files.Add("corvaneraid_bounty_data", corvaneRaidBountyData);
  files.Add("corvaneraid_leaderboard", corvaneRaidLeaderboardData);
  files.Add("commanderskills_data", commanderSkillsData);
  files.Add("commanderskills_levels", commanderSkillsLevels);
  files.Add("commanderskills_requirements", commanderSkillsRequirements);
  files.Add("indicatable_data", indicatableData);
  files.Add("herorescue_data", heroRescueData);
  files.Add("events", eventsData);
  files.Add("festival", festivalsData);
  files.Add("hero_events", heroEventsData);
  files.Add("calendar_rewards", calendarRewardsData, "calendarId");
  files.Add("loading_tips", loadingScreensTipData);
  files.Add("loading_screens", loadingScreensData);
  files.Add("defeat_tips", defeatTipData, "prereqQuestComplete");

  files.Add("consumables", consumablesData);
  files.Add("dynamic_events", dynamicEventDialogData, Plain);
  files.Add("timed_dialogs", timedDialogsData);
  files.Add("store_categories", storeCategoryData);
  files.Add("offerhudicons", storeOfferIconData);
  files.Add("store_equipment", storeEquipmentData);
  files.Add("store_jewels", storeJewelData);
  files.Add("store_hud_links", storeHudLinksData);
  files.Add("hero_crafting", heroCraftingRecipes);
  files.Add("rank_recipes", heroRankRecipeData);
  files.Add("referafriend", referafriendRewardsData);
  files.Add("mission_help_data", missionHelpData);
  files.Add("summoning_text_overrides", summoningTextOverrides);
  files.Add("colorhex_data", colorHexData);
  files.AddColumn("monthly_calendar", "activeTimespan", monthlyCalendarData);
  // One original table can have several records, which are collected in a list under its name.
  files.Add("dynamic_loottables", dynamicLootTableData, "original_loot_table");
  files.Add("offer_popup_display_data", offerPopupDisplayData, Plain);

  // Nothing has been read before this call. It must stay last: a file added after it would be left
  // out without an error, and its member would stay empty.
  files.Read();
}

}  // namespace corvane
