#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "foundation/DateTime.h"

namespace corvane {

class JsonObject;

/// What the platform service decided for this player and this build of the client. Its fields, and those of its object
/// "clientvars", are called as here, or else by the name that stands behind. What a refused launch lacks keeps its
/// default.
class GameLaunchData {
 public:
  /// Throws KeyError or FormatError, naming the field, when the reply lacks what it must have or a value is of a wrong
  /// kind.
  explicit GameLaunchData(const JsonObject& reply);

  bool Success = true;
  std::string ErrorCode;  // of a refused launch: maintenance, banned, unsupportedClientVersion, geoblocked
  std::int32_t BanSecondsRemaining = 0;  // time_left
  std::int32_t TestBucket = 0;           // playerSampleBucket

  // --- the player ---
  std::string KesplayerGukey;     // playerGukey
  std::string PlayerAccessToken;  // a secret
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
  std::string ChatPassword;       // a secret
  std::string ChatResource;
  /// Of the keys chatGlobal, chatGuild, chatWars and chatTown; empty for others, which are reported.
  std::string GetChatDomainForKey(std::string_view key) const;
  /// How many regional channels a locale has.
  std::int32_t GetAvailableChatChannelsForRegionValue(std::string_view locale) const;

  // --- content of this build ---
  std::string CDNUrl;                  // assetPath
  std::string ManifestVersionString;   // "7:manifestVersion" for build 7
  std::int32_t CacheResetVersion = 0;  // and so on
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
  std::string androidAppId;  // googlePlayAppStoreId: the game's page in the store

  // --- replays ---
  std::string ReplayUploadURL;
  std::string ReplayDownloadURL;
  bool ReplaySharingEnabled = true;
  bool GuildWarReplaySharingEnabled = false;  // true when not given, but only where replays are shared at all

  // --- features and tunables ---
  std::string LoginFailureMessage;  // "loginFailureMessage:en_us" for that language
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
