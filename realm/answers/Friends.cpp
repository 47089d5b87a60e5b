#include "protocol/friends.h"
#include "foundation/TextTools.h"
#include "protocol/account.h"
#include "protocol/guild.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Friends.h"
#include "realm/chat/Talk.h"
#include "realm/game/BorrowedHeroes.h"
#include "realm/game/GameServer.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Vouchers.h"

namespace corvane::realm {
namespace {

constexpr std::int32_t maxFriends = 50;
constexpr std::size_t firstFriends = 5;
constexpr double secondsToAnswer = 5;

struct Friendships {
  bool made = false;
  std::vector<QxGukey> friends, invitations;
  std::vector<std::string> gifted;  ///< friends who got a gift today
  std::vector<QxGukey> givingBack;  ///< inhabitants who will return a gift soon
  DateTime giftDay;
};

bool IsInhabitant(const Players& players, const Player& player) {
  return std::ranges::count(players.Inhabitants(), &player) > 0;
}

/// All players have some friends among the inhabitants, and one request from another inhabitant.
Friendships& FriendshipsOf(Players& players, Player& player) {
  Friendships& all = player.Of<Friendships>();
  if (!all.made) {
    const auto& inhabitants = players.Inhabitants();
    for (std::size_t i = 0; i < firstFriends; ++i)
      if (inhabitants[i * 2] != &player) all.friends.push_back(inhabitants[i * 2]->id);
    if (inhabitants[1] != &player) all.invitations.push_back(inhabitants[1]->id);
    all.made = true;
  }
  for (std::vector<QxGukey>* list : {&all.friends, &all.invitations})
    std::erase_if(*list, [&](const QxGukey& id) { return !players.Find(id); });  // players who have reset their account
  if (const DateTime today = FriendsDay(player); all.giftDay != today) {
    all.gifted.clear();
    all.giftDay = today;
  }
  return all;
}

QxFriends_FriendInfo InfoOf(Player& player) {
  QxFriends_FriendInfo info;
  info.accountSummary = player.Summary();
  const std::string& lent = info.accountSummary.representativeHeroID;
  if (!lent.empty()) info.platformHero = player.Shown(player.Hero(QxGukey(lent)));
  return info;
}

/// Refuses if one of the two has the maximum number of friends. The last inhabitant always counts as full.
template <class Answer>
Answer AnswerIfFull(Players& players, Player& player, Player& other) {
  Answer answer;
  for (Player* its : {&player, &other}) {
    if (FriendshipsOf(players, *its).friends.size() < maxFriends && its != players.Inhabitants().back()) continue;
    answer.failReasonStr = answer.errorCode = "isFull";
    answer.errorAccountID = its->id.ToString();
  }
  return answer;
}

void Befriend(Players& players, Player& one, Player& other) {
  for (const auto& [its, id] : {std::pair(&one, other.id), std::pair(&other, one.id)}) {
    std::vector<QxGukey>& friends = FriendshipsOf(players, *its).friends;
    if (std::ranges::count(friends, id) == 0) friends.push_back(id);
    if (std::erase(FriendshipsOf(players, *its).invitations, id) > 0) its->Push(QxFriends_InvitationDeletedMessage());
    its->Push(QxFriends_FriendAddedMessage());
  }
}

template <class Answer, auto list>
Answer Strangers(Players& players, Player& player, std::string_view name) {
  Answer answer;
  const Friendships& all = FriendshipsOf(players, player);
  for (const auto& [device, other] : players)
    if (other.get() != &player && !std::ranges::count(all.friends, other->id) &&
        (other->id.ToString() == name ||
         LowerCase(other->account.accountName).find(LowerCase(name)) != std::string::npos))
      (answer.*list).push_back(InfoOf(*other));
  return answer;
}

/// An inhabitant accepts the invitation after a moment.
void AwaitFriend(Players& players, Player& player, Player& inhabitant) {
  player.After(secondsToAnswer, [&players, &inhabitant](Player& asker) {
    if (std::erase(FriendshipsOf(players, inhabitant).invitations, asker.id) > 0) Befriend(players, asker, inhabitant);
  });
}

/// An inhabitant returns a gift after a moment.
void AwaitGift(Players& players, Player& player, const Player& inhabitant) {
  player.After(secondsToAnswer, [&players, &inhabitant](Player& its) {
    if (std::erase(FriendshipsOf(players, its).givingBack, inhabitant.id) > 0) SendFriendGift(its, inhabitant);
  });
}

/// Each friend can get one gift per day.
void Gift(Players& players, Player& player, const QxGukey& to) {
  Friendships& all = FriendshipsOf(players, player);
  const std::string id = to.ToString();
  if (std::ranges::count(all.gifted, id) > 0) return;
  all.gifted.push_back(id);
  Score(player, QxQuest_ObjectiveType::SendFriendGift, {});
  const auto other = players.Find(to);
  if (!IsInhabitant(players, *other)) return SendFriendGift(*other, player);
  all.givingBack.push_back(to);
  AwaitGift(players, player, *other);
}

template <class Answer>
Answer Gifted(const Friendships& all) {
  Answer answer;
  answer.giftsRecipientsForDay = all.gifted;
  answer.lastGiftRollover = all.giftDay;
  return answer;
}

}  // namespace

void TellFriends(Players& players, Player& player) {
  for (const QxGukey& id : FriendshipsOf(players, player).friends)
    // The only message that makes the client reload its friends.
    players.Find(id)->Push(QxFriends_FriendAddedMessage());
}

bool IsHeroOfFriend(Players& players, Player& player, const QxGukey& hero) {
  return std::ranges::any_of(FriendshipsOf(players, player).friends, [&](const QxGukey& id) {
    return std::ranges::count(players.Find(id)->heroes, hero, &QxItem_HeroItem::uniqueID) > 0;
  });
}

void AnswerFriends(GameServer& server) {
  Players& players = server.GetPlayers();
  for (const auto& [device, player] : players) {
    const Friendships& all = player->Of<Friendships>();
    for (const QxGukey& id : all.invitations)
      if (const auto asker = players.Find(id); asker && IsInhabitant(players, *player))
        AwaitFriend(players, *asker, *player);
    for (const QxGukey& id : all.givingBack)
      if (const auto inhabitant = players.Find(id)) AwaitGift(players, *player, *inhabitant);
  }

  server.On<QxFriends_ListFriendsRequest>([&players](const QxFriends_ListFriendsRequest&, Player& player) {
    const Friendships& all = FriendshipsOf(players, player);
    QxFriends_ListFriendsResponse answer;
    answer.maxNumFriends = maxFriends;
    answer.maxHeroUsage = 5;
    for (const QxGukey& id : all.friends) {
      Player& its = *players.Find(id);
      answer.friends.push_back(InfoOf(its));
      // The friend may lend another hero now.
      const auto hasHelped = [&](const QxItem_HeroItem& hero) {
        return player.Of<BorrowedHeroes>().Has(hero.uniqueID, FriendsDay(player));
      };
      if (std::ranges::any_of(its.heroes, hasHelped)) answer.heroUsedFriendIDsForDay.push_back(id.ToString());
    }
    answer.localRepHero = player.Summary().representativeHeroID;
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
        auto answer = AnswerIfFull<QxFriends_CreateInvitationResponse>(players, player, *other);
        if (!answer.failReasonStr.empty()) return answer;
        std::vector<QxGukey>& invitations = FriendshipsOf(players, *other).invitations;
        if (std::ranges::count(invitations, player.id) == 0) {
          invitations.push_back(player.id);
          QxFriends_InvitationRequestMessage message;
          message.receivedInvitation.friendAccountGukey = player.id;
          other->Push(message);
          if (IsInhabitant(players, *other)) AwaitFriend(players, player, *other);
        }
        return answer;
      });
  server.On<QxFriends_AcceptInvitationRequest>(
      [&players](const QxFriends_AcceptInvitationRequest& ask, Player& player) {
        const auto other = players.Find(ask.friendAccountGukey);
        std::vector<QxGukey>& invitations = FriendshipsOf(players, player).invitations;
        if (!other || std::ranges::count(invitations, other->id) == 0) throw Refusal("label_error");
        auto answer = AnswerIfFull<QxFriends_AcceptInvitationResponse>(players, player, *other);
        if (!answer.failReasonStr.empty()) return answer;
        Befriend(players, player, *other);
        return answer;
      });
  server.On<QxFriends_DeclineInvitationRequest>(
      [&players](const QxFriends_DeclineInvitationRequest& ask, Player& player) {
        if (std::erase(FriendshipsOf(players, player).invitations, ask.friendAccountGukey) > 0)
          player.Push(QxFriends_InvitationDeletedMessage());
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

  server.On<QxAccount_SetRepresentativeHeroRequest>(
      [](const QxAccount_SetRepresentativeHeroRequest& ask, Player& player) {
        if (!QxGukey::IsGukey(ask.heroID)) throw Refusal("label_error");
        player.Of<LentHero>().id = player.Hero(QxGukey(ask.heroID)).uniqueID;
        return QxAccount_SetRepresentativeHeroResponse();
      });
  server.On<QxFriends_EnableFriendSearchRequest>([](const QxFriends_EnableFriendSearchRequest& ask, Player& player) {
    const Tongue before = std::exchange(player.Of<Tongue>(), {.isGerman = ask.locale == "de", .isOfGame = true});
    // The client has already loaded the guild, with texts in the previous language.
    if (before.isGerman != player.Of<Tongue>().isGerman) player.Push(QxGuild_GuildMembershipChangedMessage());
  });
  server.On<QxFriends_SendGiftRequest>([&players](const QxFriends_SendGiftRequest& ask, Player& player) {
    Friendships& all = FriendshipsOf(players, player);
    if (std::ranges::count(all.friends, ask.friendAccountGukey) == 0) throw Refusal("label_error");
    Gift(players, player, ask.friendAccountGukey);
    return Gifted<QxFriends_SendGiftResponse>(all);
  });
  server.On<QxFriends_GiftAllRequest>([&players](const QxFriends_GiftAllRequest&, Player& player) {
    Friendships& all = FriendshipsOf(players, player);
    for (const QxGukey& id : all.friends) Gift(players, player, id);
    return Gifted<QxFriends_GiftAllResponse>(all);
  });
}

}  // namespace corvane::realm
