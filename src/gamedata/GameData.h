#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/Assets.h"
#include "foundation/Json.h"
#include "foundation/Table.h"
#include "gamedata/AutoplaySettings.h"
#include "gamedata/DataRows.h"
#include "gamedata/HeroData.h"
#include "gamedata/Keyed.h"
#include "gamedata/WordFilter.h"

namespace corvane {

class GameDatabase;

/// The game's static definitions: one immutable object, built aside, checked, and swapped in when complete. Whoever
/// works with it over several frames holds a share; whoever looks something up calls `Current()`:
///
///   const Row level = GameData::Current().heroLevelsData["12"];
///
/// Tables of which this layer knows a record are `Keyed` by it. Records of features above it are made of a row when
/// they are needed: their tables are plain ones, whose texts stay as they stand in the file.
class GameData {
 public:
  using Share = std::shared_ptr<const GameData>;

  /// Main thread only, as what follows. Throws NullError before the first load.
  static const GameData& Current();
  static bool IsLoaded();
  static Share CurrentShare();
  static void SetCurrent(Share data);

  /// Where the files come from, by their names; asked from several threads.
  using Source = std::function<AssetData(std::string_view name)>;
  /// Reads all of them. Every fault is reported; then the first is thrown as FormatError, naming file, row and column.
  explicit GameData(const Source& source);

  JsonObject gameDefs;  ///< the game's tunables
  // What follows comes from elsewhere and is set before the data is.
  std::shared_ptr<const GameDatabase> database;  ///< of quests; the localisation speaks its texts
  WordFilter badWordFilter;
  WordFilter aggressiveBadWordFilter;

  // --- the account ---
  Keyed<CurrencyData> currencyData;
  Table accountData;
  Table vipLevelsData;
  CSVRowByKey emblemsData;
  CSVRowByKey consumablesData;
  Table referafriendRewardsData;

  // --- heroes ---
  Keyed<HeroData> heroData;
  CSVRowByKey heroLevelsData;
  Keyed<std::int64_t> heroLevelXPRequired;
  Table heroStarsData;
  CSVRowByKey rankStatsData;
  std::int32_t RANK_VERSION = 0;
  CSVRowByKey heroRankRecipeData;
  CSVRowsByKey statAscensionCosts;  ///< by ascensionCostTable
  CSVRowByKey heroGroupData;
  Keyed<std::vector<std::string>> heroGroups;  ///< the heroes of each group
  Keyed<std::string> summonCarouselHeroes;     ///< the group of each place
  Table summoningTextOverrides;
  CSVRowByKey heroCraftingRecipes;
  CSVRowByKey heroRescueData;
  CSVRowByKey essenceFusionData;
  CSVRowByKey commanderSkillsData;
  CSVRowByKey commanderSkillsLevels;
  CSVRowByKey commanderSkillsRequirements;

  // --- battle ---
  CSVRowByKey npcStatModData;
  Keyed<float> effectsData;       ///< its tunables
  CSVRowByKey combatEffectsData;  ///< kinds of effects, by their names in definitions
  std::map<AutoplaySpeedSettings, AutoplaySettings> autoplaySettings;
  float SUPERCRIT_CHANCE = 0;
  float SUPERCRIT_MULT = 1;
  float HEAL_HOTS_CHANCE = 0;
  float DODGE_REFLECT_AMOUNT = 0;
  float ANCIENTBLOCK_REFLECT_AMOUNT = 0;
  CSVRowsByKey defeatTipData;  ///< by prereqQuestComplete

