#include "protocol/corvaneraids.h"

#include "foundation/Numbers.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/RaidLookups.h"
#include "protocol/EnumNames.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"
#include "realm/game/Hunts.h"
#include "realm/game/Offers.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

using Quality = QxCorvaneRaid_BountyQuality;

// --- bounties ---

/// Draws a condition for a bounty. Better bounties have more and harder conditions.
QxCorvaneRaid_Constraint DrawConstraint(Player& player, Quality quality) {
  static constexpr const char* demands[] = {
      R"("ELEMENT": "fire")",     R"("ELEMENT": "water")", R"("ELEMENT": "nature")",      R"("ELEMENT": "light")",
      R"("ELEMENT": "dark")",     R"("ROLE": "attack")",   R"("ROLE": "defense")",        R"("ROLE": "support")",
      R"("FACTION": "imperium")", R"("FACTION": "nomad")", R"("FACTION": "enlightened")", R"("FACTION": "berserker")",
  };
  QxCorvaneRaid_Constraint constraint;
  const std::string stars = R"("EVO_STAR": )" + std::to_string(std::min(3 + static_cast<int>(quality), 6));
  std::string json = demands[player.Draw(std::size(demands))];
  if (const std::size_t kind = player.Draw(5); kind == 0)
    json = stars;
  else if (kind == 1 && quality >= Quality::Epic)
    json += ", " + stars;
  constraint.jsonData = '{' + json + '}';
  return constraint;
}

QxItem_RaidBountyItem DrawBounty(Player& player, QxCorvaneRaid_BountyCoreQuality core) {
  QxItem_RaidBountyItem bounty;
  bounty.uid = player.NewKey();
  // A warrant gives a bounty of its quality. Free and sealed ones sometimes give a better one.
  const bool isLucky = core <= QxCorvaneRaid_BountyCoreQuality::Basic && player.Draw(4) == 0;
  bounty.quality = static_cast<Quality>(static_cast<int>(core) + isLucky);
  bounty.startDate = Now();
  const int demands = std::min(3 + static_cast<int>(bounty.quality) / 2, 5);
  for (int i = 0; i < demands; ++i) bounty.constraints.push_back(DrawConstraint(player, bounty.quality));
  return bounty;
}

QxCorvaneRaid_SummonBountyCoreResponse Summon(Hunts& hunts, const QxCorvaneRaid_SummonBountyCoreRequest& ask,
                                              Player& player) {
  auto& hunter = player.Of<Hunter>();
  if (ask.offerId != LowerCase(convertToString(ask.quality)) + "_bounty_summon") throw Refusal("label_error");
  if (static_cast<std::int32_t>(hunter.bounties.size() + hunter.tasks.size()) >= Hunts::MaxBounties(player))
    throw Refusal("corvane_raid_bountySelect_cannot_summon_bounties_noslots");
  Redeem(player, FindOffer(player.Data(), ask.offerId));
  QxCorvaneRaid_SummonBountyCoreResponse answer;
  answer.bounty = hunter.bounties.emplace_back(DrawBounty(player, ask.quality));
  player.Push(hunts.StateOf(player));
  return answer;
}

// --- attacks ---

/// Returns the bonus in percent of the points.
float BonusOf(const GameData& data, const QxItem_RaidBountyItem& bounty, std::size_t met) {
  return GetRewardsForBounty(data, "raidScoreMult", bounty.quality, met, bounty.constraints.size()).val;
}

QxCorvaneRaid_MissionResult Score(Player& player, const QxItem_RaidBountyItem& bounty, std::size_t met,
                                  std::int64_t damage) {
  QxCorvaneRaid_MissionResult score;
  score.battleDamage = damage;
  score.leaderboardSubtotal =
      TruncateToInt32(static_cast<double>(damage / QxCorvaneRaid_Consts::LEADERBOARD_DAMAGE_DIVIDER));
  const auto subtotal = static_cast<float>(score.leaderboardSubtotal);
  score.leaderboardBonusMult = BonusOf(player.Data(), bounty, met);
  score.amtFromBonusMult = subtotal * (score.leaderboardBonusMult - 100) / 100;
  const auto favour = static_cast<float>(player.Perk(QxAccount_PerkType::CorvaneRaidVIP_ScoreBonusMultiplier));
  score.leaderboardBonusVIPMult = 100 + favour;
  score.amtFromVIPMult = (subtotal + score.amtFromBonusMult) * favour / 100;
  score.leaderboardTotal = RoundToInt32(subtotal + score.amtFromBonusMult + score.amtFromVIPMult);
  return score;
}

