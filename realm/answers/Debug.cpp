#include "protocol/debug.h"

#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/EnumNames.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Regions.h"
#include "realm/game/Calendars.h"
#include "realm/game/GameServer.h"
#include "realm/game/GuildWars.h"
#include "realm/game/NewItems.h"
#include "realm/game/Offers.h"
#include "realm/game/Rewards.h"
#include "realm/game/Tickets.h"
#include "realm/game/Vouchers.h"

namespace corvane::realm {
namespace {

constexpr std::int32_t mostAtOnce = 100;

std::int32_t CountOf(std::int32_t asked) { return std::clamp(asked, 1, mostAtOnce); }

Refusal Unknown(const char* what, const std::string& key) {
  return Refusal("There is no " + std::string(what) + " \"" + key + "\".");
}

QxDebug_AwardCurrencyResponse AwardCurrency(const QxDebug_AwardCurrencyRequest& ask, Player& player) {
  std::vector<QxCurrency_Pair> price = ask.currencyAmount;
  for (QxCurrency_Pair& pair : price) {
    if (!player.Data().currencyData.Has(pair.currencyKey)) throw Unknown("currency", pair.currencyKey);
    pair.currencyAmount = -pair.currencyAmount;
  }
  player.Pay(price);
  QxDebug_AwardCurrencyResponse answer;
  answer.currencyUpdateMessage.accountCurrencyData = player.Balances();
  return answer;
}

QxDebug_CheatHeroResponse GiveHero(const QxDebug_CheatHeroRequest& ask, Player& player) {
  const bool isAscended = ask.heroKey.ends_with("_a");
  const std::string key = ask.heroKey.substr(0, ask.heroKey.size() - (isAscended ? 2 : 0));
  const HeroData* kind = player.Data().heroData.Find(key);
  if (!kind) throw Unknown("hero", ask.heroKey);
  const std::int32_t stars = ask.stars > 0 ? ask.stars : kind->natStars;
  const std::int32_t level = std::max(ask.level, 1);
  const std::string step = std::to_string(stars) + '_' + std::to_string(level);
  if (!player.Data().heroLevelXPRequired.Has(step)) throw Unknown("level of heroes", step);
  QxItem_HeroItem hero = NewHero(player.Data(), key, stars, level);
  hero.isAscended = isAscended;
  hero.isActive = true;
  hero.rank = std::max(ask.rank, 1);
  const auto& most = isAscended ? kind->abilityUpgradesAscended : kind->abilityUpgrades;
  for (std::size_t i = 0; ask.max && i < 4; ++i) hero.abilityUpgradeCount[i] = most[i + 1];
  player.Add(std::move(hero));
  return {};
}

/// Gives all pieces of a set, in the order of the equipment table. Groups 0 and 1 are both the first set.
QxDebug_CheatEquipmentResponse GiveSet(const QxDebug_CheatEquipmentRequest& ask, Player& player) {
  std::vector<std::string> sets;
  for (const Row row : player.Data().equipmentData)
    if (const std::string set = row.GetOr("setKey", ""); set != "none" && std::ranges::count(sets, set) == 0)
      sets.push_back(set);
  const auto group = static_cast<std::size_t>(std::max(ask.groupID, 1)) - 1;
  if (group >= sets.size()) throw Unknown("group of equipment", std::to_string(ask.groupID));
  for (const Row row : player.Data().equipmentData)
    if (row.GetOr("setKey", "") == sets[group])
      player.Add(NewEquipment(player.Data(), std::string(row.Key()), 6, 1, QxEquipment_Rarity::Legendary));
  return {};
}

QxEquipment_Rarity RarityOf(const std::string& name) {
  using enum QxEquipment_Rarity;
  for (const QxEquipment_Rarity rarity : {Normal, Uncommon, Rare, Epic, Legendary})
    if (EqualsIgnoringCase(convertToString(rarity), name)) return rarity;
  throw Unknown("rarity", name);
}

QxDebug_GrantEquipmentResponse GiveEquipment(const QxDebug_GrantEquipmentRequest& ask, Player& player) {
  const auto& known = player.Data().equipmentData;
  if (!known.Has(ask.equipmentKey)) throw Unknown("equipment", ask.equipmentKey);
  if (!ask.abilityName.empty() && !known.Has(ask.abilityName)) throw Unknown("ability", ask.abilityName);
  QxItem_EquipmentItem piece =
      NewEquipment(player.Data(), ask.equipmentKey, std::clamp(ask.stars, 1, 6), 1, RarityOf(ask.rarity));
  if (!ask.abilityName.empty()) piece.abilityKey = ask.abilityName;
  for (std::int32_t i = CountOf(ask.count); i > 0; --i) player.Add(piece);
  return {};
}

QxDebug_GrantJewelResponse GiveJewels(const QxDebug_GrantJewelRequest& ask, Player& player) {
  using enum QxEquipment_JewelType;
  for (const QxEquipment_JewelType type : {Power, HP, Armor, Crit, Amp, Speed, AimDodge, Ability}) {
    const QxItem_JewelItem jewel = NewJewel(type, std::clamp(ask.stars, 1, 6));
    if (jewel.primaryStat != ask.jewelStat) continue;
    for (std::int32_t i = CountOf(ask.count); i > 0; --i) player.Add(jewel);
    return {};
  }
  throw Unknown("jewel for", std::string(convertToString(ask.jewelStat)));
}

/// Gives any reward that tables can name. Artifacts also have the name of their hero's family: "inkwitch_artifact".
QxDebug_CheatAwardItemsResponse GiveReward(const QxDebug_CheatAwardItemsRequest& ask, Player& player) {
  constexpr std::string_view ending = "_artifact";
  std::string award = ask.awardID;
  if (award.ends_with(ending)) award = "artifact_" + award.substr(0, award.size() - ending.size());
  std::vector<Reward> rewards = ReadRewards(award);
  for (Reward& reward : rewards)
    if (!player.Data().currencyData.Has(reward.key)) reward.quantity = CountOf(reward.quantity);
  QxReward_RewardDefinition given = Describe(player.Data(), rewards);
  if (given.currencyAwarded.empty() && given.heroRewards.empty() && given.equipmentRewards.empty() &&
      given.jewelRewards.empty())
    throw Unknown("reward", ask.awardID);
  Give(player, given);
  return {};
}

/// Returns the experience needed for `more` levels.
std::int32_t XpForMore(const Table& levels, std::int64_t xp, std::int32_t more) {
  std::int64_t reached = 0;
  for (const Row row : levels) reached += xp >= row.GetOr("xpRequired", 0);
  const auto wanted = std::min<std::int64_t>(reached + std::int64_t{more}, static_cast<std::int64_t>(levels.Size()));
  if (wanted <= reached) throw Refusal("Unknown level.");
  return static_cast<std::int32_t>(levels[static_cast<std::size_t>(wanted) - 1].GetOr("xpRequired", 0) - xp);
}

QxDebug_CheatVIPLevelResponse RaiseVIPLevel(const QxDebug_CheatVIPLevelRequest& ask, Player& player) {
  AddVipXp(player, XpForMore(player.Data().vipLevelsData, player.account.accountVIPXp, ask.levels));
  QxDebug_CheatVIPLevelResponse answer;
  answer.newVIPXPTotal = player.account.accountVIPXp;
  return answer;
}

/// Starts any mission with the player's heroes.
QxDebug_PlayDebugMissionResponse BeginMission(const QxDebug_PlayDebugMissionRequest& ask, Player& player) {
  if (player.content.Mission(ask.missionXMLname).empty()) throw Unknown("mission", ask.missionXMLname);
  QxDebug_PlayDebugMissionResponse answer;
  answer.missionInfo = IssueTicket(player, {.mission = ask.missionXMLname, .characterIDs = ask.characterIDs});
  return answer;
}

/// Grants the rewards of a rank in the first tier of a guild war.
QxDebug_CheatGuildWarPlacementRewardsResponse RewardWarPlace(const QxDebug_CheatGuildWarPlacementRewardsRequest& ask,
                                                             Player& player) {
  const Row tier = *player.Data().guildWarCompletionRewards.begin();
  const std::string column = "place" + std::to_string(ask.place) + "Rewards";
  if (!tier.Has(column)) throw Unknown("place", std::to_string(ask.place));
  for (const Reward& reward : ReadRewards(tier.GetOr(column, ""))) SendVoucher(player, reward, "guild_conquest_title");
  return {};
}

}  // namespace

void AnswerDebug(GameServer& server) {
  server.On<QxDebug_PlayDebugMissionRequest>(BeginMission);
  server.On<QxDebug_CheatGuildWarPlacementRewardsRequest>(RewardWarPlace);
  // The request names no war, so it applies to both.
  server.On<QxDebug_GuildWarsClaimTerritoryRequest>(
      [&players = server.GetPlayers()](const QxDebug_GuildWarsClaimTerritoryRequest& ask, Player& player) {
        std::apply([&](const auto&... wars) { (wars->Seize(player, ask.territoryID), ...); }, players.wars);
      });
  server.On<QxDebug_CheatDoubleXPRequest>([](const QxDebug_CheatDoubleXPRequest& ask, Player& player) {
    BeginBoost(player, QxAccount_PerkType::MissionXPIncrease, ask.durationInMinutes, 1);
    return QxDebug_CheatDoubleXPResponse();
  });
  // Pretends that the last login was yesterday, so that the next one brings the first reward again.
  server.On<QxDebug_ResetDailyLoginRewardsRequest>([](const QxDebug_ResetDailyLoginRewardsRequest&, Player& player) {
    player.Of<Calendars>() = {.lastVisit = Now() - TimeSpan::FromDays(1), .returned = {}};
    return QxDebug_ResetDailyLoginRewardsResponse();
  });
  server.On<QxDebug_CheatTestQueueRequest>(
      [](const QxDebug_CheatTestQueueRequest& ask, Player&) -> QxDebug_CheatTestQueueResponse {
        throw Unknown("queue", ask.queueName);
      });
  server.On<QxGuild_CheatGuildConquestPointsRequest>(
      [](const QxGuild_CheatGuildConquestPointsRequest& ask, Player& player) {
        player.Earn("conquest_points", ask.amount);
        return QxGuild_CheatGuildConquestPointsResponse();
      });
  server.On<QxDebug_AwardCurrencyRequest>(AwardCurrency);
  server.On<QxDebug_CheatHeroRequest>(GiveHero);
  server.On<QxDebug_CheatEquipmentRequest>(GiveSet);
  server.On<QxDebug_GrantEquipmentRequest>(GiveEquipment);
  server.On<QxDebug_GrantJewelRequest>(GiveJewels);
  server.On<QxDebug_CheatAwardItemsRequest>(GiveReward);
  server.On<QxDebug_CheatVIPLevelRequest>(RaiseVIPLevel);
  server.On<QxDebug_CheatLevelUpAccountRequest>([](const QxDebug_CheatLevelUpAccountRequest& ask, Player& player) {
    Grant(player, {}, XpForMore(player.Data().accountData, player.account.accountXp, ask.numLevels));
    return QxDebug_CheatLevelUpAccountResponse();
  });
  server.On<QxDebug_ClearStorePurchasesRequest>([](const QxDebug_ClearStorePurchasesRequest&, Player& player) {
    player.Of<Redeems>().clear();
    return QxDebug_ClearStorePurchasesResponse();
  });
  server.On<QxAccount_ResetAccountRequest>(
      [&players = server.GetPlayers()](const QxAccount_ResetAccountRequest&, Player& player) {
        players.Forget(player);
        return QxAccount_ResetAccountResponse();
      });

  server.On<QxDebug_UnlockAllStoryRegionsRequest>([](const QxDebug_UnlockAllStoryRegionsRequest&, Player& player) {
    auto& story = player.map.storyRegions;
    for (const Row row : player.Data().storyRegionData)
      if (std::ranges::count(story, row.Key(), &QxWorldMap_ServerStoryRegion::regionKey) == 0)
        OpenStoryRegion(player, std::string(row.Key()));
    SendRifts(player);
    SendMine(player);
    QxDebug_UnlockAllStoryRegionsResponse answer;
    answer.storyRegions = story;
    return answer;
  });
  // The first region stays open, because it unlocks the others.
  server.On<QxDebug_LockAllStoryRegionsRequest>([](const QxDebug_LockAllStoryRegionsRequest&, Player& player) {
    auto& story = player.map.storyRegions;
    OpenStoryRegion(player, std::string((*player.Data().storyRegionData.begin()).Key()));
    story.erase(story.begin(), story.end() - 1);
    QxDebug_LockAllStoryRegionsResponse answer;
    answer.storyRegions = story;
    return answer;
  });
}

}  // namespace corvane::realm
