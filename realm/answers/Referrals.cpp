#include <map>

#include "gamedata/GameData.h"
#include "protocol/friends.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

/// Number of inhabitants who count as referred by each player, so that the first reward can be claimed.
constexpr std::size_t broughtAlready = 2;

struct Referrals {
  std::string referredBy;
  std::vector<std::string> friends;
  std::map<std::string, std::int32_t> claimed;  ///< number of claims by reward
};

std::vector<std::string> BroughtBy(const Players& players, Player& player) {
  std::vector<std::string> all;
  for (const Player* inhabitant : players.Inhabitants())
    if (inhabitant != &player && all.size() < broughtAlready) all.push_back(inhabitant->id.ToString());
  const std::vector<std::string>& others = player.Of<Referrals>().friends;
  all.insert(all.end(), others.begin(), others.end());
  return all;
}

/// Counts referred players who have reached the required level.
QxFriendsReferral_RewardStatus StatusOf(const Players& players, Player& player, const Row& row) {
  QxFriendsReferral_RewardStatus status;
  status.rewardId = row.GetOr("rewardID", "");
  status.claimedCount = player.Of<Referrals>().claimed[status.rewardId];
  for (const std::string& id : BroughtBy(players, player))
    if (const auto other = players.Find(id))  // null if the player has reset the account
      status.completeCount += AccountLevel(*other) >= row.GetOr("taskObjective", 0);
  return status;
}

std::vector<QxFriendsReferral_RewardStatus> AllOf(const Players& players, Player& player) {
  std::vector<QxFriendsReferral_RewardStatus> all;
  for (const Row row : player.Data().referafriendRewardsData) all.push_back(StatusOf(players, player, row));
  return all;
}

void Claim(const QxFriendsReferral_RewardStatus& status, const Row& row) {
  const bool isRepeatable = row.GetOr("repeatable", false);
  const std::int32_t unpaid = status.completeCount - (isRepeatable ? status.claimedCount : 0);
  const std::int32_t most = isRepeatable ? row.GetOr("maxRepeatable", 0) : 1;
  if (unpaid < row.GetOr("friendCount", 0) || status.claimedCount >= most) throw Refusal("label_error");
}

}  // namespace

void AnswerReferrals(GameServer& server) {
  Players& players = server.GetPlayers();
  server.On<QxFriendsReferral_ListReferralsRequest>(
      [&players](const QxFriendsReferral_ListReferralsRequest&, Player& player) {
        QxFriendsReferral_ListReferralsResponse answer;
        answer.referredFriends = BroughtBy(players, player);
        answer.referredBy = player.Of<Referrals>().referredBy;
        return answer;
      });
  server.On<QxFriendsReferral_SetReferredByRequest>(
      [&players](const QxFriendsReferral_SetReferredByRequest& ask, Player& player) {
        Referrals& its = player.Of<Referrals>();
        const auto other = players.Find(ask.referralCode);
        if (!its.referredBy.empty()) throw Refusal("alreadyReferred");
        if (!other || other.get() == &player) throw Refusal("couldntfind");
        if (AccountLevel(player) >= player.Data().gameDefs.GetOr("refer_a_friend_maxLevel", 0))
          throw Refusal("reachedMaxLevel");
        other->Of<Referrals>().friends.push_back(player.id.ToString());
        QxFriendsReferral_ListReferralsResponse news;
        news.referredFriends = BroughtBy(players, *other);
        news.referredBy = other->Of<Referrals>().referredBy;
        other->Push(news);
        QxFriendsReferral_SetReferredByResponse answer;
        answer.referredByGukey = its.referredBy = other->id.ToString();
        return answer;
      });
  // The realm sends no mails.
  server.On<QxFriendsReferral_SendEmailsRequest>([](const QxFriendsReferral_SendEmailsRequest& ask, Player&) {
    if (ask.emails.find('@') == std::string::npos) throw Refusal("label_error");
    return QxFriendsReferral_SendEmailsResponse();
  });

  server.On<QxFriendsReferral_GetRewardsStatusRequest>(
      [&players](const QxFriendsReferral_GetRewardsStatusRequest&, Player& player) {
        QxFriendsReferral_GetRewardsStatusResponse answer;
        answer.rewardStatus = AllOf(players, player);
        return answer;
      });
  server.OnClaim<QxFriendsReferral_ClaimRewardsRequest>(
      &QxFriendsReferral_ClaimRewardsRequest::rewardID,
      [&players](const QxFriendsReferral_ClaimRewardsRequest& ask, Player& player) {
        QxFriendsReferral_ClaimRewardsResponse answer;
        for (const Row row : player.Data().referafriendRewardsData) {
          if (row.GetOr("rewardID", "") != ask.rewardID) continue;
          Claim(StatusOf(players, player, row), row);
          ++player.Of<Referrals>().claimed[ask.rewardID];
          answer.rewards = Grant(player, ReadRewards(row.GetOr("rewardItems", "")));
          answer.rewardStatus = AllOf(players, player);
          return answer;
        }
        throw Refusal("label_error");
      });
}

}  // namespace corvane::realm
