#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/QxGukey.h"
#include "net/TapShieldType.h"

namespace corvane {

class Character;
class ClientAccountData;
class QxAccount_PlayerSummary;
class QxGuild;
class QxGuild_Summary;
class QxItem_PlatformHeroItem;
class QxPVP_PlayerFullTeam;

/// Cached data of other players and guilds for all screens. Players and guilds are identified by their keys as text.
/// Results have the order of the request, with null for unknown ids, can be empty after a failure, and are only valid
/// during the callback. Cleared by every full login and forced logout.
class GlobalDataCache {
 public:
  // --- players ---
  using PlayerSummaryCallback =
      std::function<void(bool success, const std::vector<const QxAccount_PlayerSummary*>& results)>;
  /// Without a shield, the requests of a few frames are combined.
  static void getPlayerData(const std::vector<std::string>& playerIDs, PlayerSummaryCallback callback,
                            TapShieldType shield, bool forceRefresh = false);
  /// Returns cached data or null.
  static const QxAccount_PlayerSummary* getPlayerData(std::string_view playerID);
  static std::vector<const QxAccount_PlayerSummary*> GetCachedPlayerSummaries(
      const std::vector<std::string>& playerIDs);
  static void addPlayerSummary(QxAccount_PlayerSummary summary);
  static void removePlayerSummary(std::string_view playerID);
  /// Copies the player's name and emblem to the summary, which lists of players show.
  static void UpdateSummaryOf(const ClientAccountData& player);

  // --- guilds ---
  using GuildSummaryCallback = std::function<void(bool success, const std::vector<const QxGuild_Summary*>& results)>;
  /// Requests for a guild that is being loaded share the answer.
  static void getGuildData(const std::vector<std::string>& guildIDs, GuildSummaryCallback callback,
                           TapShieldType shield);
  static const QxGuild_Summary* getGuildData(std::string_view guildID);
  static void addGuildSummary(QxGuild_Summary summary);

  // --- defending teams in friendly duels ---
  using PlayerDuelingTeamCallback =
      std::function<void(bool success, const std::vector<const QxPVP_PlayerFullTeam*>& results)>;
  static void getPlayerDuelingTeamData(const std::vector<std::string>& playerIDs, PlayerDuelingTeamCallback callback,
                                       TapShieldType shield);
  /// Makes the next request load the team again.
  static void clearDuelingTeamCacheForPlayer(std::string_view playerID);

  // --- heroes ---
  /// Returns a hero from the player's barracks or a cached one, or null.
  static std::shared_ptr<Character> getCharacterForKey(const QxGukey& heroID);
  static void addCharacterData(std::shared_ptr<Character> hero);
  /// Creates another player's hero, ready for display and battle. Returns null for invalid records. Not cached.
  static std::shared_ptr<Character> characterFromPlatformItem(const QxItem_PlatformHeroItem& item, bool changeGukey);
  /// Loads the current state of a hero. Passes null if there is no answer or no such hero. Not cached.
  static void requestCharacter(const QxGukey& owner, const QxGukey& heroID, TapShieldType shield,
                               std::function<void(std::shared_ptr<Character> hero)> callback);
  /// For lists, which request the same heroes repeatedly. Cached while the record stays the same.
  static std::shared_ptr<Character> CharacterOf(const QxItem_PlatformHeroItem& item);

  static void ClearCache();
};

}  // namespace corvane
