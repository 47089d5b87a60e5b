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

/// The static definitions of the game. The object is immutable. New data is loaded and checked completely before it
/// replaces the current object. Code that runs over several frames should keep a shared pointer, other code calls
/// `Current()`:
///
///   const Row level = GameData::Current().heroLevelsData["12"];
///
/// Tables whose records this layer knows are `Keyed`. Features convert the rows of other tables when needed. "Plain"
/// marks tables with `Cells::Plain`.
class GameData {
 public:
  using Share = std::shared_ptr<const GameData>;

  /// Throws NullError before the first load. Main thread only, like the functions below.
  static const GameData& Current();
  static bool IsLoaded();
  static Share CurrentShare();
  static void SetCurrent(Share data);

  /// Returns a file by name. Called from several threads.
  using Source = std::function<AssetData(std::string_view name)>;
  /// Reads all files and reports all errors. Then throws the first one as FormatError with file, row and column.
  explicit GameData(const Source& source);

  JsonObject gameDefs;  ///< general settings of the game
  // These come from other sources and are set before the data is used.
  std::shared_ptr<const GameDatabase> database;  ///< quests and texts; the localisation reads the texts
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
  CSVRowsByKey statAscensionCosts;  ///< keyed by ascensionCostTable
  CSVRowByKey heroGroupData;
  Keyed<std::vector<std::string>> heroGroups;  ///< the heroes of each group
  Keyed<std::string> summonCarouselHeroes;     ///< the group at each position
  Table summoningTextOverrides;
  CSVRowByKey heroCraftingRecipes;
  CSVRowByKey heroRescueData;
  CSVRowByKey essenceFusionData;
  CSVRowByKey commanderSkillsData;
  CSVRowByKey commanderSkillsLevels;
  CSVRowByKey commanderSkillsRequirements;

  // --- battle ---
  CSVRowByKey npcStatModData;
  Keyed<float> effectsData;       ///< settings of effects
  CSVRowByKey combatEffectsData;  ///< effect types, by their names in definitions
  std::map<AutoplaySpeedSettings, AutoplaySettings> autoplaySettings;
  float SUPERCRIT_CHANCE = 0;
  float SUPERCRIT_MULT = 1;
  float HEAL_HOTS_CHANCE = 0;
  float DODGE_REFLECT_AMOUNT = 0;
  float ANCIENTBLOCK_REFLECT_AMOUNT = 0;
  CSVRowsByKey defeatTipData;  ///< keyed by prereqQuestComplete

  // --- equipment and jewels ---
  CSVRowByKey equipmentData;
  CSVRowByKey equipmentLevelsData;  ///< "3_12" is level 12 of a piece with three stars
  std::map<std::int32_t, std::int32_t> equipmentMaxLevelForStarsData;  ///< for 1 to 10 stars
  /// By slot or jewel type; the first one is for one star.
  Keyed<std::vector<std::int32_t>> equipmentMaxLevelOverride{"max_equipment_levels"};
  CSVRowByKey equipmentSetData;
  CSVRowByKey equipmentArtifactData;
  CSVRowByKey equipmentArtifactStatData;
  CSVRowByKey equipmentRarityData;
  CSVRowByKey jewelData;
  CSVRowByKey jewelLevelsData;  ///< keys like those of equipment
  std::map<std::int32_t, std::int32_t> jewelMaxLevelForStarsData;
  Table heroRegularInventoryData;  ///< this and the next tables contain the costs of more storage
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
  CSVRowsByKey calendarRewardsData;  ///< keyed by calendarId
  Keyed<std::string> monthlyCalendarData;
  CSVRowByKey dynamicEventDialogData;  ///< plain
  CSVRowByKey timedDialogsData;
  Table conditionalNotifs;

  // --- guilds, competitions and co-operation ---
  Table leagueRanksData;
  CSVRowByKey leaderboardGroupData;
  Keyed<LeaderboardData> leaderboardData;
  CSVRowsByKey leaderboardRewardTables;  ///< plain, keyed by rewardTableID
  Table guildLevelsData;
  Table guildLevelsRewardsData;
  Table arenaTierData;
  CSVRowsByKey guildWarTerritoryData;   ///< keyed by warMapID
  CSVRowsByKey guildWar2TerritoryData;  ///< keyed by warMapID
  CSVRowByKey guildWarTierData;
  CSVRowByKey guildWarCompletionRewards;
  CSVRowsByKey pathOfTheAncientsData;  ///< plain, keyed by pathID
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
  Keyed<std::vector<DynamicLootTableData>> dynamicLootTableData;  ///< keyed by the table that they replace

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
