#include "protocol/friends.h"

#include "foundation/TextTools.h"
#include "realm/answers/Answers.h"
#include "realm/game/BorrowedHeroes.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {
namespace {

constexpr std::int32_t maxFriends = 50;
constexpr std::size_t firstFriends = 5;

struct Friendships {
  bool made = false;
  std::vector<QxGukey> friends, invitations;
  std::vector<std::string> gifted;  ///< today
  DateTime giftDay;
};

/// Everybody has a few friends among the inhabitants, and one who would like to be.
Friendships& FriendshipsOf(Players& players, Player& player) {
  Friendships& all = player.Of<Friendships>();
  if (!all.made) {
    const auto& inhabitants = players.Inhabitants();
    for (std::size_t i = 0; i < firstFriends; ++i)
      if (inhabitants[i * 2] != &player) all.friends.push_back(inhabitants[i * 2]->id);
    if (inhabitants[1] != &player) all.invitations.push_back(inhabitants[1]->id);
    all.made = true;
  }
  if (const DateTime today = Clock::UtcNow().Date(); all.giftDay != today) {
    all.gifted.clear();
    all.giftDay = today;
  }
  return all;
}

QxFriends_FriendInfo InfoOf(const Player& player) {
  QxFriends_FriendInfo info;
  info.accountSummary = player.Summary();
  if (!player.heroes.empty()) info.platformHero = player.Shown(player.heroes.front());
  return info;
}

template <class Answer, auto list>
Answer Strangers(Players& players, Player& player, std::string_view name) {
  Answer answer;
  const Friendships& all = FriendshipsOf(players, player);
  for (const auto& [device, other] : players)
    if (other.get() != &player && !std::ranges::count(all.friends, other->id) &&
        LowerCase(other->account.accountName).find(LowerCase(name)) != std::string::npos)
      (answer.*list).push_back(InfoOf(*other));
  return answer;
}

void Gift(Friendships& all, const QxGukey& to) {
  const std::string id = to.ToString();
  if (std::ranges::count(all.gifted, id) == 0) all.gifted.push_back(id);
}

template <class Answer>
Answer Gifted(const Friendships& all) {
  Answer answer;
  answer.giftsRecipientsForDay = all.gifted;
  answer.lastGiftRollover = all.giftDay;
  return answer;
}

}  // namespace

