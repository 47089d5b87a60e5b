#include "protocol/timedrewards.h"

#include <algorithm>

#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"
#include "realm/game/Now.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

struct Step {
  std::int32_t minutes;
  const char* currency;
  std::int32_t amount;
};
struct Series {
  const char* id;
  std::vector<Step> steps;  // the last step repeats
};
const Series allSeries[] = {
    {"lamp_oil", {{1, "energy", 10}, {30, "energy", 15}, {240, "energy", 20}}},
    {"found_marks", {{20, "soft_currency", 5000}, {480, "soft_currency", 20000}}},
};

struct Running {
  std::vector<QxTimedRewards_GroupData> groups;
  bool hasBegun = false;
};

const Step& StepOf(const Series& series, std::int32_t sequence) {
  return series.steps[std::min(static_cast<std::size_t>(sequence), series.steps.size() - 1)];
}

const Series& Find(const std::string& id) {
  const auto* series = std::ranges::find(allSeries, id, [](const Series& its) { return std::string(its.id); });
  if (series == std::end(allSeries)) throw Refusal("timedrewards_group_does_not_exist");
  return *series;
}

void Await(QxTimedRewards_GroupData& group, const Series& series, std::int32_t sequence) {
  const Step& step = StepOf(series, sequence);
  group.groupID = series.id;
  group.sequenceID = sequence;
  group.nextCollectTime = Now() + TimeSpan::FromMinutes(step.minutes);
  group.rewardDescription = "timed_reward_description";
  group.rewards.assign(1, {});
  group.rewards.front().currencyKey = step.currency;
  group.rewards.front().quantity = step.amount;
}

std::vector<QxTimedRewards_GroupData>& GroupsOf(Player& player) {
  auto& running = player.Of<Running>();
  if (!std::exchange(running.hasBegun, true))
    for (const Series& series : allSeries) Await(running.groups.emplace_back(), series, 0);
  return running.groups;
}

}  // namespace

void AnswerTimedRewards(GameServer& server) {
  server.On<QxTimedRewards_GetActiveGroupsRequest>([](const QxTimedRewards_GetActiveGroupsRequest&, Player& player) {
    QxTimedRewards_GetActiveGroupsResponse answer;
    answer.groups = GroupsOf(player);
    return answer;
  });
  server.On<QxTimedRewards_StartRewardGroupRequest>(
      [](const QxTimedRewards_StartRewardGroupRequest& ask, Player& player) {
        Find(ask.groupID);  // throws if the group does not exist; all groups are always active
        QxTimedRewards_StartRewardGroupResponse answer;
        answer.groups = GroupsOf(player);
        return answer;
      });
  server.On<QxTimedRewards_CollectRewardRequest>([](const QxTimedRewards_CollectRewardRequest& ask, Player& player) {
    const Series& series = Find(ask.groupID);
    auto& groups = GroupsOf(player);
    QxTimedRewards_GroupData& group =
        *std::ranges::find(groups, ask.groupID, [](const auto& its) { return its.groupID; });
    if (ask.sequenceID != group.sequenceID) throw Refusal("timedrewards_invalid_sequence_id");
    // The clocks of client and server can differ slightly.
    if (Now() + TimeSpan::FromSeconds(1) < group.nextCollectTime) throw Refusal("timedrewards_reward_not_ready");
    const Step& step = StepOf(series, group.sequenceID);
    QxTimedRewards_CollectRewardResponse answer;
    answer.rewards = Grant(player, {{.key = step.currency, .quantity = step.amount}});
    Await(group, series, group.sequenceID + 1);
    answer.groups = groups;
    return answer;
  });
}

}  // namespace corvane::realm
