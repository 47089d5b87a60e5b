/*
 * Follows chat messages from typed text or a special event to the JSON body and back to the text a
 * player reads. Said and BodyOf make bodies, and Line wraps a body in a group stanza and
 * constructs the message from it. Construction does the parsing, so bad input shows up as an
 * exception from Line, and a guild announcement takes effect there as well. The later tests turn
 * events into JSON data and rebuild heroes and equipment from it, with valid and with altered
 * values.
 */
#include "features/chat/ChatMessage.h"

#include "account/AccountGuild.h"
#include "account/Player.h"
#include "account/PlayerGuild.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "features/chat/ChatJson.h"
#include "gamedata/GameDatabase.h"
#include "gamedata/Localization.h"
#include "net/XmppClient.h"
#include "protocol/EnumNames.h"

namespace corvane {
namespace {

using Event = ChatSpecialEvent;
using Type = Event::SpecialEventType;

class ChatMessageTest : public PlayerTest {
 protected:
  /// Returns a message as it arrives from the chat server.
  ChatChannelMessage Line(std::string body, ChatChannel channel = ChatChannel::Global, std::string realAddress = {}) {
    return {{.type = XmppStanza::Type::GroupChat,
             .from = "global@rooms/Ida",
             .body = std::move(body),
             .realAddress = std::move(realAddress)},
            channel};
  }
  // The name is "Ida" whoever sends, so tests tell senders apart by key only. The two flags are
  // claims written into the body, which the receiver has to check.
  static std::string Said(std::string_view text, std::uint64_t who = 7, bool asOfficer = false, bool asNotice = false) {
    return ChatMessage::JSONChatMessageForParams(text, "Ida", Key(who).ToString(), asOfficer, asNotice);
  }
  // The text stays empty because the reader's client composes it from the event data, in its own
  // language.
  static std::string BodyOf(const Event& event) {
    return ChatMessage::JSONChatMessageForParams("", event.PlayerName, event.PlayerGukey, false, false,
                                                 &event.SpecialEventData);
  }
};

TEST_F(ChatMessageTest, TypedTextIsShortenedAndCleaned) {
  const std::string ship = "\xF0\x9F\x9A\xA2";  // counts as two characters
  const std::pair<std::string, std::string> cases[] = {
      {std::string(300, 'a'), std::string(255, 'a')},
      {std::string(254, 'a') + ship, std::string(254, 'a')},
      {std::string(253, 'a') + ship, std::string(253, 'a') + ship},
      {"{a} [b]", "a b"},
      {"a\nb\x7f\u0085c", "a b  c"},
      {"<b>hi</b> there", "hi there"},
      {"<b> <i>hi", "hi"},
      {"1 < 2", "1 < 2"},
      {"<>", "<>"},
      {"", ""},
  };
  for (const auto& [typed, kept] : cases) EXPECT_EQ(ChatMessage::SanitizeMessageString(typed), kept) << typed;
}

TEST_F(ChatMessageTest, NobodyCanImpersonateOthersOrUseMarkup) {
  // The real address names the same key as the body, so the message is accepted. "1 <2" also shows
  // that a lone "<" survives the trip.
  const ChatChannelMessage line = Line(Said("1 <2", 7), ChatChannel::Global, Key(7).ToString() + "@host/client");
  EXPECT_EQ(line.SenderGukey(), Key(7));
  EXPECT_EQ(line.MessageText(), "1 <2");
  // In a group, a body that claims key 7 while the real address says 8 is refused outright.
  EXPECT_THROW(Line(Said("hi", 7), ChatChannel::Global, Key(8).ToString() + "@host/client"), Error);
  // A personal message has its sender's address in from, and that key wins over the 7 in the body
  // instead of causing an error.
  const ChatMessage personal({.from = Key(8).ToString() + "@host/client", .body = Said("hi", 7)});
  EXPECT_EQ(personal.SenderGukey(), Key(8));

  // A tag and 1,000 newlines, placed below in a different text field of each event, since a sender
  // can write any value there.
  const std::string evil = "<size=90>X" + std::string(1000, '\n');
  EXPECT_THROW(Line(R"({"m": "hi", "pn": "Ida", "pgk": "me"})"), Error);
  EXPECT_THROW(Line(R"({"m": "hi"})"), Error);
  EXPECT_THROW(Line("{hi"), Error);
  EXPECT_THROW(Line('{' + std::string(100'000, ' ') + '}'), Error);
  // A body that does not start with a brace is taken as plain text, unlike the broken "{hi" above.
  EXPECT_EQ(Line("plain words").MessageText(), "plain words");
  for (const Event& event :
       {Event::FactorySpecialEventForGuildConquestMax("Ida", Key(7).ToString(), evil),
        Event::FactorySpecialEventForReplayShared(evil, Key(7).ToString(), "1"),
        Event::FactorySpecialEventForArenaReplayShared("Ida", Key(7).ToString(), evil, "1", true)}) {
    const std::string text = Line(BodyOf(event)).MessageText();
    EXPECT_EQ(text.find("<size"), std::string::npos);
    EXPECT_EQ(text.find('\n'), std::string::npos);
    // Turning the 1,000 newlines into as many spaces would pass the two checks above but fail this
    // one.
    EXPECT_LT(text.size(), 500u);
  }
}

TEST_F(ChatMessageTest, OnlyOfficersCanMakeGuildAnnouncements) {
  QxGuild guild;
  guild.guildID = Key(50);
  guild.announcement = "old";
  // Player 7 becomes an officer and 8 a plain member. Player 9, used below, is not in the guild at
  // all.
  for (const auto& [id, grade] : {std::pair(7, QxGuild_Grade::officer), std::pair(8, QxGuild_Grade::member)}) {
    guild.members.emplace_back().playerID = Key(id).ToString();
    guild.members.back().grade = convertToString(grade);
  }
  LoginAccountData login;
  login.guild = guild;
  LogIn(std::move(login));
  // A reference, not a copy: the checks below read the announcement as it is after each message.
  const auto& kept = account().Get<AccountGuild>().guildData()->announcement;
  // The flags in the body are not enough. The sender must be an officer in the guild data, and the
  // message must come through the guild channel, so 8, 9 and the global line of 7 all fail and the
  // old text stays.
  EXPECT_FALSE(Line(Said("new", 8, true, true), ChatChannel::Guild).IsGuildOfficerMessage());
  EXPECT_FALSE(Line(Said("new", 9, true, true), ChatChannel::Guild).IsGuildAnnouncement());
  EXPECT_FALSE(Line(Said("new", 7, true, true), ChatChannel::Global).IsGuildAnnouncement());
  EXPECT_EQ(kept, "old");
  EXPECT_TRUE(Line(Said("new", 7, true), ChatChannel::Guild).IsGuildOfficerMessage());
  // Constructing this message is what stores "new" in the guild data; no other call is involved.
  EXPECT_TRUE(Line(Said("new", 7, false, true), ChatChannel::Guild).IsGuildAnnouncement());
  EXPECT_EQ(kept, "new");
  // A stanza with a sent time comes from the history. It still counts as an announcement but must
  // not overwrite the stored text.
  const XmppStanza earlier{.type = XmppStanza::Type::GroupChat,
                           .from = "guild@rooms/Ida",
                           .body = Said("older", 7, false, true),
                           .sent = noon};
  EXPECT_TRUE(ChatChannelMessage(earlier, ChatChannel::Guild).IsGuildAnnouncement());
  EXPECT_EQ(kept, "new") << "the guild's data is newer than the history";
  // The cleaned chat line reads "7 pm Raid". It must be recognised as the same announcement, or
  // the guild's own text would lose its brackets.
  account().Get<AccountGuild>().guildData()->announcement = "[7 pm] Raid";
  Line(Said("[7 pm] Raid", 7, false, true), ChatChannel::Guild);
  EXPECT_EQ(kept, "[7 pm] Raid") << "the chat removes brackets";
}

/// Returns a piece of equipment with a jewel and an empty slot.
std::shared_ptr<Equipment> Piece(std::int32_t stars) {
  const auto piece = Equipment::FromEquipmentKey("power_helm", stars);
  // The second slot has a type but a null jewel, so code that writes or reads slots has to cope
  // with both kinds.
  piece->jewelSlots = {{QxEquipment_JewelType::Power, Jewel::FromJewelKey("triangle", 3)},
                       {QxEquipment_JewelType::HP, nullptr}};
  return piece;
}

TEST_F(ChatMessageTest, EveryEventHasATextInBothLanguages) {
  const auto hero = Character::FromHeroKey(HeroOf(ElementType::Fire));
  ASSERT_TRUE(hero);
  const std::string ida = "Ida", id = Key(7).ToString();
  // Some events appear twice with other arguments, such as an empty opponent or conquest 1 and 4,
  // because their wording must differ. "nobody_knows_this" is a summoning source without a text of
  // its own.
  const Event events[] = {
      Event::FactorySpecialEventForEvolution(*hero, 5, ida, id),
      Event::FactorySpecialEventForAscension(*hero, ida, id),
      Event::FactorySpecialEventForSummoning(*hero, ida, id, "nobody_knows_this"),
      Event::FactorySpecialEventForHero(Type::Summoning_HeroGroup, *hero, ida, id),
      Event::FactorySpecialEventforEquipmentReceived(*Piece(6), ida, id),
      Event::FactorySpecialEventforEquipmentMax(*Piece(5), ida, id),
      Event::FactorySpecialEventForHeroMax(*hero, ida, id),
      Event::FactorySpecialEventForGemContribution(ida, id),
      Event::FactorySpecialEventForGuildKickbackPurchase(ida, id),
      Event::FactorySpecialEventForGuildConquestThreshold(ida, id, 3),
      Event::FactorySpecialEventForGuildMemberAccepted(ida, id),
      Event::FactorySpecialEventForGuildWarTerritoryControlTaken(ida, id, "guildwar_replay_default_title", "Foes",
                                                                 "We"),
      Event::FactorySpecialEventForGuildWarTerritoryControlTaken(ida, id, "guildwar_replay_default_title", "", "We"),
      Event::FactorySpecialEventForGuildWarBoostPurchased(ida, id, "damagereduction"),
      Event::FactorySpecialEventForGuildWarFortificationPurchased(ida, id, "guildwar_replay_default_title"),
      Event::FactorySpecialEventForGuildWarBountyPurchased(ida, id, "guildwar_replay_default_title"),
      Event::FactorySpecialEventForQuestCompletion("raven_falls", ida, id),
      Event::FactorySpecialEventForConquestCompletion(ida, id, 1),
      Event::FactorySpecialEventForConquestCompletion(ida, id, 4),
      Event::FactorySpecialEventForGuildConquestMax(ida, id, "Ida's Fleet"),
      Event::FactorySpecialEventForHeroCraft(*hero, ida, id),
      Event::FactorySpecialEventForReplayShared(ida, id, id),
      Event::FactorySpecialEventForArenaReplayShared(ida, id, "Foe", id, false),
      Event::FactorySpecialEventForRankUp(*hero, 2, ida, id),
      Event::FactorySpecialEventForMultiplayerInvite(ida, id, 4),
      Event::FactorySpecialEventForMultiplayerChatroomStatus(ida, id, true),
      Event::FactorySpecialEventForMultiplayerRoomStatus(ida, id, 2, "multiplayer_room_status_change_players_is_now_2"),
      Event::FactorySpecialEventForCoopDungeonWin(ida, id, "Foe", 4, "chatformat_specialevent_coop_win"),
      Event::FactorySpecialEventForGuildLevel(ida, id, "Ida's Fleet", 4),
  };
  // GameDatabase opens a path, so the database is first written to a temporary file. It is then
  // attached to a copy of the game data, which becomes the current data before the texts are
  // loaded.
  const engine::TemporaryFolder folder;
  engine::Files::Write(folder / "game.db", GameContent::Open("gamedatabase")->Read("db").Text());
  const auto data = std::make_shared<GameData>(GameContent::Data());
  data->database = std::make_shared<GameDatabase>(folder / "game.db");
  GameData::SetCurrent(data);
  LoadResourcesLocalization();
  UseTextsOf(data->database);
  for (const char* language : {"en_us", "de"}) {
    Services::Get<LocalizationService>().RequestSetLocale(language);
    // Starts empty for each language, so texts are compared only within one language.
    std::set<std::string> read;
    for (const Event& event : events) {
      const ChatChannelMessage line = Line(BodyOf(event));
      const std::string text = line.FormattedChatMessage();
      EXPECT_NE(text.find("Ida"), std::string::npos) << text;
      // Text keys contain underscores, so one in the result means that a key was shown instead of
      // its translation.
      EXPECT_EQ(text.find("_"), std::string::npos) << text;
      // The insertion fails when another event already gave the same text. Only the hero group
      // summoning may repeat one.
      EXPECT_TRUE(read.insert(text).second || line.Is(Type::Summoning_HeroGroup)) << text;
    }
  }
}

TEST_F(ChatMessageTest, SharedItemsAndHeroesCanBeViewed) {
  // The piece goes through the event's JSON data and back. The number of slots, the jewel's stars
  // and the empty slot must all survive.
  const auto piece = Event::EquipmentFromSpecialEventData(
      Event::FactorySpecialEventforEquipmentMax(*Piece(6), "Ida", "").SpecialEventData);
  EXPECT_EQ(piece->stars, 6);
  ASSERT_EQ(piece->jewelSlots.size(), 2u);
  EXPECT_EQ(piece->jewelSlots[0].jewel->stars, 3);
  EXPECT_FALSE(piece->jewelSlots[1].jewel);

  const auto hero = Character::FromHeroKey(HeroOf(ElementType::Fire));
  const JsonObject data = Event::FactorySpecialEventForRankUp(*hero, 2, "Ida", "").SpecialEventData;
  const auto shown = Event::CharacterFromSpecialEventData(data);
  EXPECT_EQ(shown->BaseXMLName, hero->BaseXMLName);
  EXPECT_EQ(shown->Rank, 2);

  // Messages of others may contain anything.
  const std::pair<const char*, JsonValue> changes[] = {{CHATJSON_BASE_XML_NAME, "nobody"},
                                                       {CHATJSON_STARS, 1'000'000},
                                                       {CHATJSON_RANK, -1},
                                                       {CHATJSON_IS_ASCENDED, "perhaps"}};
  for (const auto& [member, value] : changes) {
    // Every round changes a fresh copy, so exactly one member is wrong and the exception can be
    // traced to it.
    JsonObject changed = data;
    changed.Put(member, value);
    EXPECT_THROW(Event::CharacterFromSpecialEventData(changed), Error) << member;
  }
  JsonObject changed = Event::FactorySpecialEventforEquipmentMax(*Piece(6), "Ida", "").SpecialEventData;
  changed.Put(CHATJSON_EQUIPMENT_LEVEL, 1'000'000);
  EXPECT_THROW(Event::EquipmentFromSpecialEventData(changed), Error);
}

}  // namespace
}  // namespace corvane
