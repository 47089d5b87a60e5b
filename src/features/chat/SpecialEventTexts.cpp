/*
 * Writes the sentence that a reader sees for a special event, in the reader's own language.
 * FormattedTextForSpecialEventOfType escapes the sender's name, finds the kind in the table
 * `texts` and calls the function beside it. That function reads its members from the data,
 * translates the text keys and escapes typed names. Invalid data makes it throw, while an empty
 * result means that there is nothing to show.
 */
#include "account/items/Equipment.h"
#include "features/chat/ChatJson.h"
#include "features/chat/ChatMessage.h"
#include "features/chat/ChatSpecialEvent.h"
#include "foundation/Errors.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "gamedata/GameDatabase.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using Data = const JsonObject&;
using Player = const std::string&;  // escaped for display

/// Returns a name that was typed by a player, escaped for display.
std::string Typed(Data data, const char* member) {
  // For names inside the data, such as guilds and opponents. The `player` argument of the
  // functions below is already escaped and must not pass through here again.
  return AsTyped(ChatMessage::SanitizeMessageString(data.Get<std::string>(member)));
}

/// Text keys can come from other players. An unknown key would itself be shown, including its markup.
bool IsKey(const std::string& key) { return !key.empty() && Localized(key) != key; }
std::string TextOfKey(const std::string& key, std::initializer_list<FormatArgument> arguments = {}) {
  // Refuses the whole event. Callers that can do without the text test IsKey themselves and choose
  // a fallback.
  if (!IsKey(key)) throw FormatError("Unknown text key '" + key + '\'');
  return Localized(key, arguments);
}
std::string TextOf(Data data, const char* member) { return TextOfKey(data.Get<std::string>(member)); }

std::string StarsOf(Data data) {
  return ChatSpecialEvent::GetStarsCountStringForStars(data.Get<std::int32_t>(CHATJSON_STARS, 0));
}

std::string HeroOf(Data data) {
  // A missing or empty name key gives an empty hero name, but a key that is present and unknown
  // still throws.
  const bool isNamed = !data.GetOr(CHATJSON_HERO_NAME_LOC, "").empty();
  return Localized("chatformat_heroName", {isNamed ? TextOf(data, CHATJSON_HERO_NAME_LOC) : ""});
}

std::string OfHero(const std::string& key, Player player, Data data) {
  // Fixes the order of arguments for all hero texts: player, hero, stars. Translations depend on
  // these positions.
  return Localized(key, {player, HeroOf(data), StarsOf(data)});
}

std::string OfSummoning(Player player, Data data) {
  const std::string special = data.GetOr(CHATJSON_LOCALIZATION_KEY, "");
  // The special text may exist just in the sender's game, so an unknown key falls back to the
  // usual text and doesn't throw.
  return OfHero(IsKey(special) ? special : "chatformat_specialevent_summon", player, data);
}

std::string OfEquipment(const char* key, Player player, Data data, bool showsRank) {
  // Building the piece also validates its data, and the name shown comes from the piece and not
  // from a text in the message.
  const auto piece = ChatSpecialEvent::EquipmentFromSpecialEventData(data);
  // With `showsRank`, a piece of rank 3 gets the sprite "rank3". At rank 1, or for received
  // equipment, the stars are shown: 5 stars give "5" and the star text.
  const std::string growth = showsRank && piece->Rank() >= 2
                                 ? Localized("inline_sprite", {"rank" + std::to_string(piece->Rank())})
                                 : ChatSpecialEvent::GetStarsCountStringForStars(piece->stars);
  return Localized(key, {player, Localized("chatformat_heroName", {piece->GetNameWithoutLevel()}), growth});
}