  // --- equipment and jewels ---
  CSVRowByKey equipmentData;
  CSVRowByKey equipmentLevelsData;                                     ///< "3_12": three stars, level 12
  std::map<std::int32_t, std::int32_t> equipmentMaxLevelForStarsData;  ///< for 1 to 10 stars
  Keyed<std::vector<std::int32_t>> equipmentMaxLevelOverride{
      "max_equipment_levels"};  ///< by slot; the first is for one star
  CSVRowByKey equipmentSetData;
  CSVRowByKey equipmentArtifactData;
  CSVRowByKey equipmentArtifactStatData;
  CSVRowByKey equipmentRarityData;
  CSVRowByKey jewelData;
  CSVRowByKey jewelLevelsData;  ///< as those of equipment
  std::map<std::int32_t, std::int32_t> jewelMaxLevelForStarsData;
  Table heroRegularInventoryData;  ///< this and what follows: what more room costs
  Table heroShadowEtherealInventoryData;
  Table heroRegularInactiveInventoryData;
  Table heroShadowEtherealInactiveInventoryData;
  Table equipmentInventoryData;
  Table jewelInventoryData;

  // --- the world ---
  CSVRowByKey mapDumpData;
  Table zoneData;
  CSVRowByKey storyRegionData;
  CSVRowByKey regionTypesData;
  CSVRowByKey regionLevelsData;
  CSVRowByKey regionSchedulesData;
  CSVRowByKey nodeTypesData;  ///< plain
  Table nodeLevelsData;
  Keyed<ItemDropData> itemDropsData;
  CSVRowByKey exploreTimesData;
  Table difficultyData;
  Table storyDifficultyData;
  Table minesData;
  CSVRowByKey buildingsData;
  CSVRowByKey buildingLevelsData;
  CSVRowByKey missionHelpData;

  // --- quests and events ---
  CSVRowByKey questConvosData;
  CSVRowByKey questMissionData;
  CSVRowByKey questAchievementData;
  CSVRowByKey timedModifierData;  ///< plain
  CSVRowByKey eventsData;
  CSVRowByKey festivalsData;
  CSVRowByKey heroEventsData;
  CSVRowsByKey calendarRewardsData;  ///< by calendarId
  Keyed<std::string> monthlyCalendarData;
  CSVRowByKey dynamicEventDialogData;  ///< plain
  CSVRowByKey timedDialogsData;
  Table conditionalNotifs;

  // --- guilds, competitions and co-operation ---
  Table leagueRanksData;
  CSVRowByKey leaderboardGroupData;
  Keyed<LeaderboardData> leaderboardData;
  CSVRowsByKey leaderboardRewardTables;  ///< plain, by rewardTableID
  Table guildLevelsData;
  Table guildLevelsRewardsData;
  Table arenaTierData;
  CSVRowsByKey guildWarTerritoryData;   ///< by warMapID
  CSVRowsByKey guildWar2TerritoryData;  ///< by warMapID
  CSVRowByKey guildWarTierData;
  CSVRowByKey guildWarCompletionRewards;
  CSVRowsByKey pathOfTheAncientsData;  ///< plain, by pathID
  CSVRowByKey pathOfTheAncientsScheduleData;
  CSVRowByKey coopDungeonData;
  CSVRowByKey corvaneRaidData;
  CSVRowByKey corvaneRaidIconData;
  CSVRowByKey corvaneRaidBountyData;
  Table corvaneRaidLeaderboardData;
  Table corvaneRaidVIPLevelsData;

  // --- the store ---
  CSVRowByKey storeCategoryData;
  Table storeOfferIconData;
  CSVRowByKey storeEquipmentData;
  CSVRowByKey storeJewelData;
  CSVRowByKey storeHudLinksData;
  CSVRowByKey offerPopupDisplayData;                              ///< plain
  Keyed<std::vector<DynamicLootTableData>> dynamicLootTableData;  ///< by the table that they stand in for

  // --- screens ---
  CSVRowByKey indicatableData;
  Table loadingScreensTipData;
  Table loadingScreensData;
  CSVRowByKey colorHexData;

 private:
  void ReadFiles(const Source& source);
  void ReadTunables(std::string_view text);
  void ReadEquipmentSets();
  void CheckRows() const;
};

}  // namespace corvane