constexpr std::int32_t conquestPoints = 10;

std::vector<Reward> RewardsOf(Player& player, const QxItem_RaidBountyItem& bounty, std::size_t met) {
  const double favour = player.Perk(QxAccount_PerkType::CorvaneRaidVIP_SkillBonusMultiplier);
  std::vector<Reward> rewards{{"conquest_points", conquestPoints}};
  for (const char* prefix : {"skill", "greaterSkill", "ultimateSkill"}) {
    const auto its = GetRewardsForBounty(player.Data(), prefix, bounty.quality, met, bounty.constraints.size());
    if (const std::int32_t amount = RoundToInt32(double{its.val} * (1 + favour / 100)); amount > 0)
      rewards.push_back({std::string(CurrencyOfBountyReward(prefix)), amount});
  }
  return rewards;
}

QxCorvaneRaid_RaidResponse Attack(Hunts& hunts, const QxCorvaneRaid_RaidRequest& ask, Player& player) {
  Hunt& hunt = hunts.Of(player);
  const QxCorvaneRaid_RaidBoss& boss = hunt.Current();
  auto& hunter = player.Of<Hunter>();
  const auto bounty = std::ranges::find(hunter.bounties, ask.bounty.uid, &QxItem_RaidBountyItem::uid);
  const auto rests = [&](const QxGukey& id) {
    return std::ranges::any_of(hunter.tasks,
                               [&](const auto& task) { return std::ranges::count(task.request.characterIDs, id) > 0; });
  };
  const bool mayAttack = boss.raidId == ask.boss.raidId && boss.hp > 0 && Now() >= hunt.opens &&
                         bounty != hunter.bounties.end() && !ask.characterIDs.empty() &&
                         std::ranges::none_of(ask.characterIDs, rests) && ask.damageDone >= 0;
  if (!mayAttack) throw Refusal("corvane_raid_failed_boss_dead");
  for (const QxGukey& id : ask.characterIDs) player.Hero(id);

  const std::size_t met = std::min(ask.metConstraints.size(), bounty->constraints.size());
  QxCorvaneRaid_RaidResponse answer;
  answer.missionResult = Score(player, *bounty, met, std::min(ask.damageDone, boss.hp));
  answer.missionResult.alreadyGotBossRewards = std::ranges::count(hunter.completed, boss.raidId) > 0;
  QxCorvaneRaid_RaidTask& task = answer.task;
  task.uid = player.NewKey();
  task.request = ask;
  task.request.missionResult = {};
  task.beginDate = Now();
  const Row row = player.Data().corvaneRaidBountyData.At(convertToString(bounty->quality));
  task.endDate =
      task.beginDate + TimeSpan::FromMinutes(row.GetOr("cooldownMinutes", 0) +
                                             player.Perk(QxAccount_PerkType::CorvaneRaidVIP_HeroRecoveryMinutes));
  task.rewards = Grant(player, RewardsOf(player, *bounty, met));
  AddRaidFavour(player, 10 + 10 * static_cast<std::int32_t>(bounty->quality));
  hunter.bounties.erase(bounty);
  hunter.tasks.push_back(task);
  hunts.Strike(player, ask.damageDone,
               answer.missionResult.alreadyGotBossRewards ? 0 : answer.missionResult.leaderboardTotal);
  answer.updatedBoss = *std::ranges::find(hunt.bosses, ask.boss.raidId, &QxCorvaneRaid_RaidBoss::raidId);
  return answer;
}