std::string OfTerritory(Player player, Data data) {
  const std::string place = TextOf(data, CHATJSON_GUILDWAR_LOCATION);
  const std::string winner = Typed(data, CHATJSON_GUILDWAR_NEW_GUILD_NAME);
  // Presence decides, not content: without the member the territory was unowned and is "claimed",
  // otherwise it was "taken" from the named guild.
  if (!data.Has(CHATJSON_GUILDWAR_PREV_GUILD_NAME))
    return Localized("chatformat_specialevent_guildwarterritoryclaimed", {player, place, winner});
  return Localized("chatformat_specialevent_guildwarterritorytaken",
                   {player, place, winner, Typed(data, CHATJSON_GUILDWAR_PREV_GUILD_NAME)});
}

std::string OfQuest(Player player, Data data) {
  const auto quest = GameData::Current().database->FindQuest(data.Get<std::string>(CHATJSON_QUEST_KEY));
  // A quest that this reader's game doesn't have, or one without a message, gives an empty text.
  return quest && !quest->completionChatMsgId.empty() ? Localized(quest->completionChatMsgId, {player}) : "";
}

std::string OfPath(Player player, Data data) {
  const std::int32_t rank = data.Get<std::int32_t>(CHATJSON_RANK, 0);
  const std::string key = "chatformat_specialevent_conquest_complete";
  // Rank 3 gives the key ending in "_rank3". Ranks 0, 1 and 7 use the plain key, so a number
  // outside 2 to 6 can't lead to a key without a text.
  return Localized(rank >= 2 && rank <= 6 ? key + "_rank" + std::to_string(rank) : key, {player});
}

