#include "realm/game/Rewards.h"

#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/Numbers.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/EnumNames.h"
#include "protocol/hero.h"
#include "realm/game/NewItems.h"
#include "realm/game/Player.h"

namespace corvane::realm {
namespace {

/// The sources of the bonuses for real money and for attacks on the guild's bosses. Only those of the highest level
/// count.
constexpr const char *vipSource = "vip", *favourSource = "raid vip level";
constexpr const char* favour = "corvane_raid_vip_points";  ///< points for attacks on the guild's bosses

/// Replaces the earlier bonuses of the same source.
void AddPerks(Player& player, const std::string& cell, const std::string& source) {
  for (const std::string_view bonus : Split(cell, ',')) {
    const auto parts = Split(bonus, ' ');
    const auto type = FindEnum<QxAccount_PerkType>(parts.front());
    const auto amount = ParseFloat(parts.back());
    if (!type || !amount) {
      Logger::Warning("Unknown bonus \"" + std::string(bonus) + "\".");
      continue;
    }
    auto perk = std::ranges::find(player.perks, *type, &QxAccount_Perk::perkType);
    if (perk == player.perks.end()) {
      perk = player.perks.emplace(perk);
      perk->perkType = *type;
    }
    std::erase_if(perk->mods, [&](const QxAccount_PerkMod& mod) { return mod.source == source; });
    QxAccount_PerkMod& mod = perk->mods.emplace_back();
    mod.data = *amount;
    mod.source = source;
  }
}

/// Adds the bonuses that the account keeps permanently for this level.
void AddLevelPerks(Player& player, std::int32_t level) {
  AddPerks(player, player.Data().accountData[static_cast<std::size_t>(level) - 1].GetOr("perks", ""),
           "level_" + std::to_string(level));
}

void AddAccountXp(Player& player, std::int32_t xp) {
  const std::int32_t before = AccountLevel(player);
  player.account.accountXp += xp;
  QxAccount_AccountUpdateMessage update;
  update.accountXp = player.account.accountXp;
  update.accountVIPXp = player.account.accountVIPXp;
  player.Push(update);
  for (std::int32_t level = before + 1; level <= AccountLevel(player); ++level) {
    const double airships = player.Perk(QxAccount_PerkType::TotalAirshipsIncrease);
    AddLevelPerks(player, level);
    QxAccount_PerksMessage perks;
    perks.perks = player.perks;
    player.Push(perks);
    QxAccount_AccountLevelUpMessage risen;
    risen.newLevel = level;
    risen.addedAirships = static_cast<std::int32_t>(player.Perk(QxAccount_PerkType::TotalAirshipsIncrease) - airships);
    for (std::int32_t i = 0; i < risen.addedAirships; ++i) player.Add(QxItem_AirshipItem());
    risen.addedEnergy = static_cast<std::int32_t>(player.Perk(QxAccount_PerkType::MaxEnergy));
    player.Earn("energy", risen.addedEnergy);
    risen.addedItems.currencyKey = "energy";  // shown to the player as the reward
    risen.addedItems.quantity = risen.addedEnergy;
    player.Push(risen);
  }
}

}  // namespace

std::vector<Reward> ReadRewards(std::string_view cell) {
  std::vector<Reward> rewards;
  for (const std::string_view entry : Split(cell, ',')) {
    const auto parts = Split(entry, ' ');
    if (parts.empty()) continue;
    const auto thing = Split(parts.back(), ':');
    const auto number = [](std::string_view text, std::int32_t otherwise) {
      return ParseInteger<std::int32_t>(text).value_or(otherwise);
    };
    rewards.push_back({std::string(thing.front()), parts.size() == 2 ? number(parts.front(), 1) : 1,
                       thing.size() == 2 ? number(thing.back(), 0) : 0});
  }
  return rewards;
}

QxReward_RewardDefinition Describe(const GameData& data, const std::vector<Reward>& rewards) {
  QxReward_RewardDefinition described;
  for (const Reward& reward : rewards) {
    const auto count = static_cast<std::size_t>(std::max(reward.quantity, 0));
    const auto jewel = FindEnum<QxEquipment_JewelShape>(reward.key);
    if (data.currencyData.Has(reward.key)) {
      QxCurrency_Pair& pair = described.currencyAwarded.emplace_back();
      pair.currencyKey = reward.key;
      pair.currencyAmount = reward.quantity;
    } else if (data.heroData.Has(reward.key)) {
      auto& heroes = described.heroRewards;
      heroes.insert(heroes.end(), count, NewHero(data, reward.key, reward.stars));
    } else if (data.equipmentData.Has(reward.key)) {
      auto& pieces = described.equipmentRewards;
      pieces.insert(pieces.end(), count, NewEquipment(data, reward.key, std::max(reward.stars, 1), 1, reward.rarity));
    } else if (jewel) {
      auto& jewels = described.jewelRewards;
      jewels.insert(jewels.end(), count,
                    NewJewel(static_cast<QxEquipment_JewelType>(*jewel), std::max(reward.stars, 1)));
    } else if (!reward.key.empty()) {
      Logger::Warning("The realm cannot grant \"" + reward.key + "\".");
    }
  }
  return described;
}

void Give(Player& player, QxReward_RewardDefinition& rewards) {
  for (const QxCurrency_Pair& pair : rewards.currencyAwarded) player.Earn(pair.currencyKey, pair.currencyAmount);
  for (auto& hero : rewards.heroRewards) hero = player.Add(hero);
  for (auto& piece : rewards.equipmentRewards) piece = player.Add(piece);
  for (auto& jewel : rewards.jewelRewards) jewel = player.Add(jewel);
  if (rewards.accountXPReward > 0) AddAccountXp(player, static_cast<std::int32_t>(rewards.accountXPReward));
}

QxReward_RewardDefinition Grant(Player& player, const std::vector<Reward>& rewards, std::int32_t accountXp) {
  QxReward_RewardDefinition granted = Describe(player.Data(), rewards);
  granted.accountXPReward = accountXp;
  Give(player, granted);
  return granted;
}

std::int64_t WithXpBonus(const Player& player, std::int64_t xp) {
  return TruncateToInt64(static_cast<double>(xp) * (1 + player.Perk(QxAccount_PerkType::MissionXPIncrease)));
}

void Teach(Player& player, const std::vector<QxGukey>& heroes, std::int64_t xp, QxReward_RewardDefinition& rewards) {
  rewards.heroXPReward = xp;
  for (const QxGukey& id : heroes) {
    const auto found = std::ranges::find(player.heroes, id, &QxItem_HeroItem::uniqueID);
    if (found == player.heroes.end()) continue;
    QxItem_HeroItem& hero = *found;
    if (player.Data().heroData[hero.heroKey].heroType == HeroType::material) continue;
    hero.xp = SaturatingAdd(hero.xp, xp);  // added even at the highest level, so that the hero is listed
    QxHero_XpUpdateMessage update;
    update.heroID = id;
    update.newXp = hero.xp;
    update.newRankXP = hero.rankXP;
    player.Push(update);
    rewards.heroXpUpdatedHeroIDs.push_back(id);
    rewards.heroXpUpdatedHeroes.push_back(hero);
  }
}

std::int32_t AccountLevel(const Player& player) {
  std::int32_t level = 1;
  for (const Row row : player.Data().accountData)
    if (player.account.accountXp >= row.GetOr("xpRequired", 0)) level = row.GetOr("level", level);
  return level;
}

/// Returns the levels reached by an increase of experience.
static std::vector<Row> LevelsBetween(const Table& levels, std::int64_t before, std::int64_t after) {
  std::vector<Row> reached;
  for (const Row row : levels)
    if (const auto required = row.GetOr("xpRequired", 0); required > before && required <= after)
      reached.push_back(row);
  return reached;
}

void AddPerksOfLevels(Player& player) {
  for (std::int32_t level = 1; level <= AccountLevel(player); ++level) AddLevelPerks(player, level);
  for (const Row row : LevelsBetween(player.Data().vipLevelsData, 0, player.account.accountVIPXp))
    AddPerks(player, row.GetOr("perks", ""), vipSource);
  for (const Row row : LevelsBetween(player.Data().corvaneRaidVIPLevelsData, 0, player.Balance(favour)))
    AddPerks(player, row.GetOr("perks", ""), favourSource);
}

/// Grants the rewards of a level. Its bonuses replace those of the previous level.
static QxReward_RewardDefinition Reach(Player& player, const Row& level, const std::string& source) {
  AddPerks(player, level.GetOr("perks", ""), source);
  QxAccount_PerksMessage perks;
  perks.perks = player.perks;
  player.Push(perks);
  return Grant(player, ReadRewards(level.GetOr("levelUpReward", "")));
}

void AddVipXp(Player& player, std::int32_t xp) {
  const auto before = player.account.accountVIPXp;
  player.account.accountVIPXp += xp;
  QxAccount_AccountUpdateMessage update;
  update.accountXp = player.account.accountXp;
  update.accountVIPXp = player.account.accountVIPXp;
  player.Push(update);
  for (const Row row : LevelsBetween(player.Data().vipLevelsData, before, player.account.accountVIPXp)) {
    QxAccount_AccountVIPLevelUpMessage risen;
    risen.newVIPLevel = row.GetOr("level", 0);
    risen.rewards = Reach(player, row, vipSource);
    player.Push(risen);
  }
}

void AddRaidFavour(Player& player, std::int32_t points) {
  const std::int64_t before = player.Balance(favour);
  player.Earn(favour, points);
  for (const Row row : LevelsBetween(player.Data().corvaneRaidVIPLevelsData, before, player.Balance(favour))) {
    QxAccount_CorvaneRaidVIPLevelUpMessage risen;
    risen.newCorvaneRaidVIPLevel = row.GetOr("level", 0);
    risen.rewards = Reach(player, row, favourSource);
    player.Push(risen);
  }
}

}  // namespace corvane::realm
