#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "foundation/DateTime.h"

namespace corvane {

class JsonObject;

/// The platform service's reply to a launch request, for this player and build. Members of the reply and of its
/// "clientvars" have the names of the fields, or the name in the comment. A refused launch leaves missing fields at
/// their default.
class GameLaunchData {
 public:
  /// Throws KeyError or FormatError with the field's name if a required value is missing or has the wrong type.
  explicit GameLaunchData(const JsonObject& reply);

  bool Success = true;
  std::string ErrorCode;  // only if the launch was refused: maintenance, banned, unsupportedClientVersion or geoblocked
  std::int32_t BanSecondsRemaining = 0;  // time_left
  std::int32_t TestBucket = 0;           // playerSampleBucket

  // --- the player ---
  std::string KesplayerGukey;     // playerGukey
  std::string PlayerAccessToken;  // secret
  std::string RegisteredEmail;
  DateTime RegistrationDate;  // playerDateCreated
  std::string GeoipAddr = "n/a";
  std::string CountryCode = "n/a";  // country
  std::string Isp = "n/a";

  // --- the game server ---
  std::string GameServerAddress;  // gameServerHost
  std::int32_t GameServerPort = 0;
  bool EnetEnabled = false;
  bool TcpNoDelay = true;

  // --- the chat server ---
  std::string ChatServerAddress;  // chatHost
  std::string ChatLogin;          // chatUsername
  std::string ChatPassword;       // secret
  std::string ChatResource;
  /// Accepts chatGlobal, chatGuild, chatWars and chatTown. Reports other keys and returns an empty text.
  std::string GetChatDomainForKey(std::string_view key) const;
  /// Returns the number of regional chat channels of a locale.
  std::int32_t GetAvailableChatChannelsForRegionValue(std::string_view locale) const;

  // --- content, by build number ---
  std::string CDNUrl;                  // assetPath
  std::string ManifestVersionString;   // "7:manifestVersion" for build 7
  std::int32_t CacheResetVersion = 0;  // same form
  std::int32_t AssetBundleVersion = 0;
  std::int32_t MinimumFullDownloadingRequestLevel = 1000;

  // --- pages on the web ---
  std::string SupportURL;
  std::string ForumURL;
  std::string RedditURL;
  std::string TwitchURL;
  std::string TwitterURL;
  std::string FacebookURL;
  std::string YoutubeURL;
  std::string GoFundMeURL;
  std::string androidAppId;  // googlePlayAppStoreId, the game's page in the store

  // --- replays ---
  std::string ReplayUploadURL;
  std::string ReplayDownloadURL;
  bool ReplaySharingEnabled = true;
  bool GuildWarReplaySharingEnabled = false;  // defaults to true if ReplaySharingEnabled is set

  // --- features and tunables ---
  std::string LoginFailureMessage;  // "loginFailureMessage:en_us" for a single language
  std::string DovrinTrackerURL;
  bool AccountRegistryEnabled = false;
  bool AllowFriendGifting = false;
  bool AsyncCoopEnabled = false;
  bool AsyncCoopMaintenance = false;
  bool SyncCoopMaintenance = false;
  bool DebugCoopAlwaysOn = false;  // coopAlwaysOn
  bool DisableCorvaneRaidRegion = false;
  bool DisableLowMemoryCacheWipe = false;
  bool DisableRebuildVouchersOnClaim = false;
  bool FPSLoggingEnabled = false;  // fpsLoggingFeatureEnabled
  bool GuildWarBoostsEnabled = false;
  bool HeroVaultEnabled = false;
  bool HeroVaultHeroAvatarEnabled = true;
  bool ShowHeroIslandHeroes = true;
  bool UseCachedCharacterStats = false;
  bool ValidateCachedCharacterStats = false;
  bool UseHPUpdateSeqNums = true;
  bool VerbosePurchaseLoggingEnabled = false;  // verboseIAPLogging
  bool BattleshipsEnabled = false;             // airshipsFeatureEnabled
  bool CrownsEnabled = false;
  bool IsDirectGuildChatEnabled = false;  // directGuildChatEnabled
  bool LoadScreensAsync = false;
  float TrackPowerScoreThreshold = 1;
  std::int32_t ArenaRaidLimit = 3;
  std::int32_t CDNContentSizeMB = -1;
  std::int32_t CorvaneRaidMemberMessageThreshold = 5;
  std::int32_t GIFResolution = 480;
  std::int32_t PerformancePingDelay = 5;
  std::int32_t PerformancePingSampleCount = 11;
  std::int32_t SlowRequestLogTimeMS = 800;

 private:
  void ReadPlayer(const JsonObject& reply);
  void ReadServers(const JsonObject& reply);
  void ReadVariables(const JsonObject& variables);
  void ReadVariablesOfSuccess(const JsonObject& variables);

  std::map<std::string, std::string, std::less<>> chatDomains_;
  std::map<std::string, std::int32_t, std::less<>> chatChannelCounts_;
};

}  // namespace corvane
