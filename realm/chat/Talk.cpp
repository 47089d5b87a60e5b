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
/// The world chat has as many sentences as a room stores, so that none is repeated while it is visible.
constexpr Line lines[] = {
    {Place::World, "Fog on the reef again. Bring a lamp.", "Schon wieder Nebel am Riff. Nehmt eine Lampe mit."},
    {Place::World, "Who else keeps losing to the tidewarden?", "Wer verliert noch ständig gegen den Flutwächter?"},
    {Place::World, "Speed first, everything else later.", "Erst Tempo, dann alles andere."},
    {Place::World, "Selling advice, one lantern a piece.", "Verkaufe Ratschläge, eine Laterne das Stück."},
    {Place::World, "The mine pays well tonight.", "Die Mine zahlt heute gut."},
    {Place::World, "Three stars on the terraces, at last!", "Endlich drei Sterne auf den Terrassen!"},
    {Place::World, "Good morning, or whatever it is where you are.", "Guten Morgen, oder was auch immer bei euch ist."},
    {Place::World, "Nice one!", "Schön!"},
    {Place::World, "Does anybody need a wisp? Mine talks too much.",
     "Braucht jemand ein Irrlicht? Meins redet zu viel."},
    {Place::World, "I called ten heroes today. All of them were hungry.",
     "Ich habe heute zehn Helden gerufen. Alle hatten Hunger."},
    {Place::World, "Never fight a crab from the side. That is where it walks.",
     "Bekämpfe eine Krabbe nie von der Seite. Da läuft sie lang."},
    {Place::World, "My airship is back, but where is the pilot?", "Mein Luftschiff ist zurück, aber wo ist der Pilot?"},
    {Place::World, "Green arrows, people. Green arrows!", "Grüne Pfeile, Leute. Grüne Pfeile!"},
    {Place::World, "Emberquay smells of smoke and fish. I love it.", "Glutkai riecht nach Rauch und Fisch. Herrlich."},
    {Place::World, "Two healers in one team: boring, but alive.",
     "Zwei Heiler in einer Gruppe: langweilig, aber lebendig."},
    {Place::World, "Save some Starglass for the festival.", "Spart etwas Sternglas fürs Fest."},
    {Place::World, "Who took my ladder?", "Wer hat meine Leiter genommen?"},
    {Place::World, "Eat something before the Raven Hunt. It takes a while.",
     "Esst etwas vor der Rabenjagd. Sie dauert."},
    {Place::World, "Good boots win more battles than good swords.",
     "Gute Stiefel gewinnen mehr Kämpfe als gute Schwerter."},
    {Place::World, "Lost again, but with style.", "Wieder verloren, aber mit Stil."},
    {Place::World, "Somebody left a lantern burning on the pier.", "Am Steg hat jemand eine Laterne brennen lassen."},
    {Place::World, "Rain on the terraces. The frogs are happy.", "Regen auf den Terrassen. Die Frösche freuen sich."},
    {Place::World, "Grandfather Loam has fallen asleep on my map.",
     "Großvater Lehm ist auf meiner Karte eingeschlafen."},
    {Place::World, "Cassa owes me a hat.", "Cassa schuldet mir einen Hut."},
    {Place::World, "One more battle, then bed.", "Noch ein Kampf, dann ins Bett."},
    {Place::World, "My Lamp Oil never lasts until supper.", "Mein Lampenöl reicht nie bis zum Abendessen."},
    {Place::World, "Set them on fire first, then shoot. Works every time.",
     "Erst anzünden, dann schießen. Klappt immer."},
    {Place::World, "Anyone for a duel? I promise to lose politely.", "Lust auf ein Duell? Ich verliere auch höflich."},
    {Place::World, "The bell called an island full of turnips.", "Die Glocke hat eine Insel voller Rüben gerufen."},
    {Place::World, "Read what your abilities do. I learned that late.",
     "Lest nach, was eure Fähigkeiten können. Ich war spät dran."},
    {Place::World, "All my heroes are out exploring. So quiet here.",
     "Alle meine Helden sind unterwegs. So ruhig hier."},
    {Place::World, "Does a shield help against soup?", "Hilft ein Schild auch gegen Suppe?"},
    {Place::World, "My hero has four stars now and will not stop shining.",
     "Mein Held hat jetzt vier Sterne und strahlt ohne Ende."},
    {Place::World, "My first day in the arena. It is loud in there.",
     "Mein erster Tag in der Arena. Ganz schön laut da."},
    {Place::World, "Which way to the shrines?", "Wo geht es zu den Schreinen?"},
    {Place::World, "Will swap a helmet for a good story.", "Tausche Helm gegen gute Geschichte."},
    {Place::World, "A slow team needs a good shield.", "Eine langsame Gruppe braucht einen guten Schild."},
    {Place::World, "The smith smiled at me. That will be expensive.",
     "Der Schmied hat mich angelächelt. Das wird teuer."},
    {Place::World, "I found a ring in the sand. Whose is it?", "Ich habe einen Ring im Sand gefunden. Wem gehört er?"},
    {Place::World, "If you are new here: follow the lanterns.", "Falls du neu bist: Folge den Laternen."},
    {Place::World, "We won last night, and I even took part.", "Wir haben gestern gewonnen, und ich war sogar dabei."},
    {Place::World, "Good wind for airships today.", "Heute ist guter Wind für Luftschiffe."},
    {Place::World, "Poison needs patience. So do I.", "Gift braucht Geduld. Ich auch."},
    {Place::World, "Why does the last enemy always hit the hardest?",
     "Warum schlägt der letzte Gegner immer am härtesten zu?"},
    {Place::World, "I only came for the soup.", "Ich bin nur wegen der Suppe hier."},
    {Place::World, "Gloves count too. Ask my fingers.", "Handschuhe zählen auch. Fragt meine Finger."},
    {Place::World, "Has anybody seen the raven? It has my key.",
     "Hat jemand den Raben gesehen? Er hat meinen Schlüssel."},
    {Place::World, "So many stars tonight, and three of them are mine.",
     "So viele Sterne heute Nacht, und drei davon gehören mir."},
    {Place::World, "I trained my healer first. Best idea I ever had.",
     "Ich habe zuerst meine Heilerin ausgebildet. Meine beste Idee."},
    {Place::World, "The market has fresh bread. Hurry.", "Auf dem Markt gibt es frisches Brot. Beeilt euch."},
    {Place::Guild, "I have left you all a gift.", "Ich habe euch allen ein Geschenk dagelassen."},
    {Place::Guild, "Raid on Saturday, do not forget.", "Samstag ist Raubzug, nicht vergessen."},
    {Place::Guild, "Can somebody lend me a healer?", "Kann mir jemand einen Heiler leihen?"},
    {Place::Guild, "Well fought, everybody.", "Gut gekämpft, alle zusammen."},
    {Place::Guild, "Who has the key to the guild hall? I am outside.",
     "Wer hat den Schlüssel zum Gildenhaus? Ich stehe draußen."},
    {Place::Guild, "I am off to the shrines. Anything you need?", "Ich gehe zu den Schreinen. Braucht ihr etwas?"},
    {Place::Guild, "Five minutes, then I am ready for the tunnel.",
     "Fünf Minuten, dann bin ich bereit für den Tunnel."},
    {Place::Guild, "Our banner looks good in the wind.", "Unser Banner sieht gut aus im Wind."},
    {Place::Guild, "Somebody ate the emergency cake.", "Jemand hat den Notfallkuchen gegessen."},
    {Place::Guild, "A few Marks for the guild each day, that is all.",
     "Jeden Tag ein paar Mark für die Gilde, mehr nicht."},
    {Place::Guild, "Leave the raven to me. I brought bread.", "Überlasst mir den Raben. Ich habe Brot dabei."},
    {Place::Guild, "Thanks for the help yesterday!", "Danke für die Hilfe gestern!"},
    {Place::Guild, "My team is strong, but it cannot swim.", "Meine Gruppe ist stark, aber sie kann nicht schwimmen."},
    {Place::Guild, "Wake me when the war begins.", "Weckt mich, wenn der Krieg beginnt."},
    {Place::Guild, "I lent out my best hero. Be kind to him.",
     "Ich habe meinen besten Helden verliehen. Seid nett zu ihm."},
    {Place::Guild, "Is it my turn to cook?", "Bin ich mit Kochen dran?"},
    {Place::Between, "Let me finish my soup, then I am all yours.",
     "Lass mich aufessen, dann bin ich ganz für dich da."},
    {Place::Between, "Ha! Tell me more.", "Ha! Erzähl mir mehr."},
};

