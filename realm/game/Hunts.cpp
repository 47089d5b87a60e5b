#include "realm/game/Hunts.h"

#include <algorithm>

#include "foundation/Numbers.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "gamedata/RaidLookups.h"
#include "realm/game/Offers.h"
#include "realm/game/Players.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

constexpr double neighboursPause = 300;  // seconds between attacks of other members

std::string GuildBoard(const QxCorvaneRaid_RaidBoss& boss, const char* column, const Player& player) {
  return boss.raidId + '.' + column + '.' + player.guild.ToString() + "-guild_leaderboard_corvane_raids";
}
std::string GlobalBoard(const QxCorvaneRaid_RaidBoss& boss, const char* column) {
  return boss.raidId + '.' + column + ".global-global_leaderboard_corvane_raids";
}

std::int32_t Seconds(DateTime moment) { return static_cast<std::int32_t>(TimeTools::ToDouble(moment)); }

struct AllHunts {
  std::map<std::string, Hunt> byGuild;
};

}  // namespace

QxCorvaneRaid_RaidBoss& Hunt::Current() {
  const auto next = std::ranges::find_if(bosses, [](const auto& boss) { return boss.hp > 0; });
  return next == bosses.end() ? bosses.back() : *next;
}

Hunts::Hunts(Players& players) : players_(players), hunts_(players.Of<AllHunts>().byGuild) {
  for (const auto& [device, player] : players)
    if (const auto hunt = hunts_.find(player->guild.ToString()); hunt != hunts_.end() && hunt->second.began.IsSet())
      AwaitNeighbour(*player);
}

Hunt& Hunts::Of(const Player& player) {
  if (player.guild.IsEmpty()) throw Refusal("guildwar_no_corvane_msg");
  Hunt& hunt = hunts_[player.guild.ToString()];
  if (!hunt.bosses.empty()) {
    if (hunt.Current().hp <= 0 && !hunt.began.IsSet() && Now() >= hunt.opens) BeginAnew(player, hunt);
    return hunt;
  }
  for (const Row row : player.Data().corvaneRaidData) {
    QxCorvaneRaid_RaidBoss& boss = hunt.bosses.emplace_back();
    boss.raidId = row.Key();
    boss.hp = boss.maxHp = row.Get<std::int64_t>("maxHp");
  }
  SeedTimesOfOthers(player);
  return hunt;
}

/// Restores all bosses and clears their boards.
void Hunts::BeginAnew(const Player& player, Hunt& hunt) {
  for (QxCorvaneRaid_RaidBoss& boss : hunt.bosses) {
    boss.hp = boss.maxHp;
    for (const char* column : {"individual_damage", "individual_score"})
      players_.scores.Clear(GuildBoard(boss, column, player));
  }
  for (const auto& member : MembersWith(player)) member->Of<Hunter>().completed.clear();
  TellState(player);
}

/// Gives guilds without a hunt times for the first bosses. Guilds with more experience have defeated more of them.
void Hunts::SeedTimesOfOthers(const Player& player) {
  for (const QxGuild& guild : players_.guilds) {
    const auto floors = static_cast<std::size_t>(guild.xp / 4000);
    if (hunts_.contains(guild.guildID.ToString())) continue;
    const auto& bosses = hunts_[player.guild.ToString()].bosses;
    for (std::size_t i = 0; i < std::min(floors, bosses.size()); ++i)
      players_.scores.Set(GlobalBoard(bosses[i], "time_taken"), guild.guildID.ToString(),
                          static_cast<std::int32_t>(i + 1) * (9000 - guild.xp / 5));
  }
}

std::int32_t Hunts::MaxBounties(const Player& player) {
  return 3 + TruncateToInt32(player.Perk(QxAccount_PerkType::CorvaneRaidVIP_MaxBounty));
}

QxCorvaneRaid_PlayerStateMessage Hunts::StateOf(Player& player) {
  auto& hunter = player.Of<Hunter>();
  const DateTime tomorrow = NextDay(player.Data());
  if (std::exchange(hunter.nextWarrant, tomorrow) != tomorrow) player.Earn("raid_bounty_free_core", 1);
  QxCorvaneRaid_PlayerStateMessage state;
  state.bounties = hunter.bounties;
  state.tasks = hunter.tasks;
  state.completedBosses = hunter.completed;
  state.maxBounties = MaxBounties(player);
  if (!player.guild.IsEmpty()) state.currentBoss = Of(player).Current();
  return state;
}

std::vector<std::shared_ptr<Player>> Hunts::MembersWith(const Player& player) const {
  std::vector<std::shared_ptr<Player>> members;
  for (const auto& [device, other] : players_)
    if (other->guild == player.guild) members.push_back(other);
  return members;
}

void Hunts::TellState(const Player& player) {
  for (const auto& member : MembersWith(player))
    if (member->Online()) member->Push(StateOf(*member));
}