using enum ChatSpecialEvent::SpecialEventType;
// Pairs each kind with its function. The lambdas capture nothing, so they convert to plain
// function pointers and the table can be constexpr. A function may serve several kinds, as
// OfSummoning does.
constexpr std::pair<ChatSpecialEvent::SpecialEventType, std::string (*)(Player, Data)> texts[] = {
    {Evolution, [](Player p, Data d) { return OfHero("chatformat_specialevent_evolution", p, d); }},
    {Ascension, [](Player p, Data d) { return OfHero("chatformat_specialevent_ascension", p, d); }},
    {Summoning, OfSummoning},
    {Summoning_HeroGroup, OfSummoning},
    {HeroMax, [](Player p, Data d) { return OfHero("chatformat_specialevent_heromax", p, d); }},
    {HeroCrafted, [](Player p, Data d) { return OfHero("chatformat_specialevent_herocraft", p, d); }},
    {RankUp,
     [](Player p, Data d) {
       return Localized("chatformat_specialevent_rankup",
                        {p, HeroOf(d), StarsOf(d), d.Get<std::int32_t>(CHATJSON_RANK, 0)});
     }},
    {EquipmentReceived,
     [](Player p, Data d) { return OfEquipment("chatformat_specialevent_equipmentReceived", p, d, false); }},
    {EquipmentMax, [](Player p, Data d) { return OfEquipment("chatformat_specialevent_equipmentmax", p, d, true); }},
    {QuestCompleted, OfQuest},
    {ConquestCompleted, OfPath},
    {ShareReplay, [](Player p, Data) { return Localized("chatformat_specialevent_replay_share", {p}); }},
    {ArenaReplay,
     [](Player p, Data d) {
       return Localized(d.Get<bool>(CHATJSON_SUCCESS) ? "chatformat_specialevent_arena_share_victory"
                                                      : "chatformat_specialevent_arena_share_defeat",
                        {p, Typed(d, CHATJSON_OPPONENT_PLAYERNAME)});
     }},
    // --- guilds ---
    {GuildGemContribution,
     [](Player p, Data) { return Localized("chatformat_specialevent_guildgemcontribution", {p}); }},
    {GuildKickbackPurchase,
     [](Player p, Data) { return Localized("chatformat_specialevent_guildkickbackpurchase", {p}); }},
    {GuildConquestThreshold,
     [](Player p, Data d) {
       return Localized("chatformat_specialevent_guildconquestthreshold",
                        {p, d.Get<std::int32_t>(CHATJSON_GUILD_CONQUEST_STAGE)});
     }},
    {GuildConquestMaxReached,
     [](Player, Data d) {
       const std::string guild = Typed(d, CHATJSON_GUILD_NAME);
       // The guild is the subject of this sentence, so without its name nothing is shown. The
       // player's name is not used.
       return guild.empty() ? "" : Localized("chatformat_specialevent_guildconquesthighestcompleted", {guild});
     }},
    {GuildMemberAccepted, [](Player p, Data) { return Localized("chatformat_specialevent_guildmemberaccepted", {p}); }},
    {GuildLeveledUp,
     [](Player, Data d) {
       return Localized("chatformat_specialevent_guildLeveled",
                        {Typed(d, CHATJSON_GUILD_NAME), Typed(d, CHATJSON_RANK)});
     }},
    {GuildWarTerritoryControlTaken, OfTerritory},
    {GuildWarBoostPurchased,
     [](Player p, Data d) {
       // The fixed beginning limits what a sender can choose to the boost texts; an ID without
       // such a text throws.
       return TextOfKey("chatformat_specialevent_guildwarboost_" + d.Get<std::string>(CHATJSON_GUILDWAR_BOOST_TYPE),
                        {p});
     }},
    {GuildWarFortificationPurchased,
     [](Player p, Data d) {
       return Localized("chatformat_specialevent_guildwarfortificationpurchased",
                        {p, TextOf(d, CHATJSON_GUILDWAR_LOCATION)});
     }},
    {GuildWarBountyPurchased,
     [](Player p, Data d) {
       return Localized("chatformat_specialevent_guildwarbountypurchased", {p, TextOf(d, CHATJSON_GUILDWAR_LOCATION)});
     }},
    // --- co-op dungeons ---
    {MultiplayerInvite,
     [](Player p, Data d) {
       // An invitation without a difficulty is shown with 1.
       return Localized("chatformat_specialevent_multiplayer_invite",
                        {p, d.Get<std::int32_t>(CHATJSON_COOP_DIFFICULTY, 1)});
     }},
    {MultiplayerChatroomStatus,
     [](Player p, Data d) {
       // A missing status counts as having left.
       return Localized(d.Get<bool>(CHATJSON_COOP_CHATROOM_STATUS, false)
                            ? "chatformat_specialevent_multiplayer_chatroom_status_entered"
                            : "chatformat_specialevent_multiplayer_chatroom_status_exited",
                        {p});
     }},
    // The text of this key can itself be a text key.
    {CoopDungeonWin,
     [](Player p, Data d) {
       // Looks up twice: TextOf throws for an unknown key, then the outer call resolves the result
       // and fills in player, partner and floor count.
       return Localized(TextOf(d, CHATJSON_LOCALIZATION_KEY),
                        {p, Typed(d, CHATJSON_PLAYERNAME), d.Get<std::int32_t>(CHATJSON_COOP_FLOOR_WIN, 0)});
     }},
    {MultiplayerRoomStatus,  // removes invitations from the list, even without a text
     [](Player p, Data d) {
       const std::string key = d.GetOr(CHATJSON_LOCALIZATION_KEY, "");
       // An unknown key gives an empty text here, because throwing would reject a message that the
       // room still needs. The known text is looked up once more, as for a won dungeon floor.
       return IsKey(key) ? Localized(Localized(key), {p}) : "";
     }},
};

}  // namespace

std::string ChatSpecialEvent::GetStarsCountStringForStars(std::int32_t stars) {
  return std::to_string(stars) + Localized("chatformat_starAscended");
}

std::string ChatSpecialEvent::FormattedTextForSpecialEventOfType(SpecialEventType type, const std::string& playerName,
                                                                 const JsonObject& data) {
  // Searches from the start and takes the first match, so a second row for the same kind would
  // have no effect. A kind without a row, such as an unknown number, ends in the empty text below.
  for (const auto& [kind, text] : texts)
    if (kind == type) return text(AsTyped(playerName), data);
  return {};
}

}  // namespace corvane