std::vector<const char*> SentencesFor(std::string_view room, bool isGerman) {
  std::vector<const char*> sentences;
  for (const Line& line : lines)
    if (line.place == PlaceOf(room)) sentences.push_back(isGerman ? line.german : line.text);
  return sentences;
}

/// The kind of data that an event contains.
enum class About : std::uint8_t { Nothing, Hero, Equipment };

/// There are no shared battles, because nobody fought before the first player came.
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

void TellHistory(ChatRooms& rooms, const std::string& room, bool isGerman, std::size_t& talk) {
  const std::vector<Player*> speakers = rooms.InhabitantsOf(room);
  if (speakers.empty()) return;
  const auto told = [place = PlaceOf(room)](const auto& row) { return row.place == place; };
  constexpr std::size_t mostTalk = 8;
  talk = speakers.front()->Draw(std::size(lines));  // rooms start with different sentences
  std::size_t talkLeft = std::min(SentencesFor(room, isGerman).size(), mostTalk);
  std::size_t left = talkLeft + static_cast<std::size_t>(std::ranges::count_if(news, told));
  const auto* event = std::begin(news);
  // The latest messages alternate between talk and news.
  for (std::size_t i = 0; left > 0; ++i, --left) {
    const Player& speaker = *speakers[i % speakers.size()];
    const TimeSpan ago = TimeSpan::FromMinutes(7.0 * static_cast<double>(left));
    if (talkLeft * 2 >= left) {
      rooms.Tell(room, speaker, NextLine(speaker, room, isGerman, talk), ago);
      --talkLeft;
    } else {
      event = std::find_if(event, std::end(news), told);
      rooms.Tell(room, speaker, News(speaker, DataOf(speaker, event->about, event->data)), ago);
      ++event;
    }
  }
}

std::string NextLine(const Player& speaker, std::string_view room, bool isGerman, std::size_t& talk) {
  const std::vector<const char*> sentences = SentencesFor(room, isGerman);
  return sentences.empty() ? "" : Words(speaker, sentences[talk++ % sentences.size()]);
}

}  // namespace corvane::realm