void Hunts::Strike(Player& player, std::int64_t damage, std::int32_t points) {
  Hunt& hunt = Of(player);
  QxCorvaneRaid_RaidBoss& boss = hunt.Current();
  damage = std::clamp<std::int64_t>(damage, 0, boss.hp);
  const std::string id = player.id.ToString();
  const DateTime now = Now();
  if (!hunt.began.IsSet()) {
    hunt.began = now;
    players_.scores.Set(GlobalBoard(boss, "time_start"), player.guild.ToString(), Seconds(hunt.began));
  }
  boss.hp -= damage;
  players_.scores.Add(GuildBoard(boss, "individual_damage", player), id, TruncateToInt32(static_cast<double>(damage)));
  if (points > 0) players_.scores.Add(GuildBoard(boss, "individual_score", player), id, points);
  // Clients read the duration as soon as they learn that the boss has fallen.
  if (boss.hp == 0) players_.scores.Set(GlobalBoard(boss, "time_end"), player.guild.ToString(), Seconds(now));
  TellState(player);
  if (boss.hp > 0) return AwaitNeighbour(player);
  // The next boss can be attacked, and even defeated, before `End` is called. It therefore gets copies.
  hunt.opens = now + TimeSpan::FromMinutes(player.Data().gameDefs.GetOr("corvane_raid_boss_lockout_minutes", 60));
  const std::int32_t taken = std::max(Seconds(now) - Seconds(std::exchange(hunt.began, {})), 1);
  player.After(0, [this, fallen = boss, taken](Player& striker) {
    if (!striker.guild.IsEmpty()) End(striker, fallen, taken);
  });
}

void Hunts::AwaitNeighbour(Player& player) {
  if (std::exchange(*Of(player).awaitsNeighbour, true)) return;
  player.After(neighboursPause, [this, guild = player.guild](Player& hunter) {
    *hunts_[guild.ToString()].awaitsNeighbour = false;
    if (hunter.guild != guild) return;
    Hunt& hunt = Of(hunter);
    std::vector<Player*> neighbours = players_.Inhabitants();
    std::erase_if(neighbours, [&](const Player* its) { return its->guild != hunter.guild; });
    if (neighbours.empty() || !hunt.began.IsSet()) return;
    // The damage of the last attack is only the health that was left.
    const QxCorvaneRaid_RaidBoss& boss = hunt.Current();
    const std::int64_t damage = std::min(boss.maxHp * static_cast<std::int64_t>(2 + hunter.Draw(4)) / 100, boss.hp);
    Strike(*neighbours[hunter.Draw(neighbours.size())], damage, TruncateToInt32(static_cast<double>(damage) / 800));
    if (hunt.began.IsSet()) AwaitNeighbour(hunter);
  });
}

void Hunts::End(const Player& player, const QxCorvaneRaid_RaidBoss& fallen, std::int32_t taken) {
  const std::string guild = player.guild.ToString();
  const auto times = players_.scores.Ranks(GlobalBoard(fallen, "time_taken"), {}, true);
  const auto before = std::ranges::find(times, guild, &QxLeaderboardRank::entityID);
  if (before == times.end() || taken < before->score)
    players_.scores.Set(GlobalBoard(fallen, "time_taken"), guild, taken);

  const auto best = players_.scores.Ranks(GlobalBoard(fallen, "time_taken"), {}, true).front();
  const auto ranks = players_.scores.Ranks(GuildBoard(fallen, "individual_score", player), {});
  const auto strikers = players_.scores.Ranks(GuildBoard(fallen, "individual_damage", player), {});
  for (const auto& member : MembersWith(player)) {
    const bool tookPart = std::ranges::count(strikers, member->id.ToString(), &QxLeaderboardRank::entityID) > 0;
    if (!tookPart) continue;  // `Strike` has already updated these members
    QxCorvaneRaid_OnBossKillMessage kill;
    kill.boss = fallen;
    kill.raidID = fallen.raidId;
    kill.completeTime = taken;
    kill.bestCompleteTime = best.score;
    kill.bestCompleteCorvane = best.entityID;
    auto& hunter = member->Of<Hunter>();
    const auto place = std::ranges::find(ranks, member->id.ToString(), &QxLeaderboardRank::entityID);
    if (place != ranks.end()) {
      kill.raidScore = place->score;
      kill.leaderboardRank = place->rank;
      kill.rewards.currencyAwarded = GetLeaderboardRewardsForRank(player.Data(), place->rank, fallen.raidId);
      Give(*member, kill.rewards);
      hunter.completed.push_back(fallen.raidId);
    }
    if (!member->Online()) {
      hunter.untold.push_back(kill);
      continue;
    }
    member->Push(StateOf(*member));
    member->Push(kill);
  }
}

void Hunts::Reset(Player& player, bool all) {
  Hunt& hunt = Of(player);
  for (QxCorvaneRaid_RaidBoss& boss : hunt.bosses)
    if (all || &boss == &hunt.Current()) boss.hp = boss.maxHp;
  hunt.began = hunt.opens = {};
  TellState(player);
}

}  // namespace corvane::realm
