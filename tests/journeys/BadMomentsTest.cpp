// Whatever goes wrong while a player pays, gives or takes something, it happens once or not at all, and the game goes
// on.
#include "foundation/TimeTools.h"
#include "journeys/BadMoments.h"
#include "protocol/building.h"
#include "protocol/corvaneraids.h"
#include "protocol/hero.h"
#include "protocol/mine.h"
#include "realm/answers/Dungeons.h"
#include "realm/answers/PvpTeams.h"
#include "realm/answers/Regions.h"
#include "realm/game/Calendars.h"
#include "realm/game/Hunts.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Rewards.h"
#include "realm/game/Vouchers.h"
#include "realm/game/WarKinds.h"
#include "realm/game/WarWounds.h"

namespace corvane {
namespace {

using realm::Player;
using realm::Players;

/// The player has held the mine for that many minutes.
template <int minutes>
void HoldMine(Players&, Player& player) {
  // The node is changed after this call, so the values set below are the last ones put into it
  // before WriteMine.
  SendMine(player, realm::Tell::No);
  QxWorldMap_ServerMineNode& node = player.Of<realm::Mine>().node;
  node.mineState = QxWorldMap_ServerMineNodeState::MineNodeStateOwnedByPlayer;
  // Capture, last collection and the start of the expiration share one moment. HoldMine<30> puts
  // it half an hour back, so "empty the mine" finds thirty minutes since the last collection.
  // HoldMine<0> puts it at the present for "defend the mine".
  node.captureTime = node.lastCollectionTime = player.map.mineRegion.expirationTask.startTime =
      realm::Now() - TimeSpan::FromMinutes(minutes);
  // This comes last because `node` refers into the player's own mine: the state and the times must
  // be in place before they are written.
  WriteMine(player);
}

/// The new guild's war and hunt have just begun.
void JoinNewGuild(Players& players, Player& player) {
  // The player joins as an officer, not as the owner as in LeadNewGuild.
  players.guilds.Join(player, players.guilds.Found("Tin Kettles"), QxGuild_Grade::officer);
}

/// The war of a new guild, in which nobody has done anything yet.
template <class Kind>
realm::GuildWar<Kind>& JoinNewWar(Players& players, Player& player) {
  // Membership comes first, because the next line looks up the war by the player.
  JoinNewGuild(players, player);
  // The wars are picked by type, so this compiles only if `players.wars` holds exactly one pointer
  // to wars of this kind. The result is a reference to the realm's own war, and what a caller
  // changes in it stays changed.
  return std::get<std::shared_ptr<realm::GuildWars<Kind>>>(players.wars)->Of(player);
}

void HoldTerritory(Players& players, Player& player) {
  auto& war = JoinNewWar<realm::FirstWar>(players, player);
  // The deed "build a fort" opens territory_2, so the nodes of that same territory are conquered
  // here. The nodes are taken by reference, so that Conquer works on those of the war and not on
  // copies.
  for (QxGuildWar_Node& node : war.Territory("2").nodes) std::get<0>(players.wars)->Conquer(player, war, node);
}

// Gives the keys in the order of the player's heroes. An account with fewer than three heroes
// makes at() throw, so that a wrong set-up shows at once and not as a strange failure later in the
// deed.
std::vector<QxGukey> FirstThree(const Player& player) {
  std::vector<QxGukey> heroes;
  for (std::size_t i = 0; i < 3; ++i) heroes.push_back(player.heroes.at(i).uniqueID);
  return heroes;
}

void LoseInWar(Players& players, Player& player) {
  auto& war = JoinNewWar<realm::SecondWar>(players, player);
  QxGuildWar2_BattleResultsRequest battle;
  battle.playerCharacterIDs = FirstThree(player);
  // The two lists run in parallel: the hero at place i of playerCharacterIDs comes out of the
  // battle with the health at place i here. Three heroes need three values, and 0 means that none
  // of them is left standing for "wake a fallen hero".
  battle.playerCharacterHealthPerc = {0, 0, 0};
  TakeWounds(war, war.Territory("2").nodes.front(), player, battle);
}

void SetOutInWar(Players& players, Player& player) {
  auto& war = JoinNewWar<realm::SecondWar>(players, player);
  // The account must own an airship, since front() is taken without a check. The ship carries the
  // same three heroes that FirstThree picks for the other set-ups.
  SetOut(*std::get<1>(players.wars), war, player.guild,
         {player.id, player.account.airships.front().uniqueID, FirstThree(player)}, "1", "2");
  // The war is new and nobody else has set out, so the last flight in the list is the one just
  // begun. An end one hour ahead keeps it under way while "hurry a flight" is repeated with its
  // faults; a flight that landed on its own would leave nothing to speed up.
  war.deployingAirships.back().endTime = realm::Now() + TimeSpan::FromHours(1);  // after the end of the test
}

/// The heroes are back from a hunt and rest for an hour.
void ComeBackFromHunt(Players& players, Player& player) {
  JoinNewGuild(players, player);
  // The task is filled in where it lies in the hunter's list. The reference holds as long as
  // nothing else is added to `tasks`.
  QxCorvaneRaid_RaidTask& task = player.Of<realm::Hunter>().tasks.emplace_back();
  task.uid = player.NewKey();
  task.request.characterIDs = FirstThree(player);
  task.beginDate = realm::Now();
  // The end is counted from beginDate and not from a second look at the clock, so the rest lasts
  // exactly one hour. It must lie ahead, or "hurry hunters" would have no time to shorten.
  task.endDate = task.beginDate + TimeSpan::FromHours(1);
}

void BorrowAllies(Players& players, Player& player) {
  auto& lending = player.Of<realm::Lending>();
  // The day is derived from the present, so the set-up works alike on whatever weekday the tests
  // run.
  lending.since = TimeTools::GetLastDateForDayOfWeek(realm::Now(), DayOfWeek::Monday, 0);
  // One use is noted for each mate under the text of the mate's id, which gives resetUsesButton
  // something to reset. Without mates the map stays as it was.
  for (const Player* mate : MatesOf(players, player)) lending.uses[mate->id.ToString()] = 1;
}

/// Half a minute later, the last visit was yesterday, so that the calendar has another gift.
void LeaveUntilTomorrow(Players&, Player& player) {
  // The deed waits 40s before it goes away, so a change after 30 seconds falls within that wait,
  // ten seconds before the player leaves. The function gets the player as an argument and captures
  // nothing, so it holds no reference from this call when it runs later.
  player.After(30, [](Player& its) { its.Of<realm::Calendars>().lastVisit = realm::Now() - TimeSpan::FromDays(1); });
}

/// The player leads a new guild with another member.
void LeadNewGuild(Players& players, Player& player) {
  QxGuild& guild = players.guilds.Found("Tin Kettles");
  players.guilds.Join(player, guild, QxGuild_Grade::owner);
  // The second member is needed by "remove a member from the guild", which taps
  // GuildMembersManageContentCell-1, the second cell when counted from 0.
  players.guilds.Join(players.OfDevice("mate"), guild, QxGuild_Grade::member);
}

// The place of a row matters: row i belongs to the test with number i % shares, and the last rows
// are also tried with a killed program, so a row added at the end moves that trial along. Fields
// left out at the end of a row mean no set-up and a Plain mark; a mark without a set-up needs an
// explicit nullptr before it. Set-ups are plain function pointers, so a lambda here cannot capture
// anything.
constexpr Deed deeds[] = {
    {"train a hero", "Fusion", "@reedbow_nature @xpmat_large button", "hero"},
    {"evolve a hero", "Fusion", "@mossback_nature @evomat_3 @evomat_3 @evomat_3 button", "soft_currency"},
    {"rank up", "Fusion", "@kitewing_nature @rankmat_any button", "hero"},
    {"ascend", "Barracks", "@pistoleer_light ascendTab awakenButton", "essence"},
    {"ascend a stat", "Barracks", "@knight_light ascendTab statNameText ascendButton", "essence"},
    {"craft a hero", "HeroCraftingRecipes",
     "Shadow craftHeroButton @mossback_shadow @kitewing_shadow @inkwitch_dark @knight_fire evolvePanelEvolveButton "
     "ConfirmButton",
     "hero"},
    {"learn as a commander", "Barracks", "commanderSkillsButton upgradeBtn", "corvane_raid_skill"},
    {"lock a hero", "Barracks", "@pistoleer_light lockedToggle", "hero", nullptr, Deed::IsSeen},
    {"fuse essences", "CurrencyFusion2",
     "CurrencyFusionContentCell2-3 FusionElement/actions/ActionButton ConfirmButton 3s", "essence"},
    {"put on a piece", "Equipment", "ring EquipmentScrollViewCell-0 itemCell/equipButton", "piece"},
    {"sell a piece", "Equipment", "ring EquipmentScrollViewCell-0 sellButton ConfirmButton", "piece"},
    {"take off a piece", "Equipment", "helm unequipButton confirmButton", "piece"},
    {"upgrade a piece", "Equipment", "helm upgradeButton", "piece"},
    {"upgrade a jewel", "Equipment", "jewels InventoryJewelCell-0 ConfirmButton", "jewel"},
    {"put on all", "Equipment", "changeHeroButton @knight_light _autoEquip confirmButton", "piece"},
    {"upgrade all", "Equipment", "_autoUpgrade confirmButton", "piece"},
    {"take off all", "Equipment", "_unequipAll confirmButton", "piece"},
    {"sell many pieces", "Equipment", "sellItemsModeButton EquipmentScrollViewCell-0 sellItemsNowButton", "piece"},
    {"summon a hero", "Summon", "summon1Button", "basic_scroll"},
    {"summon many heroes", "Summon", "summon10Button", "basic_scroll"},
    {"summon by shards", "Summon", "shardButton selectButton", "shard"},
    {"summon an artifact", "ArtifactSummon", "summon1Button", "piece"},
    {"buy marks", "store|marks", "$marks_small offerPurchaseButton", "hard_currency"},
    {"buy for real money", "store|gems", "$starglass_500 offerPurchaseButton ConfirmButton", "?letters", nullptr,
     Deed::IsKept},
    {"buy energy", "contextualstore|energy", "$energy_60 offerPurchaseButton", "hard_currency"},
    {"more room", "*BuyInventoryCapacityDialog", "buy0Button", "hard_currency"},
    {"open a letter", "Inbox", "redeemButton", "?letters"},
    {"open all letters", "Inbox", "redeemAllButton", "?letters"},
    {"claim a daily quest", "worldmap|quest|daily", "claimRewardsButton", "soft_currency",
     [](Players&, Player& player) { Score(player, QxQuest_ObjectiveType::NodeDefeat, "story_9_9", 10); }},
    {"found a guild", "GuildCreate", "guildNameInput=Kettles createGuildButton", "soft_currency",
     [](Players& players, Player& player) { players.guilds.Leave(player); }},
    {"open a friend's gift", "Friends", "giftsTab redeemAllButton", "?letters",
     [](Players& players, Player& player) { SendFriendGift(player, *players.Inhabitants().front()); }},
    {"build", "Outpost", "fusion/button ConfirmButton", "building",
     [](Players&, Player& player) {
       // Puts the fusion building back to level 0, so that the deed has something to build. The
       // other buildings keep their levels.
       for (auto& its : player.buildings)
         if (its.buildingKey == "fusion") its.level = 0;
     }},
    {"give to the guild", "GuildContributeScreen", "contributeGold/contributeButton", "soft_currency"},
    {"choose an emblem for the guild", "GuildInfo",
     "editGuildButton changeEmblemButton ChooseEmblemContentCell-2 choose", "guild", LeadNewGuild},
    {"remove a member from the guild", "GuildMembersScreen",
     "manage GuildMembersManageContentCell-1/deleteButton saveButton", "guild", LeadNewGuild},
    {"ask for another opponent", "worldmap|arena", "fightButton arenaRefreshButton", "soft_currency"},
    {"turn blades in", "worldmap|arena", "turnInButton offerPurchaseButton", "pvpblades"},
    {"fight", "worldmap|region|story_1", "StoryNodeCell-0/againButton five confirmButton fight", "energy", nullptr,
     Deed::IsLong},
    {"save a team", "worldmap|region|story_1",
     "StoryNodeCell-0/againButton @knight_light saveTeamsButton inputTextField=Kettles ConfirmButton", "team"},
    {"raid an island", "worldmap|region|story_1",
     "StoryNodeCell-0/againButton @knight_light @kitewing_nature @mossback_nature raidAllButton ConfirmButton 3s",
     "energy"},
    {"raid the arena", "worldmap|arena", "raidButton five raidAllButton ConfirmButton 3s", "arena_energy"},
    {"duel", "worldmap|arena", "fightButton five confirmButton fight", "arena_energy", nullptr, Deed::IsLong},
    {"open a shrine", "worldmap|temples", "TempleRegionCell-0/floor1/button five confirmButton fight", "temple_key",
     nullptr, Deed::IsLong},
    {"drum for the guild", "worldmap|war", "damage/button ConfirmButton", "hard_currency",
     [](Players& players, Player&) { players.warBoosts.clear(); }},
    {"call a rift", "WorldMap", "?closeStory HudRiftSummon RiftSummonCell-0", "region_rift_light"},
    {"explore a rift", "worldmap|herorift|region_rift_fire",
     "exploreButton @knight_light confirmButton 2s speedUpButton ConfirmButton claimRewardsButton", "soft_currency",
     nullptr, Deed::IsHurried},
    {"fight in a hero rift", "worldmap|heroevent", "goButton @knight_light confirmButton ConfirmButton fight",
     "hero_event_energy", nullptr, Deed::IsLong},
    {"walk the old path", "worldmap|POTA", "button five confirmButton fight", "energy", nullptr, Deed::IsLong},
    {"take the mine", "worldmap|gemmine", "five confirmButton fight", "soft_currency", nullptr, Deed::IsLong},
    {"empty the mine", "worldmap|gemmine", "1s", "hard_currency", HoldMine<30>, Deed::IsSeen},
    {"collect what time brings", "WorldMap", "?closeStory 65s collectButton", "energy", nullptr, Deed::IsSeen},
    {"come back another day", "WorldMap", "40s away 5s", "soft_currency", LeaveUntilTomorrow, Deed::IsSeen},
    {"hunt the raven", "worldmap|corvaneraid",
     "CorvaneRaidScrollViewContentCell-0/btnRaid ?ConfirmButton ?ConfirmButton summonButton 4s goButton autoFill "
     "confirmButton 5s",
     "conquest_points", JoinNewGuild},
    {"set a bounty in the war", "worldmap|war", "territory_2 bountyButton ConfirmButton", "guild_war_energy",
     JoinNewGuild},
    {"fight for a post", "worldmap|war", "territory_2 GuildWarNodeContentCell-0/battleButton five confirmButton fight",
     "guild_war_energy", JoinNewGuild, Deed::IsLong},
    {"build a fort", "worldmap|war", "territory_2 fortifyButton ConfirmButton", "?war", HoldTerritory, Deed::IsLong},
    {"claim an artifact core", "worldmap|war", "artifact", "artifact_core",
     [](Players& players, Player& player) {
       // The points are assigned through a reference into the new war, so they count for the war
       // the deed opens.
       JoinNewWar<realm::FirstWar>(players, player).ArtifactPointsOf(player) = 150;
     },
     Deed::IsLong},
    {"defend a post", "worldmap|war", "territory_1 GuildWarNodeContentCell-2/defenseButton five confirmButton", "?war",
     JoinNewGuild, Deed::IsLong},
    {"wake a fallen hero", "#guildWar2Controller", "territory_2 deployButton reviveButton ConfirmButton",
     "?airship war", LoseInWar, Deed::IsLong},
    {"hurry a flight", "#guildWar2Controller", "airshipButton speedUpButton ConfirmButton", "?airship war", SetOutInWar,
     Deed::IsHurried},
    {"hurry hunters", "worldmap|corvaneraid",
     "CorvaneRaidScrollViewContentCell-0/btnRaid ?ConfirmButton ?ConfirmButton speedUpButton ConfirmButton", "hunt",
     ComeBackFromHunt},
    {"defend the mine", "worldmap|gemmine", "five confirmButton", "away", HoldMine<0>, Deed::IsLong},
    {"choose who defends in duels", "worldmap|duelinghall", "setDefenseButton five confirmButton", "?duel defenders",
     [](Players&, Player& player) {
       // The deed begins with a single defender, so that the team confirmed later differs from it
       // and the line "?duel defenders" can change.
       ChooseTeam(player, QxPVP_TeamType::FRIENDLY_DUEL, {player.heroes.front().uniqueID});
     }},
    {"borrow allies again", "worldmap|coop", "launchAsyncButton allyHeroes 1s resetUsesButton ConfirmButton",
     "hard_currency", BorrowAllies},
    {"set a jewel", "Equipment", "ring EquipmentScrollViewCell-0 socket0/equipButton equipJewelsScrollView/equipButton",
     "jewel"},
    {"take a lesson's gift", "+tutorial_equip", "2s", "piece", nullptr, Deed::IsLong},
    {"refill oil", "worldmap|region|story_1", "StoryNodeCell-0/againButton five confirmButton ConfirmButton fight",
     "hard_currency", [](Players&, Player& player) { player.currencies["energy"] = 0; }, Deed::IsLong},
    {"claim referral", "friends|refer", "claimButton", "hard_currency"},
    {"rest a hero", "ReserveBarracks", "@knight_fire deactivateButton", "hero"},
    {"claim a rescued hero", "*HeroRescue", "claimButton confirm", "hero",
     [](Players&, Player& player) {
       // The quest is entered if the log lacks it. It is completed but not yet claimed, which is
       // the state that claimButton needs.
       player.Of<realm::QuestLog>().quests["rescue_pim"].state = realm::QuestState::Completed;
     }},
    {"turn an artifact to dust", "ArtifactSummon", "summon1Button convertToDustButton ConfirmButton", "piece", nullptr,
     Deed::IsLong},
};

/// The deeds are divided among this many tests, so that few logins suffice. The last rows, one for each test, are also
/// tried with a program that is killed.
constexpr std::size_t shares = 9;
// The parameter is the first row a test takes, from 0 to shares - 1. Each test makes its own
// BadMoments, so tests share no realm or device, while the deeds within one test share both.
class BadMomentsTest : public testing::TestWithParam<std::size_t> {};

/// To try all faults by hand, set EVERY_MOMENT to a part of the deeds' names, or to an empty text for all deeds.
TEST_P(BadMomentsTest, NothingIsLostOrDoubled) {
  // An unset variable gives null and an empty one gives "", and the two differ: null means the
  // ordinary run, while "" is found at position 0 in every name and so selects all deeds.
  const char* byHand = std::getenv("EVERY_MOMENT");
  BadMoments moments(byHand != nullptr);
  // With nine shares, test 0 takes rows 0, 9, 18 and so on: "train a hero", "put on a piece",
  // "summon a hero". Together the tests meet each row exactly once.
  for (std::size_t i = GetParam(); i < std::size(deeds); i += shares) {
    // By hand only the name counts, so deeds marked IsLong are tried as well. Otherwise the
    // comparison relies on IsLong being the last mark: one added after it in the enum would also
    // be left out of ordinary runs.
    const bool isWanted =
        byHand ? std::string_view(deeds[i].name).find(byHand) != std::string_view::npos : deeds[i].mark < Deed::IsLong;
    // The second argument is true when no further row follows for this test, that is for the last
    // nine rows of the table. If such a row is not wanted, the test does not try a killed program
    // on an earlier row in its place.
    if (isWanted) moments.Walk(deeds[i], i + shares >= std::size(deeds));
  }
}

// The end of the range is not included, so this makes the tests 0 to 8. Its start is written as
// std::size_t because both ends must have the same type. The same constant serves as the step in
// the loop above; if the two differed, rows would be left out or tried twice.
INSTANTIATE_TEST_SUITE_P(, BadMomentsTest, testing::Range(std::size_t{0}, shares));

}  // namespace
}  // namespace corvane
