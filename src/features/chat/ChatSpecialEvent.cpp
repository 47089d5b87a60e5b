#include "features/chat/ChatSpecialEvent.h"

#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "features/chat/ChatJson.h"
#include "foundation/EnumTable.h"
#include "protocol/equipment.h"

namespace corvane {

using Type = ChatSpecialEvent::SpecialEventType;
using enum Type;

namespace {

constexpr std::pair<Type, std::string_view> names[] = {
    {Evolution, "Evolution"},
    {Ascension, "Ascension"},
    {Summoning, "Summoning"},
    {Summoning_HeroGroup, "Summoning_HeroGroup"},
    {EquipmentReceived, "EquipmentReceived"},
    {EquipmentMax, "EquipmentMax"},
    {HeroMax, "HeroMax"},
    {GuildGemContribution, "GuildGemContribution"},
    {GuildKickbackPurchase, "GuildKickbackPurchase"},
    {GuildConquestThreshold, "GuildConquestThreshold"},
    {GuildMemberAccepted, "GuildMemberAccepted"},
    {GuildWarTerritoryControlTaken, "GuildWarTerritoryControlTaken"},
    {GuildWarBoostPurchased, "GuildWarBoostPurchased"},
    {GuildWarFortificationPurchased, "GuildWarFortificationPurchased"},
    {GuildWarBountyPurchased, "GuildWarBountyPurchased"},
    {QuestCompleted, "QuestCompleted"},
    {ConquestCompleted, "ConquestCompleted"},
    {GuildConquestMaxReached, "GuildConquestMaxReached"},
    {HeroCrafted, "HeroCrafted"},
    {ShareReplay, "ShareReplay"},
    {ArenaReplay, "ArenaReplay"},
    {RankUp, "RankUp"},
    {MultiplayerInvite, "MultiplayerInvite"},
    {MultiplayerChatroomStatus, "MultiplayerChatroomStatus"},
    {CoopDungeonWin, "CoopDungeonWin"},
    {MultiplayerRoomStatus, "MultiplayerRoomStatus"},
    {GuildLeveledUp, "GuildLeveledUp"},
};

JsonObject::Member Set(Type type) { return {CHATJSON_SPECIAL_EVENT_TYPE, convertToString(type, names)}; }

JsonObject SocketOf(const Equipment::JewelSlot& slot) {
  JsonObject json{{CHATJSON_JEWEL_SLOT, convertToString(slot.slotType)}};
  if (!slot.jewel) return json;
  json.Put(CHATJSON_JEWEL_LEVEL, slot.jewel->level);
  json.Put(CHATJSON_JEWEL_STAT, convertToString(slot.jewel->primaryStat.equipmentStatType));
  json.Put(CHATJSON_JEWEL_STARS, slot.jewel->stars);
  if (!slot.jewel->abilityKey.empty()) json.Put(CHATJSON_JEWEL_ABILITY_KEY, slot.jewel->abilityKey);
  return json;
}

}  // namespace

Type ChatSpecialEvent::TypeOf(const JsonObject& data) {
  const Type type = convertToEnum(data.Get<std::string>(CHATJSON_SPECIAL_EVENT_TYPE), names);
  if (convertToString(type, names).empty()) throw FormatError("Unknown event type");
  return type;
}

// --- heroes ---

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForHero(Type type, const Character& hero, const Text& name,
                                                              const Text& id, std::string_view textKey) {
  return {name,
          id,
          {Set(type),
           {CHATJSON_LOCALIZATION_KEY, textKey},
           {CHATJSON_BASE_XML_NAME, hero.BaseXMLName},
           {CHATJSON_IS_ASCENDED, hero.IsAscended},
           {CHATJSON_RANK, hero.Rank},
           {CHATJSON_STARS, hero.Stars},
           {CHATJSON_ITEMGUKEY, hero.uniqueID.ToString()},
           {CHATJSON_HERO_NAME_LOC, hero.GetName()}}};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForEvolution(const Character& hero, std::int32_t stars,
                                                                   const Text& name, const Text& id) {
  ChatSpecialEvent event = FactorySpecialEventForHero(Evolution, hero, name, id);
  event.SpecialEventData.Put(CHATJSON_STARS, stars);
  return event;
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForRankUp(const Character& hero, std::int32_t rank,
                                                                const Text& name, const Text& id) {
  ChatSpecialEvent event = FactorySpecialEventForHero(RankUp, hero, name, id);
  event.SpecialEventData.Put(CHATJSON_RANK, rank);
  return event;
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForAscension(const Character& hero, const Text& name,
                                                                   const Text& id) {
  return FactorySpecialEventForHero(Ascension, hero, name, id);
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForSummoning(const Character& hero, const Text& name,
                                                                   const Text& id, std::string_view textKey) {
  return FactorySpecialEventForHero(Summoning, hero, name, id, textKey);
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForHeroMax(const Character& hero, const Text& name,
                                                                 const Text& id) {
  return FactorySpecialEventForHero(HeroMax, hero, name, id);
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForHeroCraft(const Character& hero, const Text& name,
                                                                   const Text& id) {
  return FactorySpecialEventForHero(HeroCrafted, hero, name, id);
}

// --- equipment ---

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForEquipment(const Equipment& piece, const Text& name,
                                                                   const Text& id, Type type) {
  JsonArray sockets;
  for (const Equipment::JewelSlot& slot : piece.jewelSlots) sockets.Add(SocketOf(slot));
  JsonObject data{Set(type),
                  {CHATJSON_EQUIPMENT_JEWELS, std::move(sockets)},
                  {CHATJSON_EQUIPMENT_KEY, piece.equipmentKey},
                  {CHATJSON_EQUIPMENT_SET, convertToString(piece.setType)},
                  {CHATJSON_EQUIPMENT_STAT, convertToString(piece.primaryStat.equipmentStatType)},
                  {CHATJSON_EQUIPMENT_STARS, piece.stars},
                  {CHATJSON_EQUIPMENT_LEVEL, piece.level},
                  {CHATJSON_EQUIPMENT_RARITY, convertToString(piece.rarity)},
                  {CHATJSON_EQUIPMENT_SLOT, convertToString(piece.slot)}};
  if (!piece.abilityKey.empty()) data.Put(CHATJSON_EQUIPMENT_ABILITY_KEY, piece.abilityKey);
  if (!piece.artifactKey.empty()) data.Put(CHATJSON_EQUIPMENT_ARTIFACT_KEY, piece.artifactKey);
  return {name, id, std::move(data)};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventforEquipmentReceived(const Equipment& piece, const Text& name,
                                                                           const Text& id) {
  return FactorySpecialEventForEquipment(piece, name, id, EquipmentReceived);
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventforEquipmentMax(const Equipment& piece, const Text& name,
                                                                      const Text& id) {
  return FactorySpecialEventForEquipment(piece, name, id, EquipmentMax);
}

// --- quests and replays ---

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForQuestCompletion(std::string_view questKey, const Text& name,
                                                                         const Text& id) {
  return {name, id, {Set(QuestCompleted), {CHATJSON_QUEST_KEY, questKey}}};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForConquestCompletion(const Text& name, const Text& id,
                                                                            std::int32_t rankCompleted) {
  return {name, id, {Set(ConquestCompleted), {CHATJSON_RANK, rankCompleted}}};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForReplayShared(const Text& name, const Text& id,
                                                                      std::string_view replayID) {
  return {name, id, {Set(ShareReplay), {CHATJSON_REPLAY_GUKEY, replayID}}};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForArenaReplayShared(const Text& name, const Text& id,
                                                                           std::string_view opponent,
                                                                           std::string_view replayID, bool victory) {
  return {name,
          id,
          {Set(ArenaReplay),
           {CHATJSON_REPLAY_GUKEY, replayID},
           {CHATJSON_OPPONENT_PLAYERNAME, opponent},
           {CHATJSON_SUCCESS, victory}}};
}

// --- guilds ---

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForGemContribution(const Text& name, const Text& id) {
  return {name, id, {Set(GuildGemContribution)}};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForGuildKickbackPurchase(const Text& name, const Text& id) {
  return {name, id, {Set(GuildKickbackPurchase)}};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForGuildConquestThreshold(const Text& name, const Text& id,
                                                                                std::int32_t stage) {
  return {name, id, {Set(GuildConquestThreshold), {CHATJSON_GUILD_CONQUEST_STAGE, stage}}};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForGuildConquestMax(const Text& name, const Text& id,
                                                                          std::string_view guildName) {
  return {name, id, {Set(GuildConquestMaxReached), {CHATJSON_GUILD_NAME, guildName}}};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForGuildMemberAccepted(const Text& name, const Text& id) {
  return {name, id, {Set(GuildMemberAccepted)}};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForGuildLevel(const Text& name, const Text& id,
                                                                    std::string_view guildName, std::int32_t level) {
  return {name, id, {Set(GuildLeveledUp), {CHATJSON_GUILD_NAME, guildName}, {CHATJSON_RANK, std::to_string(level)}}};
}

// --- guild wars ---

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForGuildWarTerritoryControlTaken(const Text& name, const Text& id,
                                                                                       std::string_view territory,
                                                                                       std::string_view previousGuild,
                                                                                       std::string_view newGuild) {
  JsonObject data{Set(GuildWarTerritoryControlTaken), {CHATJSON_GUILDWAR_LOCATION, territory}};
  if (!previousGuild.empty()) data.Put(CHATJSON_GUILDWAR_PREV_GUILD_NAME, previousGuild);
  data.Put(CHATJSON_GUILDWAR_NEW_GUILD_NAME, newGuild);
  return {name, id, std::move(data)};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForGuildWarBoostPurchased(const Text& name, const Text& id,
                                                                                std::string_view boostID) {
  return {name, id, {Set(GuildWarBoostPurchased), {CHATJSON_GUILDWAR_BOOST_TYPE, boostID}}};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForGuildWarFortificationPurchased(const Text& name,
                                                                                        const Text& id,
                                                                                        std::string_view territory) {
  return {name, id, {Set(GuildWarFortificationPurchased), {CHATJSON_GUILDWAR_LOCATION, territory}}};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForGuildWarBountyPurchased(const Text& name, const Text& id,
                                                                                 std::string_view territory) {
  return {name, id, {Set(GuildWarBountyPurchased), {CHATJSON_GUILDWAR_LOCATION, territory}}};
}

// --- co-op dungeons ---

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForMultiplayerInvite(const Text& name, const Text& leaderID,
                                                                           std::int32_t difficulty) {
  return {name, leaderID, {{CHATJSON_COOP_DIFFICULTY, difficulty}, Set(MultiplayerInvite)}};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForMultiplayerChatroomStatus(const Text& name, const Text& id,
                                                                                   bool entered) {
  return {name, id, {{CHATJSON_COOP_CHATROOM_STATUS, entered}, Set(MultiplayerChatroomStatus)}};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForMultiplayerRoomStatus(const Text& name, const Text& id,
                                                                               std::int32_t players,
                                                                               std::string_view textKey) {
  return {name,
          id,
          {{CHATJSON_COOP_ROOM_STATUS, players}, Set(MultiplayerRoomStatus), {CHATJSON_LOCALIZATION_KEY, textKey}}};
}

ChatSpecialEvent ChatSpecialEvent::FactorySpecialEventForCoopDungeonWin(const Text& name, const Text& leaderID,
                                                                        std::string_view partner, std::int32_t floorWon,
                                                                        std::string_view textKey) {
  return {name,
          leaderID,
          {{CHATJSON_PLAYERNAME, partner},
           {CHATJSON_COOP_FLOOR_WIN, floorWon},
           {CHATJSON_LOCALIZATION_KEY, textKey},
           Set(CoopDungeonWin)}};
}

}  // namespace corvane
