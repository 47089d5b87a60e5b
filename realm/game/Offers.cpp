#include "realm/game/Offers.h"

#include <algorithm>
#include <utility>

#include "foundation/Clock.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/RewardTexts.h"
#include "gamedata/Timespans.h"
#include "realm/game/Now.h"
#include "realm/game/Player.h"

namespace corvane::realm {
namespace {

enum Picture : bool { Borrowed, Own };  // `Borrowed` shows the picture of the first reward

constexpr struct {
  const char *id, *category, *price, *brings;
  Picture picture = Borrowed;
  std::int32_t maxRedeems = 0;
  const char* originalPrice = "";
  QxStore_OfferRefreshType refreshType{};
  std::int32_t hours = 0, guildLevel = 0;
} shop[] = {
    {"basic_scrolls_5", "lanterns", "90 hard_currency", "5 basic_scroll", Own},
    {"mystical_scroll_1", "lanterns", "150 hard_currency", "1 mystical_scroll"},
    {"mystical_scroll_weekly", "lanterns", "75 hard_currency", "1 mystical_scroll", Borrowed, 1, "",
     QxStore_OfferRefreshType::weekly},
    {"mystical_scroll_ice", "lanterns", "150 enchanted_ice_currency", "1 mystical_scroll"},
    {"mystical_scrolls_10", "lanterns", "1350 hard_currency", "10 mystical_scroll", Own},
    {"legendary_scroll_1", "lanterns", "600 hard_currency", "1 legendary_scroll"},
    {"gift_lantern", "gifts", "0 hard_currency", "1 basic_scroll", Borrowed, 1},
    {"lantern_encore", "encores", "100 hard_currency", "1 mystical_scroll", Borrowed, 1, "150 hard_currency",
     QxStore_OfferRefreshType::daily},
    {"pack_welcome", "offers", "", "300 hard_currency, 2 mystical_scroll, 1 bellringer_nature", Own, 1},
    {"starglass_80", "gems", "", "80 hard_currency", Own},
    {"starglass_500", "gems", "", "500 hard_currency", Own},
    {"starglass_1200", "gems", "", "1200 hard_currency", Own},
    {"starglass_3000", "gems", "", "3000 hard_currency", Own},
    {"marks_found", "marks", "0 hard_currency", "1500 soft_currency", Own, 1, "", {}, 8},
    {"marks_small", "marks", "40 hard_currency", "20000 soft_currency", Own},
    {"marks_medium", "marks", "180 hard_currency", "100000 soft_currency", Own},
    {"marks_large", "marks", "800 hard_currency", "500000 soft_currency", Own},
    {"energy_daily", "energy", "10 hard_currency", "40 energy", Borrowed, 2, "", QxStore_OfferRefreshType::daily},
    {"energy_60", "energy", "30 hard_currency", "60 energy"},
    {"temple_keys_5", "energy", "40 hard_currency", "5 temple_key", Own},
    {"arena_energy_5", "energy", "40 hard_currency", "5 arena_energy", Own},
    {"chest_helm", "equipment", "15000 soft_currency", "armor_helm:3"},
    {"chest_boots", "equipment", "15000 soft_currency", "speed_boots:3"},
    {"chest_weapon", "equipment", "15000 soft_currency", "power_weapon:3"},
    {"artifact_core_1", "equipment", "120 hard_currency", "1 artifact_core"},
    {"epic_artifact_core_1", "equipment", "400 hard_currency", "1 epic_artifact_core"},
    {"wisp_large", "heroes", "4000 soft_currency", "1 xpmat_large"},
    {"wisp_skill", "heroes", "80 hard_currency", "1 skillmat_any"},
    {"guild_artifact_core", "guild", "2000 guild_currency", "1 legendary_artifact_core", Borrowed, 0, "", {}, 0, 6},
    {"guild_essence", "guild", "200 guild_currency", "10 essence_guild_small"},
    {"bounty_core_basic", "guild", "150 guild_currency", "1 raid_bounty_basic_core"},
    {"bounty_core_epic", "guild", "60 hard_currency", "1 raid_bounty_epic_core"},
    {"bounty_core_legendary", "guild", "120 hard_currency", "1 raid_bounty_legendary_core"},
    {"airship_1", "offers", "300 hard_currency", "1 airshipItem", Borrowed, 3},
    {"welcome_pack", "offers", "250 hard_currency", "3 basic_scroll, 30000 soft_currency, 2 mystical_scroll", Own, 1,
     "400 hard_currency"},

    {"summon_basic_scroll", "", "1 basic_scroll", "@group_basic"},
    {"summon_mystical_scroll", "", "1 mystical_scroll", "@group_mystical"},
    {"summon_legendary_scroll", "", "1 legendary_scroll", "@group_legendary"},
    {"summon_light_dark_scroll", "", "1 light_dark_scroll", "@group_light_dark"},
    {"summon_shard_friends_currency", "", "25 shard_friends_currency", "@group_mystical"},
    {"summon_artifact_core", "", "1 artifact_core", "@artifact:2"},
    {"summon_epic_artifact_core", "", "1 epic_artifact_core", "@artifact:4"},
    {"summon_legendary_artifact_core", "", "1 legendary_artifact_core", "@artifact:6"},
    {"summon_shard_kitewing_nature", "", "40 shard_kitewing_nature", "kitewing_nature"},
    {"summon_shard_hero_vault_tier_1", "", "30 shard_hero_vault_tier_1", "@hero_vault:3"},
    {"summon_shard_hero_vault_tier_2", "", "40 shard_hero_vault_tier_2", "@hero_vault:4"},
    {"summon_shard_hero_vault_tier_3", "", "50 shard_hero_vault_tier_3", "@hero_vault:5"},
    {"summon_equipment_shard_power", "", "30 equipment_shard_power", "power_weapon:5"},
    {"summon_equipment_shard_hp", "", "30 equipment_shard_hp", "hp_chest:5"},
    {"free_bounty_summon", "", "1 raid_bounty_free_core, 0 soft_currency", ""},
    {"basic_bounty_summon", "", "1 raid_bounty_basic_core, 2000 soft_currency", ""},
    {"epic_bounty_summon", "", "1 raid_bounty_epic_core, 5000 soft_currency", ""},
    {"legendary_bounty_summon", "", "1 raid_bounty_legendary_core, 10000 soft_currency", ""},
    {"mythic_bounty_summon", "", "1 raid_bounty_mythic_core, 20000 soft_currency", ""},
    {"arena_blades_1", "", "50 pvpblades", "8000 soft_currency, 10 hard_currency"},
    {"arena_blades_2", "", "75 pvpblades", "15000 soft_currency, 20 hard_currency"},
    {"arena_blades_3", "", "100 pvpblades", "25000 soft_currency, 30 hard_currency, 1 basic_scroll"},
    {"arena_blades_4", "", "125 pvpblades", "35000 soft_currency, 40 hard_currency, 2 basic_scroll"},
    {"arena_blades_5", "", "150 pvpblades", "50000 soft_currency, 50 hard_currency, 1 mystical_scroll"},
    {"arena_blades_6", "", "175 pvpblades", "70000 soft_currency, 60 hard_currency, 1 mystical_scroll"},
    {"gw_boost_damage", "", "50 hard_currency", ""},
    {"gw_boost_damagereduction", "", "50 hard_currency", ""},
    {"gw_boost_crit", "", "50 hard_currency", ""},
    {"gw_boost_speed", "", "50 hard_currency", ""},
    {"mission_continue", "", "50 hard_currency", ""},
    {"account_change_name", "", "100 hard_currency", ""},
    {"guild_create", "", "20000 soft_currency", ""},
    {"guild_change_name", "", "10000 soft_currency", ""},
};

/// Ends of the periods in which purchases were counted.
struct PeriodEnds : std::map<std::string, DateTime> {};

}  // namespace

std::vector<Offer> OffersOf(const GameData& data) {
  std::vector<Offer> offers;
  const auto add = [&](const std::string& id, const std::string& price, const char* category = "",
                       const char* brings = "") {
    offers.push_back({id, category, getCurrencyPairsFromString(price), brings});
  };
  add("account_change_name_limited", "0 hard_currency");
  offers.back().maxRedeems = 1;
  for (const auto& row : shop) {
    add(row.id, row.price, row.category, row.brings);
    offers.back().maxRedeems = row.maxRedeems;
    if (offers.back().price.empty()) offers.back().iapProductID = std::string("game.corvane.") + row.id;
    offers.back().originalPrice = getCurrencyPairsFromString(row.originalPrice);
    offers.back().refreshType = row.refreshType;
    offers.back().hours = row.hours;
    offers.back().guildLevel = row.guildLevel;
    offers.back().hasPicture = row.picture == Own;
  }
  for (int stars = 1; stars <= 6; ++stars) {
    const std::string target = "target_" + std::to_string(stars) + "star_material_";
    for (int material = 1; material <= 6; ++material) {
      const std::string price = std::to_string(100 * stars * material) + " soft_currency";
      add("train_" + target + std::to_string(material) + "star", price);
      add("fuse_" + target + std::to_string(material) + "star", price);
    }
    if (const std::string id = data.heroStarsData[static_cast<std::size_t>(stars)].GetOr("evolutionOffer", "");
        !id.empty())
      add(id, std::to_string(2000 * stars * stars) + " soft_currency");
  }
  const auto addGift = [&](const char* kind, const char* price, const char* thanks, std::int32_t xp, int timesADay) {
    add(std::string("guild_xp_contribution_") + kind, price, "", thanks);
    offers.back().guildXp = xp;
    offers.back().maxRedeems = timesADay;
    if (timesADay > 0) offers.back().refreshType = QxStore_OfferRefreshType::daily;
  };
  addGift("free", "0 soft_currency", "10 guild_currency", 50, 1);
  addGift("gold", "5000 soft_currency", "20 guild_currency", 100, 3);
  addGift("honor", "20 trophy", "30 guild_currency", 150, 3);
  addGift("gem", "50 hard_currency", "100 guild_currency", 500, 0);
  int built = 0;
  for (const Row level : data.buildingLevelsData)
    if (const std::string id = level.GetOr("upgradeOffer", ""); !id.empty())
      add(id, std::to_string(2500 * ++built) + " soft_currency");
  for (const Table* storage :
       {&data.heroRegularInventoryData, &data.heroShadowEtherealInventoryData, &data.heroRegularInactiveInventoryData,
        &data.heroShadowEtherealInactiveInventoryData, &data.equipmentInventoryData, &data.jewelInventoryData}) {
    int gems = 0;
    for (const Row level : *storage) {
      const std::string sold = level.GetOr("upgradeCostOffers", "");
      for (const std::string_view id : Split(sold, ','))
        add(std::string(id), std::to_string(gems += 25) + " hard_currency");
    }
  }
  return offers;
}

Offer FindOffer(const GameData& data, const std::string& id) {
  const auto offers = OffersOf(data);
  const auto offer = std::ranges::find(offers, id, &Offer::id);
  return offer == offers.end() ? throw Refusal("store_purchase_offer_notavailable") : *offer;
}

DateTime NextDay(const GameData& data) {
  const TimeSpan begin = TimeSpan::FromHours(data.gameDefs.GetOr("daily_reset_hour", 0));
  return (Now() - begin).Date() + TimeSpan::FromDays(1) + begin;
}

DateTime EndOfPeriod(const GameData& data, const Offer& offer) {
  const JsonObject& defs = data.gameDefs;
  if (offer.refreshType == QxStore_OfferRefreshType::daily) return NextDay(data);
  if (offer.refreshType == QxStore_OfferRefreshType::weekly)
    return TimeSpanBoundary(defs.Get<std::string>("weekly_reset_day_of_week") + '-' +
                            std::to_string(defs.GetOr("daily_reset_hour", 0)))
        .Next(Now());
  const std::int64_t length = TimeSpan::FromHours(offer.hours).ticks;
  return length > 0 ? DateTime((Now().ticks / length + 1) * length) : DateTime();
}

std::int32_t& RedeemsOf(Player& player, const Offer& offer) {
  std::int32_t& redeems = player.Of<Redeems>()[offer.id];
  const DateTime end = EndOfPeriod(player.Data(), offer);
  if (std::exchange(player.Of<PeriodEnds>()[offer.id], end) != end) redeems = 0;
  return redeems;
}

void Redeem(Player& player, const Offer& offer, std::int32_t count) {
  // Requires a receipt from the phone's store.
  if (!offer.iapProductID.empty()) throw Refusal("store_purchase_offer_notavailable");
  std::int32_t& redeems = RedeemsOf(player, offer);
  if (offer.maxRedeems > 0 && redeems + count > offer.maxRedeems) throw Refusal("store_purchase_offer_notavailable");
  auto price = offer.price;
  for (QxCurrency_Pair& pair : price) pair.currencyAmount *= count;
  player.Pay(price);
  redeems += count;
}

}  // namespace corvane::realm