void AnswerFriends(GameServer& server) {
  Players& players = server.GetPlayers();
  server.On<QxFriends_ListFriendsRequest>([&players](const QxFriends_ListFriendsRequest&, Player& player) {
    const Friendships& all = FriendshipsOf(players, player);
    QxFriends_ListFriendsResponse answer;
    answer.maxNumFriends = maxFriends;
    answer.maxHeroUsage = 5;
    for (const QxGukey& id : all.friends) {
      answer.friends.push_back(InfoOf(*players.Find(id)));
      if (player.Of<BorrowedHeroes>().Has(answer.friends.back().platformHero.hero.uniqueID))
        answer.heroUsedFriendIDsForDay.push_back(id.ToString());
    }
    if (!player.heroes.empty()) answer.localRepHero = player.heroes.front().uniqueID.ToString();
    answer.giftsRecipientsForDay = all.gifted;
    answer.lastGiftRollover = answer.lastHeroUsedRollover = all.giftDay;
    return answer;
  });
  server.On<QxFriends_ListInvitationsRequest>([&players](const QxFriends_ListInvitationsRequest&, Player& player) {
    QxFriends_ListInvitationsResponse answer;
    for (const QxGukey& id : FriendshipsOf(players, player).invitations)
      answer.receivedInvitations.emplace_back().friendAccountGukey = id;
    return answer;
  });
  server.On<QxFriends_FindAccountsRequest>([&players](const QxFriends_FindAccountsRequest& ask, Player& player) {
    using Answer = QxFriends_FindAccountsResponse;
    return Strangers<Answer, &Answer::accountInfos>(players, player, ask.searchKey);
  });
  server.On<QxFriends_SuggestFriendsRequest>([&players](const QxFriends_SuggestFriendsRequest&, Player& player) {
    using Answer = QxFriends_SuggestFriendsResponse;
    return Strangers<Answer, &Answer::accountInfos>(players, player, "");
  });

  server.On<QxFriends_CreateInvitationRequest>(
      [&players](const QxFriends_CreateInvitationRequest& ask, Player& player) {
        const auto other = players.Find(ask.friendAccountGukey);
        if (!other || other.get() == &player) throw Refusal("label_error");
        std::vector<QxGukey>& invitations = FriendshipsOf(players, *other).invitations;
        if (std::ranges::count(invitations, player.id) == 0) {
          invitations.push_back(player.id);
          QxFriends_InvitationRequestMessage message;
          message.receivedInvitation.friendAccountGukey = player.id;
          other->Push(message);
        }
        return QxFriends_CreateInvitationResponse();
      });
  server.On<QxFriends_AcceptInvitationRequest>(
      [&players](const QxFriends_AcceptInvitationRequest& ask, Player& player) {
        const auto other = players.Find(ask.friendAccountGukey);
        if (!other || std::erase(FriendshipsOf(players, player).invitations, other->id) == 0)
          throw Refusal("label_error");
        const auto befriend = [&](Player& one, const QxGukey& id) {
          std::vector<QxGukey>& friends = FriendshipsOf(players, one).friends;
          if (std::ranges::count(friends, id) == 0) friends.push_back(id);
        };
        befriend(player, other->id);
        befriend(*other, player.id);
        for (Player* friends : {&player, other.get()}) friends->Push(QxFriends_FriendAddedMessage());
        return QxFriends_AcceptInvitationResponse();
      });
  server.On<QxFriends_DeclineInvitationRequest>(
      [&players](const QxFriends_DeclineInvitationRequest& ask, Player& player) {
        std::erase(FriendshipsOf(players, player).invitations, ask.friendAccountGukey);
        return QxFriends_DeclineInvitationResponse();
      });
  const auto part = [&players](Player& player, const QxGukey& id) {
    if (std::erase(FriendshipsOf(players, player).friends, id) == 0) return;
    const auto other = players.Find(id);
    std::erase(FriendshipsOf(players, *other).friends, player.id);
    for (Player* friends : {&player, other.get()}) friends->Push(QxFriends_FriendDeletedMessage());
  };
  server.On<QxFriends_DeleteFriendshipRequest>([part](const QxFriends_DeleteFriendshipRequest& ask, Player& player) {
    part(player, ask.friendAccountGukey);
    return QxFriends_DeleteFriendshipResponse();
  });
  server.On<QxFriends_DeleteFriendshipMultiRequest>(
      [part](const QxFriends_DeleteFriendshipMultiRequest& ask, Player& player) {
        for (const QxGukey& id : ask.friendAccountGukeys) part(player, id);
        return QxFriends_DeleteFriendshipMultiResponse();
      });

  server.On<QxFriends_SendGiftRequest>([&players](const QxFriends_SendGiftRequest& ask, Player& player) {
    Friendships& all = FriendshipsOf(players, player);
    if (std::ranges::count(all.friends, ask.friendAccountGukey) == 0) throw Refusal("label_error");
    Gift(all, ask.friendAccountGukey);
    return Gifted<QxFriends_SendGiftResponse>(all);
  });
  server.On<QxFriends_GiftAllRequest>([&players](const QxFriends_GiftAllRequest&, Player& player) {
    Friendships& all = FriendshipsOf(players, player);
    for (const QxGukey& id : all.friends) Gift(all, id);
    return Gifted<QxFriends_GiftAllResponse>(all);
  });
  server.On<QxFriendsReferral_ListReferralsRequest>(
      [](const QxFriendsReferral_ListReferralsRequest&, Player&) { return QxFriendsReferral_ListReferralsResponse(); });
}

}  // namespace corvane::realm
