#include "assets/SpriteAtlas.h"
#include "content/GameContent.h"
#include "foundation/TextTools.h"
#include "realm/answers/Timespans.h"

namespace corvane {
namespace {

/// Columns whose cells name something else. "node#" stands for node1, node2 and so on.
struct Reference {
  const char* table;
  const char* columns;
  const char* to;  ///< a word that `Collect` knows, or the table whose keys are meant
};

constexpr Reference references[] = {
    {"arena_tier_data", "tierNameID", "text"},
    {"building_levels", "lockedTitleID,lockedMessageID", "text"},
    {"buildings", "displayNameID", "text"},
    {"calendar_rewards", "rewardItems", "items"},
    {"calendar_rewards", "rewardDesc,notifString", "text"},
    {"combat_effects", "nameStringID,descStringID,displayCategory", "text"},
    {"commanderskills_data", "statType", "commanderskills_requirements"},
    {"commanderskills_levels", "elementUpgradeCost,factionUpgradeCost", "items"},
    {"commanderskills_requirements", "statReq", "commanderskills_data"},
    {"conditional_notifs", "message", "text"},
    {"coopdungeon_data", "header,title,description,onNewFloorDefeatedMessage", "text"},
    {"coopdungeon_data", "item#", "items"},
    {"coopdungeon_data", "timespans", "timespan"},
    {"corvaneraid_data", "missionXML", "mission"},
    {"corvaneraid_vip_levels", "levelUpReward", "items"},
    {"currencies", "titlePlural,titleSingular,hint,iconString", "text"},
    {"defeat_tips", "string_id", "text"},
    {"defeat_tips", "prereqQuestComplete", "quest"},
    {"dynamic_events", "title,name,date_string,desc#,button#_text", "text"},
    {"dynamic_events", "timespan", "timespan"},
    {"dynamic_loottables", "hero_group_display", "hero_groups"},
    {"dynamic_loottables", "timespan", "timespan"},
    {"emblems", "titleTextId", "text"},
    {"equipment", "setKey", "equipment_sets"},
    {"equipment", "title", "text"},
    {"equipment_sets", "title", "text"},
    {"essence_fusion", "source_currency_key,destination_currency_key,cost_currency_key", "currencies"},
    {"events", "activeTimespan", "timespan"},
    {"events", "eventDisplayID,notifTextID", "text"},
    {"events", "eventTypeID", "dynamic_events"},
    {"festival", "currencies", "currencies"},
    {"festival", "timespan,extraTimespan", "timespan"},
    {"festival", "title,titleSingular,description", "text"},
    {"guild_levels_rewards", "rewardItems", "items"},
    {"guild_levels_rewards", "rewardsText,newShopItemText#", "text"},
    {"guildwar2_territory", "name", "text"},
    {"guildwar_completion_rewards", "place#Rewards", "items"},
    {"guildwar_territory", "name", "text"},
    {"guildwar_tier_data", "tierNameID", "text"},
    {"hero_ascension_costs", "cost,saleCost", "items"},
    {"hero_crafting", "hero#,output_hero", "hero"},
    {"hero_events", "activeTimespan", "timespan"},
    {"hero_events", "eventTitleKey,eventDescKey", "text"},
    {"hero_groups", "heroes", "hero"},
    {"hero_groups", "timespan", "timespan"},
    {"heroes", "ascensionCostTable", "ascension"},
    {"heroes", "heroName,className", "text"},
    {"heroes", "recommendedEquipmentSets", "equipment_sets"},
    {"herorescue_data", "header,blurb,label", "text"},
    {"herorescue_data", "hero#_name", "hero"},
    {"herorescue_data", "hero#_quest", "quest"},
    {"indicatable_data", "timespan", "timespan"},
    {"item_drops", "rowItems_#", "items"},
    {"item_drops", "rowStringA_#,rowStringB_#", "text"},
    {"jewels", "title", "text"},
    {"leaderboard_data", "currencyWatches", "currencies"},
    {"leaderboard_data", "rewardTableID", "rewards"},
    {"leaderboard_group_data", "displayName,timespanDisplayString,leaderboardID#TabName", "text"},
    {"leaderboard_group_data", "groupTimespan", "timespan"},
    {"leaderboard_group_data", "leaderboardID#", "leaderboard_data"},
    {"leaderboard_reward_table", "rewardItems", "items"},
    {"league_ranks", "leagueNameString", "text"},
    {"loading_screens", "heroName", "text"},
    {"loading_tips", "stringId", "text"},
    {"mission_help_data", "heroList", "hero"},
    {"mission_help_data", "missionFile", "mission"},
    {"mission_help_data", "missionSpecificsDescription,recommendedHeroesDescription", "text"},
    {"monthly_calendar", "activeTimespan", "timespan"},
    {"node_levels", "statModKey", "npc_stat_mods"},
    {"node_types", "itemDropsType", "item_drops"},
    {"node_types", "missionFixed", "mission"},
    {"node_types", "title", "text"},
    {"offer_popup_display_data", "title,priceBannerText,itemText#,itemSubtext#,additionalText", "text"},
    {"offerhudicons", "activeTimespan", "timespan"},
    {"offerhudicons", "text", "text"},
    {"pathoftheancients_data", "cost,costRank#,rewards,rewardsRank#", "items"},
    {"pathoftheancients_data", "nodeMissionFilename", "mission"},
    {"pathoftheancients_data", "nodeTitleStringID", "text"},
    {"pathoftheancients_schedule", "activeTimespan", "timespan"},
    {"pathoftheancients_schedule", "title,description", "text"},
    {"quest_achievement_mapping", "questKey", "quest"},
    {"quest_convos", "nextDialog", "quest_convos"},
    {"quest_convos", "speakerName,stringID,nextDialogButtonTextOverride", "text"},
    {"quest_mission_info", "node_key", "node_types"},
    {"quest_mission_info", "questKey", "quest"},
    {"quest_mission_info", "region_key", "story_regions"},
    {"quest_mission_info", "required_characters", "hero"},
    {"referafriend", "rewardItems", "items"},
    {"referafriend", "titleID,descriptionID", "text"},
    {"region_schedule", "activeTimespan", "timespan"},
    {"region_schedule", "awardedHeroShard,currency_override,festivalCurrency", "currencies"},
    {"region_schedule", "awardedHeroXML", "hero"},
    {"region_schedule", "dropsString,awardedHeroSummonText,requiredHeroesString", "text"},
    {"region_schedule", "node#", "node_types"},
    {"region_schedule", "regionKey", "region_types"},
    {"region_schedule", "unlockDifficulty", "storyDifficulties"},
    {"region_schedule", "unlockKey", "story_regions"},
    {"region_types", "baseExploreTime", "explore_times"},
    {"region_types", "title", "text"},
    {"store_categories", "titleTextId", "text"},
    {"store_equipment", "nameFallback", "text"},
    {"store_jewels", "nameFallback", "text"},
    {"storyDifficulties", "title", "text"},
    {"storyDifficulties", "unlockedKey", "storyDifficulties"},
    {"story_regions", "node#", "node_types"},
    {"story_regions", "node#Difficulty", "storyDifficulties"},
    {"story_regions", "title", "text"},
    {"summon_carousel_heroes", "heroGroup", "hero_groups"},
    {"summoning_text_overrides", "bannerTextOverride,bannerSubtextOverride", "text"},
    {"summoning_text_overrides", "heroGroup", "hero_groups"},
    {"summoning_text_overrides", "timespan", "timespan"},
    {"timed_dialogs", "activeTimespans", "timespan"},
    {"timed_dialogs", "prereqMissions", "quest"},
    {"vip_levels", "levelUpReward", "items"},
};

constexpr Reference pictures[] = {
    {"arena_tier_data", "tierImage", "arena-dynamic"},
    {"building_levels", "image", "outpost-dynamic"},
    {"combat_effects", "iconPath", "combat"},
    {"commanderskills_data", "statType", "commander-skills"},
    {"coopdungeon_data", "icon", "events"},
    {"coopdungeon_data", "regionImage", "event-popups"},
    {"corvaneraid_data", "portrait", "corvane-raid"},
    {"corvaneraid_icon_data", "imgName", "items"},
    {"currencies", "icon", "items"},
    {"currencies", "inlineSpriteString", "inlinesprites"},
    {"dynamic_events", "background_image", "event-popups"},
    {"emblems", "iconName", "guild-icons,avatars"},
    {"equipment", "equipmentKey", "equipment"},
    {"events", "icon", "events"},
    {"festival", "icon", "events"},
    {"guildwar_tier_data", "tierImage", "arena-dynamic"},
    {"hero_events", "hudIcon", "events"},
    {"heroes", "bundle,bundleAscended", "avatars"},
    {"herorescue_data", "hero#_name", "hero-rescue"},
    {"herorescue_data", "icon", "shared"},
    {"indicatable_data", "icon", "worldmap"},
    {"loading_screens", "assetBundle", "ui_loadingscreens"},
    {"offerhudicons", "icon", "shared"},
    {"region_types", "regionImage", "worldmap"},
    {"store_equipment", "iconFallback", "equipment"},
    {"store_jewels", "iconFallback", "jewels"},
};

/// The goals of "Go" links, and the places that they may name.
constexpr struct {
  std::string_view goal, places;
} goals[] = {
    {"corvane", "conquest,contribute"},
    {"friends", "refer"},
    {"genericLeaderboard", "lantern_night"},
    {"outpost", "artifactSummon,barracks,equipment,fusion,heroCrafting,materiallab,store,summon"},
    {"profile", "email,rename"},
    {"store", "energy,equipment,gems,guild,heroes,lanterns,marks,offers"},
    {"worldmap",
     "POTA,arena,coop,corvaneraid,duelinghall,dungeons,equipment,friends,gemmine,heroevent,herorift,herovault,"
     "lostdungeon,quest,region,store,temples,war"},
};

using Names = std::set<std::string, std::less<>>;

Table ReadTable(const std::string& name) {
  return {name, GameContent::Open("gamedata")->Read(name).Text(), Table::Cells::Plain};
}

Names Keys(const std::string& table, const std::string& column = {}) {
  Names keys;
  for (const Row row : ReadTable(table)) keys.emplace(column.empty() ? row.Key() : row.GetOr(column, ""));
  return keys;
}

Names Ask(const char* question) {
  Names names;
  for (SqliteStatement answer = GameContent::Database().Prepare(question); answer.Next();)
    names.emplace(answer.Text(0));
  return names;
}

Names Collect(const std::string& what) {
  if (what == "text") return Ask("SELECT id FROM localization_default");
  if (what == "quest") return Ask("SELECT questKey FROM quest");
  if (what == "hero") return Keys("heroes");
  if (what == "ascension") return Keys("hero_ascension_costs", what + "CostTable");
  if (what == "rewards") return Keys("leaderboard_reward_table", "rewardTableID");
  if (what == "mission") {
    const auto names = GameContent::Open("gamedata_xmldata")->Names();
    return {names.begin(), names.end()};
  }
  if (what == "timespan") {
    Names names;
    for (const auto& span : realm::timespans) names.emplace(span.key);
    return names;
  }
  if (what != "items") return Keys(what);
  Names items;
  for (const char* table : {"currencies", "heroes", "equipment", "jewels", "consumables"}) items.merge(Keys(table));
  return items;
}

/// The names in a cell: "5 mystical_scroll, power_helm:3" has two.
std::vector<std::string> NamesIn(std::string_view cell, bool heroesWithStars) {
  std::vector<std::string> names;
  for (std::string_view part : Split(cell, ',')) {
    part.remove_prefix(std::min(part.find_first_not_of(' '), part.size()));
    if (heroesWithStars) part = part.substr(0, part.find(' '));  // "knight_fire 5 50 true"
    if (const std::size_t blank = part.find(' '); blank != part.npos) part.remove_prefix(blank + 1);
    part = part.substr(0, part.find(':'));
    const auto alternatives = Split(part, '|');  // but "atlas-items|gold" is a picture of that sheet
    for (std::size_t i = alternatives.size() == 2 ? 1 : 0; i < alternatives.size(); ++i)
      names.emplace_back(alternatives[i]);
  }
  return names;
}

bool Means(std::string_view pattern, std::string_view column) {
  const std::size_t number = pattern.find('#');
  if (number == pattern.npos) return pattern == column;
  if (!column.starts_with(pattern.substr(0, number))) return false;
  column.remove_prefix(number);
  const std::size_t digits = std::min(column.find_first_not_of("0123456789"), column.size());
  return digits > 0 && column.substr(digits) == pattern.substr(number + 1);
}

/// The pictures of a bundle, or of all sheets of an atlas.
Names CollectPicturesOf(const std::string& of) {
  Names names;
  for (const auto& [bundle, entry] : GameContent::Catalogue().Manifest().Bundles()) {
    if (bundle != of && !bundle.starts_with("atlas-" + of)) continue;
    const BundlePtr content = GameContent::Open(bundle);
    for (const std::string& asset : content->Names()) {
      names.insert(asset);
      if (bundle == of) continue;
      const SpriteAtlas atlas(asset, content->Read(asset));
      for (const auto& [name, sprite] : atlas.All()) names.insert(name);
    }
  }
  return names;
}
Names CollectPictures(const std::string& ofAll) {
  Names names;
  for (const std::string_view one : Split(ofAll, ',')) names.merge(CollectPicturesOf(std::string(one)));
  return names;
}

void ExpectAll(std::span<const Reference> all, const std::function<Names(const std::string&)>& collect,
               const std::function<std::string(std::string_view)>& spelled) {
  std::map<std::string, Names> known;
  for (const Reference& reference : all) {
    const auto [names, isNew] = known.try_emplace(reference.to);
    if (isNew) names->second = collect(reference.to);
    const Table table = ReadTable(reference.table);
    for (const std::string_view pattern : Split(reference.columns, ',')) {
      bool found = false;
      for (const std::string_view column : table.Columns()) {
        if (!Means(pattern, column)) continue;
        found = true;
        for (const Row row : table)
          for (const std::string& name : NamesIn(row.GetOr(column, ""), names->first == "hero"))
            EXPECT_TRUE(names->second.contains(spelled(name)))
                << reference.table << ", row '" << row.Key() << "', column '" << column << "': there is no '" << name
                << "' among " << reference.to;
      }
      EXPECT_TRUE(found) << reference.table << " has no column '" << pattern << "'";
    }
  }
}

TEST(ReferencesTest, EverythingThatTablesNameExists) {
  ExpectAll(references, Collect, [](std::string_view name) { return std::string(name); });
}
TEST(ReferencesTest, EveryLinkLeadsSomewhere) {
  std::vector<std::string> links;
  for (const std::string& link : Ask("SELECT goButtonLink FROM quest")) links.push_back(link);
  for (const char* table : {"dynamic_events", "herorescue_data"})
    for (const Row row : ReadTable(table))
      for (int i = 1; i <= 4; ++i)
        for (const std::string& column :
             {"button" + std::to_string(i) + "_action", "hero" + std::to_string(i) + "_goLink"})
          links.push_back(row.GetOr(column, ""));
  const JsonObject tunables = JsonObject::Parse(GameContent::Open("gamedata")->Read("game_defs").Text());
  for (const std::string& link : links) {
    if (link.starts_with("dynamicurl")) {
      EXPECT_TRUE(tunables.Has(link)) << link;
      continue;
    }
    const auto parts = SplitAll(link, '|');
    const bool known = std::ranges::any_of(goals, [&](const auto& row) {
      return row.goal == parts[0] && (parts.size() == 1 || std::ranges::count(Split(row.places, ','), parts[1]) > 0);
    });
    EXPECT_TRUE(link.empty() || known) << "'" << link << "' is missing from `goals` in this test";
  }
}
TEST(ReferencesTest, EveryPictureExists) {
  ExpectAll(pictures, CollectPictures, LowerCase);
  const Names shared = CollectPictures("shared");
  for (const std::string& icon : Ask("SELECT icon FROM quest")) EXPECT_TRUE(shared.contains(icon)) << icon;

  const Names inlined = CollectPictures("inlinesprites");
  const std::string tag = "<sprite name=";
  for (const std::string& text : Ask("SELECT text FROM localization_default"))
    for (std::size_t at = 0; (at = text.find(tag, at)) != text.npos; ++at) {
      const std::string name = text.substr(at + tag.size(), text.find('>', at) - at - tag.size());
      EXPECT_TRUE(name.starts_with('{') || inlined.contains(LowerCase(name))) << text;
    }
}

}  // namespace
}  // namespace corvane
