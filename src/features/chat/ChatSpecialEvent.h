/*
 * Carries news such as a summoned hero or a finished quest from one player's game to the chats of
 * others. The sender's factories put the player's name and ID beside a JSON object holding text
 * keys, numbers and typed names instead of finished sentences. On the reader's side TypeOf finds
 * the kind of event, and FormattedTextForSpecialEventOfType turns kind, name and data into a
 * sentence. Equipment and heroes can be rebuilt from the same data, so the member names that a
 * factory writes must match those the readers look up.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "foundation/Json.h"

namespace corvane {

// Named here just in references and shared pointers, so users of this header need no full
// definition.
class Character;
class Equipment;

/// A game event in a chat. Each reader sees it in their own language.
struct ChatSpecialEvent {
  // TypeOf accepts numbers as well as names, so both the order and the spelling matter to other
  // players' games. Values count up from Evolution = 0 to GuildLeveledUp = 26; a kind inserted in
  // the middle would shift the numbers of those after it. A new kind also needs a row in the table
  // of SpecialEventTexts.cpp, or its text stays empty.
  enum class SpecialEventType : std::int32_t {
    Evolution,
    Ascension,
    Summoning,
    Summoning_HeroGroup,
    EquipmentReceived,
    EquipmentMax,
    HeroMax,
    GuildGemContribution,
    GuildKickbackPurchase,
    GuildConquestThreshold,
    GuildMemberAccepted,
    GuildWarTerritoryControlTaken,
    GuildWarBoostPurchased,
    GuildWarFortificationPurchased,
    GuildWarBountyPurchased,
    QuestCompleted,
    ConquestCompleted,
    GuildConquestMaxReached,
    HeroCrafted,
    ShareReplay,
    ArenaReplay,
    RankUp,
    MultiplayerInvite,
    MultiplayerChatroomStatus,
    CoopDungeonWin,
    MultiplayerRoomStatus,
    GuildLeveledUp,
  };

  // Kept as typed, because FormattedTextForSpecialEventOfType escapes it for display. Escaping it
  // earlier would do so twice.
  std::string PlayerName;
  // The ID in its string form, as QxGukey::ToString returns it.
  std::string PlayerGukey;
  // Holds what the kind needs beyond the sender. The expected members depend on the kind, and a
  // reader may reject the event if a required one is absent.
  JsonObject SpecialEventData;

  // --- factories; `name` and `id` are those of the player ---
  using Text = std::string;
  static ChatSpecialEvent FactorySpecialEventForHero(SpecialEventType type, const Character& hero, const Text& name,
                                                     const Text& id, std::string_view textKey = {});
  static ChatSpecialEvent FactorySpecialEventForEvolution(const Character& hero, std::int32_t stars, const Text& name,
                                                          const Text& id);
  static ChatSpecialEvent FactorySpecialEventForAscension(const Character& hero, const Text& name, const Text& id);
  // `textKey` can name a special text for this summoning. Readers whose game has no text for it
  // fall back to the usual summoning text.
  static ChatSpecialEvent FactorySpecialEventForSummoning(const Character& hero, const Text& name, const Text& id,
                                                          std::string_view textKey);
  static ChatSpecialEvent FactorySpecialEventForHeroMax(const Character& hero, const Text& name, const Text& id);
  static ChatSpecialEvent FactorySpecialEventForHeroCraft(const Character& hero, const Text& name, const Text& id);
  static ChatSpecialEvent FactorySpecialEventForRankUp(const Character& hero, std::int32_t rank, const Text& name,
                                                       const Text& id);
  static ChatSpecialEvent FactorySpecialEventForEquipment(const Equipment& piece, const Text& name, const Text& id,
                                                          SpecialEventType type);
  static ChatSpecialEvent FactorySpecialEventforEquipmentReceived(const Equipment& piece, const Text& name,
                                                                  const Text& id);
  static ChatSpecialEvent FactorySpecialEventforEquipmentMax(const Equipment& piece, const Text& name, const Text& id);
  // Readers look up `questKey` in their own database and take the text from there, so a quest
  // unknown to them gives an empty text.
  static ChatSpecialEvent FactorySpecialEventForQuestCompletion(std::string_view questKey, const Text& name,
                                                                const Text& id);
  // Ranks 2 to 6 have texts of their own on the reader's side; other ranks share the general one.
  static ChatSpecialEvent FactorySpecialEventForConquestCompletion(const Text& name, const Text& id,
                                                                   std::int32_t rankCompleted);
  static ChatSpecialEvent FactorySpecialEventForReplayShared(const Text& name, const Text& id,
                                                             std::string_view replayID);
  static ChatSpecialEvent FactorySpecialEventForArenaReplayShared(const Text& name, const Text& id,
                                                                  std::string_view opponent, std::string_view replayID,
                                                                  bool victory);
  // guilds
  static ChatSpecialEvent FactorySpecialEventForGemContribution(const Text& name, const Text& id);
  static ChatSpecialEvent FactorySpecialEventForGuildKickbackPurchase(const Text& name, const Text& id);
  static ChatSpecialEvent FactorySpecialEventForGuildConquestThreshold(const Text& name, const Text& id,
                                                                       std::int32_t stage);
  static ChatSpecialEvent FactorySpecialEventForGuildConquestMax(const Text& name, const Text& id,
                                                                 std::string_view guildName);
  // Here `name` and `id` belong to the member who was accepted, not to the player who accepted.
  static ChatSpecialEvent FactorySpecialEventForGuildMemberAccepted(const Text& name, const Text& id);
  static ChatSpecialEvent FactorySpecialEventForGuildLevel(const Text& name, const Text& id, std::string_view guildName,
                                                           std::int32_t level);
  // guild wars; territories are text keys
  static ChatSpecialEvent FactorySpecialEventForGuildWarTerritoryControlTaken(const Text& name, const Text& id,
                                                                              std::string_view territory,
                                                                              std::string_view previousGuild,
                                                                              std::string_view newGuild);
  // `boostID` becomes the end of a text key on the reader's side, so each boost needs its own text
  // there; an unknown one makes the reader throw.
  static ChatSpecialEvent FactorySpecialEventForGuildWarBoostPurchased(const Text& name, const Text& id,
                                                                       std::string_view boostID);
  // Readers translate `territory` and throw if they have no text for it, so pass the key and not a
  // translated name.
  static ChatSpecialEvent FactorySpecialEventForGuildWarFortificationPurchased(const Text& name, const Text& id,
                                                                               std::string_view territory);
  static ChatSpecialEvent FactorySpecialEventForGuildWarBountyPurchased(const Text& name, const Text& id,
                                                                        std::string_view territory);
  // co-op dungeons
  static ChatSpecialEvent FactorySpecialEventForMultiplayerInvite(const Text& name, const Text& leaderID,
                                                                  std::int32_t difficulty);
  // `name` and `id` are those of whoever came or went. For a partner who left, that is the partner
  // and not the local player.
  static ChatSpecialEvent FactorySpecialEventForMultiplayerChatroomStatus(const Text& name, const Text& id,
                                                                          bool entered);
  // In a guild's room this event also withdraws the sender's invitations, so it matters even where
  // `textKey` has no text. Such a key gives an empty text, not an error.
  static ChatSpecialEvent FactorySpecialEventForMultiplayerRoomStatus(const Text& name, const Text& id,
                                                                      std::int32_t players, std::string_view textKey);
  // `partner` is a name for display, "?" if there is no partner ID. `textKey` must be known to
  // readers, who throw otherwise.
  static ChatSpecialEvent FactorySpecialEventForCoopDungeonWin(const Text& name, const Text& leaderID,
                                                               std::string_view partner, std::int32_t floorWon,
                                                               std::string_view textKey);

  // --- for readers; they check data from other players and throw Error if it is invalid ---
  /// Accepts names and numbers.
  static SpecialEventType TypeOf(const JsonObject& data);
  /// Returns the text to show, with markup, or an empty text. `playerName` must be as typed.
  static std::string FormattedTextForSpecialEventOfType(SpecialEventType type, const std::string& playerName,
                                                        const JsonObject& data);
  // Throws for stars and levels that don't occur together in the game data and for more than 8
  // sockets. A socket whose jewel is not fully described stays in the list as an empty one.
  static std::shared_ptr<Equipment> EquipmentFromSpecialEventData(const JsonObject& data);
  /// Creates the hero as described by the event, without its level and equipment.
  static std::shared_ptr<Character> CharacterFromSpecialEventData(const JsonObject& data);
  // Puts the number before the localized star text. It doesn't check the range, so 0 is shown as a
  // number too.
  static std::string GetStarsCountStringForStars(std::int32_t stars);
};

}  // namespace corvane
