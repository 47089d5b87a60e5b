// Whatever goes wrong while something is paid, given or taken: it happens once or not at all, and the game goes on.
#include "journeys/BadMoments.h"
#include "protocol/building.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Rewards.h"
#include "realm/game/Vouchers.h"

namespace corvane {
namespace {

using realm::Player;
using realm::Players;

constexpr Deed deeds[] = {
    {"train a hero", "Fusion", "@reedbow_nature @xpmat_large button", "hero"},
    {"evolve a hero", "Fusion", "@mossback_nature @evomat_3 @evomat_3 @evomat_3 button", "soft_currency"},
    {"rank up", "Fusion", "@kitewing_nature @rankmat_any button", "hero"},
    {"ascend", "Barracks", "@pistoleer_light ascendTab awakenButton", "essence"},
    {"ascend a stat", "Barracks", "@knight_light ascendTab statNameText ascendButton", "essence"},
    {"craft a hero", "HeroCraftingRecipes",
     "Shadow craftHeroButton @mossback_shadow @kitewing_shadow @inkwitch_dark @knight_fire evolvePanelEvolveButton",
     "hero"},
    {"learn as a commander", "Barracks", "commanderSkillsButton upgradeBtn", "corvane_raid_skill"},
    {"lock a hero", "Barracks", "@pistoleer_light lockedToggle", "hero", nullptr, Deed::IsSeen},
    {"fuse essences", "CurrencyFusion2",
     "CurrencyFusionContentCell2-3 FusionElement/actions/ActionButton ConfirmButton 3s", "essence"},
    {"put on a piece", "Equipment", "ring EquipmentScrollViewCell-0 equipButton", "piece"},
    {"sell a piece", "Equipment", "ring EquipmentScrollViewCell-0 sellButton ConfirmButton", "piece"},
    {"take off a piece", "Equipment", "helm unequipButton confirmButton", "piece"},
    {"upgrade a piece", "Equipment", "helm upgradeButton", "piece"},
    {"upgrade a jewel", "Equipment", "jewels InventoryJewelCell-0 ConfirmButton", "jewel"},
    {"put on all", "Equipment", "changeHeroButton @knight_light _autoEquip confirmButton", "piece"},
    {"upgrade all", "Equipment", "_autoUpgrade confirmButton", "piece"},
    {"take off all", "Equipment", "_unequipAll confirmButton", "piece"},
    {"sell many pieces", "Equipment", "sellItemsModeButton EquipmentScrollViewCell-0 sellItemsNowButton", "piece"},
    {"summon a hero", "Summon", "summon1Button", "basic_scroll"},
    {"summon by shards", "Summon", "shardButton selectButton", "shard"},
    {"summon an artifact", "ArtifactSummon", "summon1Button", "piece"},
    {"buy marks", "store|marks", "$marks_small offerPurchaseButton", "hard_currency"},
    {"buy for real money", "store|gems", "$starglass_500 offerPurchaseButton ConfirmButton", "letters", nullptr,
     Deed::IsKept},
    {"buy energy", "contextualstore|energy", "$energy_60 offerPurchaseButton", "hard_currency"},
    {"more room", "*BuyInventoryCapacityDialog", "buy0Button", "hard_currency"},
    {"open a letter", "Inbox", "redeemButton", "letters"},
    {"open all letters", "Inbox", "redeemAllButton", "letters"},
    {"claim a daily quest", "worldmap|quest|daily", "claimRewardsButton", "soft_currency",
     [](Players&, Player& player) { Score(player, QxQuest_ObjectiveType::NodeDefeat, "story_9_9", 10); }},
    {"found a guild", "GuildCreate", "guildNameInput=Kettles createGuildButton", "soft_currency",
     [](Players& players, Player& player) { players.guilds.Leave(player); }},
    {"open a friend's gift", "Friends", "giftsTab redeemAllButton", "letters",
     [](Players& players, Player& player) { SendFriendGift(player, *players.Inhabitants().front()); }},
    {"build", "Outpost", "fusion/button ConfirmButton", "building",
     [](Players&, Player& player) {
       for (auto& its : player.buildings)
         if (its.buildingKey == "fusion") its.level = 0;
     }},
    {"give to the guild", "GuildContributeScreen", "contributeGold/contributeButton", "soft_currency"},
    {"ask for another opponent", "worldmap|arena", "fightButton arenaRefreshButton", "soft_currency"},
    {"turn blades in", "worldmap|arena", "turnInButton", "pvpblades"},
    {"fight", "worldmap|region|story_1",
     "StoryNodeCell-0/againButton @knight_light @kitewing_nature @mossback_nature @reedbow_nature @pistoleer_light "
     "confirmButton 8s win 3s continuePromptText",
     "energy", nullptr, Deed::IsLong},
    {"save a team", "worldmap|region|story_1",
     "StoryNodeCell-0/againButton @knight_light saveTeamsButton inputTextField=Kettles ConfirmButton", "team"},
    {"raid an island", "worldmap|region|story_1",
     "StoryNodeCell-0/againButton @knight_light @kitewing_nature @mossback_nature raidAllButton ConfirmButton 3s",
     "energy"},
    {"raid the arena", "worldmap|arena",
     "raidButton @knight_light @kitewing_nature @mossback_nature @reedbow_nature @pistoleer_light raidAllButton "
     "ConfirmButton 3s",
     "arena_energy"},
    {"duel", "worldmap|arena",
     "fightButton @knight_light @kitewing_nature @mossback_nature @reedbow_nature @pistoleer_light confirmButton 8s "
     "win 3s continuePromptText",
     "arena_energy", nullptr, Deed::IsLong},
    {"open a shrine", "worldmap|temples",
     "TempleRegionCell-0/floor1/button @knight_light @kitewing_nature @mossback_nature @reedbow_nature "
     "@pistoleer_light confirmButton 8s win 3s continuePromptText",
     "temple_key", nullptr, Deed::IsLong},
    {"drum for the guild", "worldmap|war", "damage/button ConfirmButton", "hard_currency",
     [](Players& players, Player&) { players.warBoosts.clear(); }},
    {"claim referral", "friends|refer", "claimButton", "hard_currency"},
};

/// The table is shared out, so that few logins serve all. In each share the program is killed once.
constexpr std::size_t shares = 6;
class BadMomentsTest : public testing::TestWithParam<std::size_t> {};

/// By hand: EVERY_MOMENT=gift walks the deeds with that in their names thoroughly, EVERY_MOMENT= all of them.
TEST_P(BadMomentsTest, NothingIsLostOrDoubled) {
  const char* byHand = std::getenv("EVERY_MOMENT");
  BadMoments moments(byHand != nullptr);
  for (std::size_t i = GetParam(); i < std::size(deeds); i += shares) {
    const bool isWanted =
        byHand ? std::string_view(deeds[i].name).find(byHand) != std::string_view::npos : deeds[i].mark != Deed::IsLong;
    if (isWanted) moments.Walk(deeds[i], i + shares >= std::size(deeds));
  }
}

INSTANTIATE_TEST_SUITE_P(, BadMomentsTest, testing::Range(std::size_t{0}, shares));

}  // namespace
}  // namespace corvane
