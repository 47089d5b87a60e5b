#include "realm/chat/Talk.h"

#include <algorithm>

#include "foundation/Json.h"
#include "gamedata/GameData.h"
#include "net/XmppClient.h"
#include "protocol/EnumNames.h"
#include "protocol/equipment.h"
#include "protocol/hero.h"
#include "realm/chat/ChatRooms.h"
#include "realm/game/Player.h"

namespace corvane::realm {
namespace {

enum class Place : std::uint8_t { World, Guild, Arena, Dungeon, Between };

Place PlaceOf(std::string_view room) {
  const std::string_view name = XmppStanza::UserOf(room);
  if (name.empty()) return Place::Between;
  if (name == "arena") return Place::Arena;
  if (!QxGukey::IsGukey(name)) return Place::World;
  return room.find("@town.") == room.npos ? Place::Guild : Place::Dungeon;
}

struct Line {
  Place place;
  const char* text;
  const char* german;
};
constexpr Line lines[] = {
    {Place::World, "Fog on the reef again. Bring a lamp.", "Schon wieder Nebel am Riff. Nehmt eine Lampe mit."},
    {Place::World, "Who else keeps losing to the tidewarden?", "Wer verliert noch ständig gegen den Flutwächter?"},
    {Place::World, "Speed first, everything else later.", "Erst Tempo, dann alles andere."},
    {Place::World, "Selling advice, one lantern a piece.", "Verkaufe Ratschläge, eine Laterne das Stück."},
    {Place::World, "The mine pays well tonight.", "Die Mine zahlt heute gut."},
    {Place::World, "Three stars on the terraces, at last!", "Endlich drei Sterne auf den Terrassen!"},
    {Place::World, "Good morning, or whatever it is where you are.", "Guten Morgen, oder was auch immer bei euch ist."},
    {Place::World, "Nice one!", "Schön!"},
    {Place::Guild, "I have left you all a gift.", "Ich habe euch allen ein Geschenk dagelassen."},
    {Place::Guild, "Raid on Saturday, do not forget.", "Samstag ist Raubzug, nicht vergessen."},
    {Place::Guild, "Can somebody lend me a healer?", "Kann mir jemand einen Heiler leihen?"},
    {Place::Guild, "Well fought, everybody.", "Gut gekämpft, alle zusammen."},
    {Place::Between, "Let me finish my soup, then I am all yours.",
     "Lass mich aufessen, dann bin ich ganz für dich da."},
    {Place::Between, "Ha! Tell me more.", "Ha! Erzähl mir mehr."},
};

const char* TextOf(const Line& line, bool isGerman) { return isGerman ? line.german : line.text; }

/// With a hero or a piece of equipment, the data of one comes along.
enum class About : std::uint8_t { Nothing, Hero, Equipment };

/// Shared battles are missing: nobody has fought any before the first player comes.
constexpr struct {
  Place place;
  About about;
  const char* data;
} news[] = {
    {Place::World, About::Nothing, R"({"set": "ConquestCompleted", "ra": 3})"},
    {Place::World, About::Nothing, R"({"set": "GuildConquestMaxReached", "gn": "The Ninth Bell"})"},
    {Place::World, About::Nothing, R"({"set": "GuildLeveledUp", "gn": "Salt and Smoke", "ra": "4"})"},
    {Place::World, About::Nothing, R"({"set": "QuestCompleted", "qk": "raven_falls"})"},
    {Place::World, About::Hero, R"({"set": "Evolution", "lk": ""})"},
    {Place::World, About::Hero, R"({"set": "Ascension", "lk": ""})"},
    {Place::World, About::Hero, R"({"set": "Summoning", "lk": "chatformat_specialevent_summon"})"},
    {Place::World, About::Hero, R"({"set": "Summoning_HeroGroup", "lk": ""})"},
    {Place::World, About::Hero, R"({"set": "HeroMax", "lk": ""})"},
    {Place::World, About::Hero, R"({"set": "HeroCrafted", "lk": ""})"},
    {Place::World, About::Hero, R"({"set": "RankUp", "lk": "", "ra": 2})"},
    {Place::World, About::Equipment, R"({"set": "EquipmentReceived"})"},
    {Place::World, About::Equipment, R"({"set": "EquipmentMax"})"},
    {Place::Guild, About::Nothing, R"({"set": "GuildGemContribution"})"},
    {Place::Guild, About::Nothing, R"({"set": "GuildKickbackPurchase"})"},
    {Place::Guild, About::Nothing, R"({"set": "GuildConquestThreshold", "gcs": 3})"},
    {Place::Guild, About::Nothing, R"({"set": "GuildMemberAccepted"})"},
    {Place::Guild, About::Nothing,
     R"({"set": "CoopDungeonWin", "pn": "Sister Wren", "cfw": 7, "lk": "chatformat_specialevent_coop_win"})"},
    {Place::Guild, About::Nothing,
     R"({"set": "GuildWarTerritoryControlTaken", "gwl": "story_3_title", "gwpgn": "Paper Boats", "gwngn": "Lamplighters"})"},
    {Place::Guild, About::Nothing, R"({"set": "GuildWarBoostPurchased", "gwbt": "speed"})"},
    {Place::Guild, About::Nothing, R"({"set": "GuildWarFortificationPurchased", "gwl": "story_3_title"})"},
    {Place::Guild, About::Nothing, R"({"set": "GuildWarBountyPurchased", "gwl": "story_3_title"})"},
    {Place::Guild, About::Nothing,
     R"({"crs": 0, "set": "MultiplayerRoomStatus", "lk": "multiplayer_room_status_change_players_is_now_0"})"},
    {Place::Guild, About::Nothing, R"({"set": "MultiplayerInvite", "cd": 1})"},
};

std::string Words(const Player& speaker, const char* text) {
  return JsonObject{{"m", text}, {"pgk", speaker.id.ToString()}, {"pn", speaker.account.accountName}}.ToJson();
}

std::string News(const Player& speaker, JsonObject data) {
  return JsonObject{
      {"pgk", speaker.id.ToString()}, {"pn", speaker.account.accountName}, {"isc", true}, {"sed", std::move(data)}}
      .ToJson();
}

JsonObject DataOf(const Player& speaker, About about, const char* text) {
  JsonObject data = JsonObject::Parse(text);
  if (about == About::Hero) {
    const QxItem_HeroItem& hero = speaker.heroes.front();
    data.Put("bxn", hero.heroKey);
    data.Put("ia", hero.isAscended);
    if (!data.Has("ra")) data.Put("ra", hero.rank);
    data.Put("s", hero.stars);
    data.Put("igk", hero.uniqueID.ToString());
    data.Put("hnl", speaker.Data().heroData[hero.heroKey].heroNameKey);
  }
  if (about == About::Equipment) {
    const QxItem_EquipmentItem& piece = speaker.equipment.front();
    JsonArray jewels;
    for (const QxEquipment_JewelSlot& slot : piece.jewelSlots)
      jewels.Add(JsonObject{{"jwt", convertToString(slot.jewelType)}});
    data.Put("jws", std::move(jewels));
    data.Put("eqk", piece.equipmentKey);
    data.Put("est", convertToString(piece.setType));
    data.Put("ett", convertToString(piece.statType));
    data.Put("etr", piece.stars);
    data.Put("eql", piece.level);
    data.Put("eqr", convertToString(piece.rarity));
    data.Put("esl", convertToString(piece.slotType));
  }
  return data;
}

}  // namespace

void TellHistory(ChatRooms& rooms, const std::string& room, bool isGerman) {
  const std::vector<Player*> speakers = rooms.InhabitantsOf(room);
  if (speakers.empty()) return;
  const auto told = [place = PlaceOf(room)](const auto& row) { return row.place == place; };
  std::int64_t talkLeft = std::ranges::count_if(lines, told);
  std::int64_t left = talkLeft + std::ranges::count_if(news, told);
  const auto* line = std::begin(lines);
  const auto* event = std::begin(news);
  // The latest alternate.
  for (std::size_t i = 0; left > 0; ++i, --left) {
    const Player& speaker = *speakers[i % speakers.size()];
    const TimeSpan ago = TimeSpan::FromMinutes(7 * left);
    if (talkLeft * 2 >= left) {
      line = std::find_if(line, std::end(lines), told);
      rooms.Tell(room, speaker, Words(speaker, TextOf(*line++, isGerman)), ago);
      --talkLeft;
    } else {
      event = std::find_if(event, std::end(news), told);
      rooms.Tell(room, speaker, News(speaker, DataOf(speaker, event->about, event->data)), ago);
      ++event;
    }
  }
}

std::string NextLine(Player& speaker, std::string_view room, bool isGerman) {
  std::vector<const char*> choice;
  for (const auto& row : lines)
    if (row.place == PlaceOf(room)) choice.push_back(TextOf(row, isGerman));
  return choice.empty() ? "" : Words(speaker, choice[speaker.Draw(choice.size())]);
}

}  // namespace corvane::realm
