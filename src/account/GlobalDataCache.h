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
class QxAccount_PlayerSummary;
class QxGuild;
class QxGuild_Summary;
class QxItem_PlatformHeroItem;
class QxPVP_PlayerFullTeam;

/// What the client has fetched of other players and guilds, for all screens together. It answers from memory when it
/// can. Players and guilds are named by their keys as text; results stand in the order asked for, null for whom the
/// server does not know, and hold during the callback only. Emptied with every full login and forced logout.
class GlobalDataCache {
 public:
  // --- players ---
  using PlayerSummaryCallback =
      std::function<void(bool success, const std::vector<const QxAccount_PlayerSummary*>& results)>;
  /// Without a shield, what is asked for within a few frames goes to the server as one request.
  static void getPlayerData(const std::vector<std::string>& playerIDs, PlayerSummaryCallback callback,
                            TapShieldType shield, bool forceRefresh = false);
  /// What is known already, or null.
  static const QxAccount_PlayerSummary* getPlayerData(std::string_view playerID);
  static std::vector<const QxAccount_PlayerSummary*> GetCachedPlayerSummaries(
      const std::vector<std::string>& playerIDs);
  static void addPlayerSummary(QxAccount_PlayerSummary summary);
  static void removePlayerSummary(std::string_view playerID);

  // --- guilds ---
  using GuildSummaryCallback = std::function<void(bool success, const std::vector<const QxGuild_Summary*>& results)>;
  /// Who asks for a guild that is being fetched shares the answer.
  static void getGuildData(const std::vector<std::string>& guildIDs, GuildSummaryCallback callback,
                           TapShieldType shield);
  static const QxGuild_Summary* getGuildData(std::string_view guildID);
  static void addGuildSummary(QxGuild_Summary summary);

  // --- the teams with which players defend in friendly duels ---
  using PlayerDuelingTeamCallback =
      std::function<void(bool success, const std::vector<const QxPVP_PlayerFullTeam*>& results)>;
  static void getPlayerDuelingTeamData(const std::vector<std::string>& playerIDs, PlayerDuelingTeamCallback callback,
                                       TapShieldType shield);
  /// So that it is fetched again.
  static void clearDuelingTeamCacheForPlayer(std::string_view playerID);

  // --- heroes ---
  /// The player's own in the barracks, or another's that was kept here; null when there is none.
  static std::shared_ptr<Character> getCharacterForKey(const QxGukey& heroID);
  static void addCharacterData(std::shared_ptr<Character> hero);
  /// Another player's hero, ready to be shown or to fight. Null for a record that is none. It is not kept here.
  static std::shared_ptr<Character> characterFromPlatformItem(const QxItem_PlatformHeroItem& item, bool changeGukey);
  /// Asks for somebody's hero as it is now. Null when there is no answer, or no such hero. It is not kept here either.
  static void requestCharacter(const QxGukey& owner, const QxGukey& heroID, TapShieldType shield,
                               std::function<void(std::shared_ptr<Character> hero)> callback);
  /// The same for lists, which ask again and again: kept here for as long as the record stays as it is.
  static std::shared_ptr<Character> CharacterOf(const QxItem_PlatformHeroItem& item);

  static void ClearCache();
};

}  // namespace corvane
