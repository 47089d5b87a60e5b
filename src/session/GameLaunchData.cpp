#include "session/GameLaunchData.h"

#include "engine/device/Device.h"
#include "foundation/Json.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TimeTools.h"
#include "session/BuildConfig.h"

namespace corvane {
namespace {

/// Reads members into fields. Fields without a member keep their default.
struct Reader {
  const JsonObject& from;
  template <class T>
  void operator()(std::string_view name, T& field) const {
    field = from.Get<T>(name, std::move(field));
  }
  /// Reads values that the server sends as typed by people. Invalid ones keep the default, invalid flags become false.
  template <class T>
  void Leniently(std::string_view name, T& field) const {
    field = from.GetOr<T>(name, std::move(field));
  }
};

}  // namespace

GameLaunchData::GameLaunchData(const JsonObject& reply) {
  const Reader read{reply};
  const JsonObject& variables = reply.GetObject("clientvars");
  read("success", Success);
  read("time_left", BanSecondsRemaining);
  read("playerSampleBucket", TestBucket);
  read("assetPath", CDNUrl);
  ReadVariables(variables);
  if (Success) {
    ReadPlayer(reply);
    ReadServers(reply);
    ReadVariablesOfSuccess(variables);
    return;
  }
  ErrorCode = reply.Get<std::string>("errorCode", "n/a");
  Logger::Warning("GameLaunch failure: " + ErrorCode, Logger::LocalAndRemote,
                  {{"debugText", reply.Get<std::string>("debugText", "n/a")}, {"errorCode", ErrorCode}});
}

void GameLaunchData::ReadPlayer(const JsonObject& reply) {
  const Reader read{reply};
  KesplayerGukey = reply.Get<std::string>("playerGukey");
  PlayerAccessToken = reply.Get<std::string>("playerAccessToken");
  read("registeredEmail", RegisteredEmail);
  RegistrationDate = TimeTools::JavaMillisecondsToDateTime(reply.Get<std::int64_t>("playerDateCreated", 0));
  read("geoipAddr", GeoipAddr);
  read("country", CountryCode);
  read("isp", Isp);
}

void GameLaunchData::ReadServers(const JsonObject& reply) {
  GameServerAddress = BuildConfig::GetStrConfigValue("FORCE_SERVER_IP");
  GameServerPort = BuildConfig::GetIntConfigValue("FORCE_SERVER_PORT");
  if (GameServerAddress.empty()) {
    GameServerAddress = reply.Get<std::string>("gameServerHost");
    GameServerPort = reply.Get<std::int32_t>("gameServerPort");
  }
  ChatServerAddress = reply.Get<std::string>("chatHost");
  ChatLogin = reply.Get<std::string>("chatUsername");
  ChatPassword = reply.Get<std::string>("chatPassword");
  ChatResource = reply.Get<std::string>("chatResource");
  for (const char* key : {"chatGlobal", "chatGuild", "chatTown"}) chatDomains_[key] = reply.Get<std::string>(key);
  chatDomains_["chatWars"] = reply.Get("chatWars", chatDomains_["chatGlobal"]);
}

void GameLaunchData::ReadVariables(const JsonObject& variables) {
  const Reader read{variables};
  SupportURL = BuildConfig::GetStrConfigValue("SUPPORT_URL");
  read("supportUrl", SupportURL);
  read("forumUrl", ForumURL);
  read("redditUrl", RedditURL);
  read("twitchUrl", TwitchURL);
  read("twitterUrl", TwitterURL);
  read("facebookUrl", FacebookURL);
  read("youtubeUrl", YoutubeURL);
  read("gofundmeUrl", GoFundMeURL);
  read("googlePlayAppStoreId", androidAppId);
  DovrinTrackerURL = BuildConfig::GetStrConfigValue("DOVRIN_TRACKER_URL");
  read("dovrinTrackerURL", DovrinTrackerURL);

  read("accountRegistryEnabled", AccountRegistryEnabled);
  read("GuildWarBoostsEnabled", GuildWarBoostsEnabled);
  read("performancePingSampleCount", PerformancePingSampleCount);
  read("performancePingDelay", PerformancePingDelay);
  read("arenaRaidLimit", ArenaRaidLimit);
  read("UseCachedCharacterStats", UseCachedCharacterStats);
  read("ValidateCachedCharacterStats", ValidateCachedCharacterStats);
  read("UseHPUpdateSeqNums", UseHPUpdateSeqNums);
  read("MinimumFullDownloadingRequestLevel", MinimumFullDownloadingRequestLevel);
  read("cdnContentSizeMB", CDNContentSizeMB);

  // One reply contains the values of several builds.
  const std::string& build = engine::Device::Current().buildNumber;
  ManifestVersionString = build;
  read(build + ":manifestVersion", ManifestVersionString);
  read(build + ":cacheResetVersion", CacheResetVersion);
  read(build + ":assetBundleVersion", AssetBundleVersion);

  const auto& texts = Services::Get<LocalizationService>();
  for (const LocaleInfo& info : texts.GetAvailableLocales())
    if (const JsonValue* count = variables.Find("chatChannelCount:" + info.locale))
      chatChannelCounts_[info.locale] = count->To<std::int32_t>("chatChannelCount");
  read("loginFailureMessage:" + texts.GetCurrentLocale(), LoginFailureMessage);
  LoginFailureMessage = WithLineFeeds(LoginFailureMessage);
}

void GameLaunchData::ReadVariablesOfSuccess(const JsonObject& variables) {
  const Reader read{variables};
  read("enetEnabled", EnetEnabled);
  read("loadScreensAsync", LoadScreensAsync);
  read("replayUploadURL", ReplayUploadURL);
  read("replayDownloadURL", ReplayDownloadURL);
  read("replaySharingEnabled", ReplaySharingEnabled);
  if (ReplaySharingEnabled) GuildWarReplaySharingEnabled = variables.Get("guildWarReplaySharingEnabled", true);
  read("directGuildChatEnabled", IsDirectGuildChatEnabled);
  read("crownsEnabled", CrownsEnabled);
  read("verboseIAPLogging", VerbosePurchaseLoggingEnabled);
  read("GIFResolution", GIFResolution);
  read("allowFriendGifting", AllowFriendGifting);
  read("airshipsFeatureEnabled", BattleshipsEnabled);
  read("heroVaultEnabled", HeroVaultEnabled);
  read("HeroVaultHeroAvatarEnabled", HeroVaultHeroAvatarEnabled);
  read("disableRebuildVouchersOnClaim", DisableRebuildVouchersOnClaim);
  read("TrackPowerScoreThreshold", TrackPowerScoreThreshold);
  read("fpsLoggingFeatureEnabled", FPSLoggingEnabled);
  read("asyncCoopEnabled", AsyncCoopEnabled);
  read("syncCoopMaintenance", SyncCoopMaintenance);
  read("asyncCoopMaintenance", AsyncCoopMaintenance);
  read("SlowRequestLogTimeMS", SlowRequestLogTimeMS);

  read.Leniently("disableCorvaneRaidRegion", DisableCorvaneRaidRegion);
  read.Leniently("TcpNoDelay", TcpNoDelay);
  read.Leniently("ShowHeroIslandHeroes", ShowHeroIslandHeroes);
  read.Leniently("coopAlwaysOn", DebugCoopAlwaysOn);
  read.Leniently("DisableLowMemoryCacheWipe", DisableLowMemoryCacheWipe);
  read.Leniently("CorvaneRaidMemberMessageThreshold", CorvaneRaidMemberMessageThreshold);
}

std::string GameLaunchData::GetChatDomainForKey(std::string_view key) const {
  const auto domain = chatDomains_.find(key);
  if (domain != chatDomains_.end()) return domain->second;
  Logger::Warning("No Chat Domain Found for Key: " + std::string(key), Logger::LocalAndRemote);
  return {};
}

std::int32_t GameLaunchData::GetAvailableChatChannelsForRegionValue(std::string_view locale) const {
  const auto count = chatChannelCounts_.find(locale);
  return count == chatChannelCounts_.end() ? 0 : count->second;
}

}  // namespace corvane