/// Frees heroes who have recovered, or charges the gems that the client displays.
void Clear(Hunts& hunts, const QxCorvaneRaid_TaskClearRequest& ask, Player& player) {
  auto& tasks = player.Of<Hunter>().tasks;
  const auto task = std::ranges::find(tasks, ask.task.uid, &QxCorvaneRaid_RaidTask::uid);
  if (task == tasks.end()) return;
  player.Pay("hard_currency", GetSpeedUpCostForTimeRemaining(player.Data(), task->endDate - Now()));
  tasks.erase(task);
  player.Push(hunts.StateOf(player));
}

// --- testers ---

void Cheat(Hunts& hunts, const std::string& code, Player& player) {
  auto& hunter = player.Of<Hunter>();
  QxCorvaneRaid_RaidBoss& boss = hunts.Of(player).Current();
  if (code == "near_kill_boss") hunts.Strike(player, boss.hp - 1, 0);
  if (code == "big_damage") hunts.Strike(player, boss.maxHp / 4, 0);
  if (code == "small_damage") hunts.Strike(player, boss.maxHp / 100, 0);
  if (code == "reset_raid" || code == "reset_all_raids") hunts.Reset(player, code == "reset_all_raids");
  if (code == "reset_killed_bosses") hunter.completed.clear();
  if (code == "trash_all_bounties") hunter.bounties.clear(), hunter.tasks.clear();
  if (code == "free_cores")
    for (const auto& [quality, name] : QxCorvaneRaid_BountyCoreQuality_Names)
      player.Earn("raid_bounty_" + LowerCase(name) + "_core", 100);
  player.Push(hunts.StateOf(player));
}

}  // namespace

void AnswerBossRaids(GameServer& server) {
  const auto hunts = std::make_shared<Hunts>(server.GetPlayers());
  server.On<QxCorvaneRaid_GetPlayerStateMessage>([hunts](const auto&, Player& player) {
    player.Push(hunts->StateOf(player));
    for (const auto& kill : std::exchange(player.Of<Hunter>().untold, {}))
      if (kill.leaderboardRank > 0) player.Push(kill);  // earlier versions also kept hunts without the player
  });
  server.On<QxCorvaneRaid_PlayerStateRequest>([hunts](const auto&, Player& player) {
    const QxCorvaneRaid_PlayerStateMessage state = hunts->StateOf(player);
    QxCorvaneRaid_PlayerStateResponse answer;
    answer.tasks = state.tasks;
    answer.bounties = state.bounties;
    answer.currentBoss = state.currentBoss;
    answer.completedBosses = state.completedBosses;
    answer.maxBounties = state.maxBounties;
    return answer;
  });
  server.On<QxCorvaneRaid_RaidBossListRequest>([hunts](const auto&, Player& player) {
    QxCorvaneRaid_RaidBossListResponse answer;
    answer.bosses = hunts->Of(player).bosses;
    return answer;
  });
  server.On<QxCorvaneRaid_GetRaidBountyActionsAvailable>([hunts](const auto&, Player& player) {
    const auto& hunter = player.Of<Hunter>();
    QxCorvaneRaid_RaidBountyActionsAvailableMessage actions;
    actions.success = true;
    actions.actionsAvailable = !hunter.bounties.empty() || std::ranges::any_of(hunter.tasks, [](const auto& task) {
      return Now() >= task.endDate;
    });
    player.Push(actions);
  });
  server.On<QxCorvaneRaid_SummonBountyCoreRequest>(
      [hunts](const auto& ask, Player& player) { return Summon(*hunts, ask, player); });
  server.On<QxCorvaneRaid_RaidRequest>(
      [hunts](const auto& ask, Player& player) { return Attack(*hunts, ask, player); });
  server.On<QxCorvaneRaid_TaskClearRequest>([hunts](const auto& ask, Player& player) { Clear(*hunts, ask, player); });
  server.On<QxCorvaneRaid_OnGuildMembershipChangedRequest>(
      [hunts](const auto&, Player& player) { player.Push(hunts->StateOf(player)); });
  server.On<QxCorvaneRaid_CheatRequest>(
      [hunts](const auto& ask, Player& player) { Cheat(*hunts, ask.cheatCode, player); });
}

}  // namespace corvane::realm
