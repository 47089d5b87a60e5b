/*
 * Turns events from other features into chat messages of the local player. After login, each event
 * class is subscribed through Hear, which passes the event to the Tell overload for its class.
 * Tell builds a ChatSpecialEvent and picks the audience: all chats, the guild, or a single
 * channel. A few events work differently: a guild announcement is sent as text, a change of co-op
 * room joins or leaves a chat, and a won floor may first need the partner's name.
 */
#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/PlayerGuild.h"
#include "battle/flow/GuildConquest.h"
#include "battleview/replays/ReplayManager.h"
#include "features/chat/ChatManager.h"
#include "features/chat/ChatNews.h"
#include "features/coop/events.h"
#include "features/equipment/events.h"
#include "features/guilds/events.h"
#include "features/guildwar/events.h"
#include "features/heroes/events.h"
#include "features/pathoftheancients/events.h"
#include "features/quests/QuestInstance.h"
#include "features/quests/events.h"
#include "features/store/events.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/events.h"

namespace corvane {
namespace {

using Event = ChatSpecialEvent;

ChatManager& Chat() { return LocalPlayer().Get<ChatManager>(); }
std::string Name() { return LocalPlayer().AccountName(); }
std::string ID() { return LocalPlayer().KesplayerGukey().ToString(); }
// Gives an empty name for a player without a guild. Readers show no text for a completed guild
// conquest whose guild name is empty.
std::string GuildName() {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  return guild ? guild->name : "";
}

void TellAll(const Event& event) { Chat().SendSpecialEventToAllChats(event); }
void TellGuild(const Event& event) { Chat().SendSpecialEventTo(ChatChannel::Guild, event); }

// Needs a hero in the news, as it is dereferenced before the kind is known. `reached` has two
// meanings: the stars for Evolved and the rank for RankedUp.
void Tell(const HeroNews& news) {
  const Character& hero = *news.hero;
  switch (news.kind) {
    case HeroNews::Kind::Summoned:
      return TellAll(Event::FactorySpecialEventForSummoning(hero, Name(), ID(), news.textKey));
    case HeroNews::Kind::ReachedMaxLevel:
      return TellAll(Event::FactorySpecialEventForHeroMax(hero, Name(), ID()));
    case HeroNews::Kind::Evolved:
      return TellAll(Event::FactorySpecialEventForEvolution(hero, news.reached, Name(), ID()));
    case HeroNews::Kind::RankedUp:
      return TellAll(Event::FactorySpecialEventForRankUp(hero, news.reached, Name(), ID()));
    case HeroNews::Kind::Ascended:
      return TellAll(Event::FactorySpecialEventForAscension(hero, Name(), ID()));
    case HeroNews::Kind::Crafted:
      return TellAll(Event::FactorySpecialEventForHeroCraft(hero, Name(), ID()));
  }
}

void Tell(const EquipmentMaxLevelEvent& news) {
  TellAll(Event::FactorySpecialEventforEquipmentMax(*news.piece, Name(), ID()));
}

void Tell(const QuestRewardsClaimedEvent& news) {
  const QuestInfo& quest = news.questInstance->questInfo;
  // A quest without a completion message is not announced. Just the quest's key is sent, since
  // readers take the message from their own database.
  if (!quest.completionChatMsgId.empty())
    TellAll(Event::FactorySpecialEventForQuestCompletion(quest.questKey, Name(), ID()));
}

void Tell(const ShareReplay& news) {
  TellGuild(Event::FactorySpecialEventForReplayShared(Name(), ID(), news.replayID.ToString()));
}

void Tell(const GuildGiftBought&) { TellGuild(Event::FactorySpecialEventForGuildKickbackPurchase(Name(), ID())); }

void Tell(const GuildNews& news) {
  switch (news.kind) {
    case GuildNews::Kind::GemsGiven:
      return TellGuild(Event::FactorySpecialEventForGemContribution(Name(), ID()));
    case GuildNews::Kind::LevelReached:
      return TellAll(Event::FactorySpecialEventForGuildLevel(Name(), ID(), GuildName(), news.level));
    case GuildNews::Kind::MemberAccepted:
      // The sender named here is the new member: `text` holds the name and `playerID` the ID, in
      // place of Name() and ID().
      return TellGuild(Event::FactorySpecialEventForGuildMemberAccepted(news.text, news.playerID));
    case GuildNews::Kind::AnnouncementSaved:
      // For this kind `text` is the announcement itself. Saving an empty one sends nothing.
      if (!news.text.empty()) Chat().SendNewAnnouncementToGuildChat(news.text);
      return;
  }
}

void Tell(const GuildWarNews& news) {
  switch (news.kind) {
    // One event goes to two channels, so the war chat and the guild chat tell the same story.
    // `what` is the territory here and for forts and bounties, but the boost's ID for BoostBought.
    case GuildWarNews::Kind::TerritoryTaken: {
      const Event event = Event::FactorySpecialEventForGuildWarTerritoryControlTaken(Name(), ID(), news.what,
                                                                                     news.previousGuild, GuildName());
      Chat().SendSpecialEventTo(ChatChannel::GuildWar, event);
      return TellGuild(event);
    }
    case GuildWarNews::Kind::FortBuilt:
      return TellGuild(Event::FactorySpecialEventForGuildWarFortificationPurchased(Name(), ID(), news.what));
    case GuildWarNews::Kind::BountySet:
      return TellGuild(Event::FactorySpecialEventForGuildWarBountyPurchased(Name(), ID(), news.what));
    case GuildWarNews::Kind::BoostBought:
      return TellGuild(Event::FactorySpecialEventForGuildWarBoostPurchased(Name(), ID(), news.what));
  }
}

void Tell(const GuildConquestThresholdReached& news) {
  // The last threshold is announced twice: to everyone as the completed conquest and to the guild
  // as an ordinary stage.
  if (news.isLast)
    Chat().SendSpecialEventTo(ChatChannel::Global,
                              Event::FactorySpecialEventForGuildConquestMax(Name(), ID(), GuildName()));
  TellGuild(Event::FactorySpecialEventForGuildConquestThreshold(Name(), ID(), news.entry));
}

void Tell(const PathCompleted& news) {
  TellAll(Event::FactorySpecialEventForConquestCompletion(Name(), ID(), news.rank));
}

void Tell(const CoopNews& news) {
  switch (news.kind) {
    case CoopNews::Kind::Invitation:
      return TellGuild(Event::FactorySpecialEventForMultiplayerInvite(Name(), ID(), news.number));
    // The number becomes the end of the text key, so 2 gives
    // "multiplayer_room_status_change_players_is_now_2". A count without a text is harmless to
    // readers, and their guild room still drops this player's invitation.
    case CoopNews::Kind::Players:
      return TellGuild(Event::FactorySpecialEventForMultiplayerRoomStatus(
          Name(), ID(), news.number, "multiplayer_room_status_change_players_is_now_" + std::to_string(news.number)));
    case CoopNews::Kind::PartnerLeft:
      const std::string partner = news.partner.ToString();
      // Takes the name from what is cached and doesn't wait for a request, so an unknown partner
      // appears as "?".
      const QxAccount_PlayerSummary* known = GlobalDataCache::getPlayerData(partner);
      return Chat().SendSpecialEventTo(ChatChannel::CoopDungeon,
                                       Event::FactorySpecialEventForMultiplayerChatroomStatus(
                                           known ? known->accountName : std::string("?"), partner, false));
  }
}

void Tell(const CoopRoomChanged& news) {
  // Any value that is not a valid ID, such as an empty key, means that there is no room and leaves
  // the chat.
  if (QxGukey::IsGukey(news.chatRoomKey))
    Chat().JoinCoopDungeonChat(QxGukey(news.chatRoomKey));
  else
    Chat().LeaveCoopDungeonChat();
}

void Tell(const CoopFloorWonMessage& news) {
  const auto dungeon = CoopRegion::TryGetCurrentCoopDungeonData();
  const std::string text = dungeon ? dungeon->row.GetOr("onNewFloorDefeatedMessage", "") : "";
  // The dungeon's data decides whether a won floor is announced. Without a current dungeon or a
  // message key, nothing is sent.
  if (text.empty()) return;
  // Copies the key and the floor count, because the lookup below can answer after this function
  // has returned and `news` is gone. The player's name and ID are read when `tell` runs.
  const auto tell = [text, floors = news.floorsDefeated](const std::string& partner) {
    TellGuild(Event::FactorySpecialEventForCoopDungeonWin(Name(), ID(), partner, floors, text));
  };
  // Without a partner ID there is nothing to look up, so the event goes out at once.
  if (news.partner.IsEmpty()) return tell("?");
  GlobalDataCache::getPlayerData(
      {news.partner.ToString()},
      [tell](bool success, const auto& players) {
        // If the lookup fails or finds nobody, the win is not announced at all.
        if (success && !players.empty() && players.front()) tell(players.front()->accountName);
      },
      TapShieldType::Show);
}

// The overload is chosen by the event class. Declare each Tell above this template:
// argument-dependent lookup doesn't search the unnamed namespace, so a later overload would not be
// found.
template <class News>
Subscription Hear() {
  return EventManager::Listen<News>([](const News& news) { Tell(news); });
}

}  // namespace

// A new Tell overload has no effect until its event class gets a line here. WhileLoggedIn takes
// over each subscription.
void ChatNews::LocalPlayerDidLogin() {
  WhileLoggedIn(Hear<HeroNews>());
  WhileLoggedIn(Hear<EquipmentMaxLevelEvent>());
  WhileLoggedIn(Hear<QuestRewardsClaimedEvent>());
  WhileLoggedIn(Hear<ShareReplay>());
  WhileLoggedIn(Hear<GuildGiftBought>());
  WhileLoggedIn(Hear<GuildNews>());
  WhileLoggedIn(Hear<GuildWarNews>());
  WhileLoggedIn(Hear<GuildConquestThresholdReached>());
  WhileLoggedIn(Hear<PathCompleted>());
  WhileLoggedIn(Hear<CoopNews>());
  WhileLoggedIn(Hear<CoopRoomChanged>());
  WhileLoggedIn(Hear<CoopFloorWonMessage>());
}

}  // namespace corvane
