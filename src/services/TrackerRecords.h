/*
 * Defines the records that TrackerClient sends and how each one writes itself. ToJson passes every
 * member to the writer under a short key, and records that contain others, such as a user within a
 * sign-in, hand them over as members. The keys form the contract with the service, so a member can
 * be renamed freely but its key can't. A key has meaning only within its record: "d" is the time
 * of a deposit, but the list of deposits in a report.
 */
#pragma once

#include "services/SimpleJsonWriter.h"

namespace corvane {

// The records of the publisher's tracking service. Optional fields can be absent.

enum class TrackerPlatformId : std::int32_t { Unknown, Web, iOS, Android, Amazon, Desktop };

/// The reason for another report about a user.
enum class TrackerUserUpdateReason : std::int32_t {
  None = 0,
  Deposit = 2,
  // The entries below count on from 5, so Registration is 7 and Level40 is 32. An entry inserted
  // between them would renumber all that follow; add new ones at the end.
  BasicWizardCompleted = 5,
  PortalDemoUserRegistered,
  Registration,
  Entrance,
  DayOneRetention,
  StartNowQuestCompleted,
  Level5,
  EquipFirst3Days,
  TenMinGameplay,
  ArenaBattlesFirst3Days,
  JoinGuildFirst3Days,
  RiftBattleCountFirst3Days,
  GoldSpendFirst3Days,
  SessionCountFirst3Days,
  RegActionInviterAdded,
  BattleCountTotal,
  ThreeSessions,
  EndSession,
  FirstOpeningWindowBank,
  JoinedClan,
  SocketAnItem,
  Level10,
  AscendHero,
  TournamentBattle,
  SecondSignInOnRegDay,
  FiveBattlesInSession,
  TwentyFiveBattlesInSession,
  Level40,
};

// The numbers have gaps and are all explicit, so the order of the lines doesn't matter, but
// existing numbers must stay.
enum class TrackerDepositType : std::int32_t {
  VkontakteVotes = 0,
  FacebookCredits = 1,
  OdnoklassnikiOk = 4,
  MailRuMeiliki = 9,
  AppStoreDollars = 16,
  GooglePlayDollars = 17,
  TapJoyDollars = 18,
  FacebookUsd = 100,
  FacebookEur = 101,
  FacebookGbp = 102,
  FacebookRub = 103,
  AmazonUsd = 400,
};

struct ClientInfoDto {
  TrackerPlatformId PlatformId{};
  std::optional<std::string> PlatformVersion = {}, DeviceName = {}, UserAgent = {};
  void ToJson(SimpleJsonWriter& json) const {
    json("i", PlatformId)("v", PlatformVersion)("n", DeviceName)("ua", UserAgent);
  }
};

/// Data from a social network.
struct FbDeviceDto {
  std::optional<std::string> Os, Hardware;
  void ToJson(SimpleJsonWriter& json) const { json("os", Os)("hardware", Hardware); }
};

struct TrackerDepositDto {
  DateTime Time = {};
  // Value 0 is a real type here, VkontakteVotes, and not "unknown". Whoever fills a deposit must
  // therefore set the type.
  TrackerDepositType Type{};
  std::optional<std::string> CurrencyIsoCode = {};
  double Amount = 0, GoldAmount = 0;
  std::optional<std::string> TransactionId = {}, InternalId = {};
  void ToJson(SimpleJsonWriter& json) const {
    json("d", Time)("t", Type)("c", CurrencyIsoCode)("v", Amount)("g", GoldAmount);
    json("i", TransactionId)("ii", InternalId);
  }
};

struct TrackerUserDto {
  std::optional<std::string> Uid;
  // Members that aren't optional can't show that they were never set: they read as 0 or false. An
  // optional one, such as Level, keeps "unknown" apart from 0.
  std::int32_t App = 0, Net = 0, Cluster = 0;
  std::int64_t InGameId = 0;
  std::optional<std::string> SocialId, InviterSocialId;
  bool InvitedByLink = false, IsActiveSession = false;
  std::optional<DateTime> RegDate, LastVisitDate, LastVisitDatePrev;
  std::optional<std::string> LastVisitIp;
  std::optional<ClientInfoDto> ClientInfo, ClientInfoPrev;
  std::optional<std::string> FullName;
  std::optional<std::int32_t> Level, WizardStep;
  std::optional<std::int64_t> ClanId;
  std::optional<std::string> Locale, Email;
  std::optional<std::int32_t> CrystalBalance;
  std::optional<std::vector<FbDeviceDto>> Devices;
  // The outer optional can leave out the whole list, the inner one a single entry, for example 18
  // followed by no value.
  std::optional<std::vector<std::optional<std::int32_t>>> AgeRange;
  std::optional<std::string> Sex, ThirdPartyId, Browser, Os;
  void ToJson(SimpleJsonWriter& json) const {
    json("u", Uid)("a", App)("n", Net)("t", Cluster)("d", InGameId)("s", SocialId)("j", InviterSocialId);
    json("b", InvitedByLink)("ae", IsActiveSession)("r", RegDate)("v", LastVisitDate)("v2", LastVisitDatePrev);
    json("ip", LastVisitIp)("ci", ClientInfo)("pci", ClientInfoPrev)("f", FullName)("l", Level)("w", WizardStep);
    json("c", ClanId)("o", Locale)("m", Email)("gm", CrystalBalance)("de", Devices)("ar", AgeRange)("x", Sex);
    json("tpi", ThirdPartyId)("bn", Browser)("os", Os);
  }
};

struct TrackerUserSignedInDto {
  std::optional<TrackerUserDto> User;
  std::optional<std::vector<TrackerDepositDto>> Deposits;
  std::optional<std::string> UrlParams, LandingPageUrl, Referrer;
  void ToJson(SimpleJsonWriter& json) const {
    json("u", User)("d", Deposits)("l", UrlParams)("lp", LandingPageUrl)("r", Referrer);
  }
};

// Serves two reports, TrackUserUpdated and TrackUserDeposit, which differ in the method name sent
// along. Reason starts as None, so set it where the cause matters.
struct TrackerUserUpdatedDto {
  std::optional<TrackerUserDto> User = {};
  std::optional<std::vector<TrackerDepositDto>> Deposits = {};
  TrackerUserUpdateReason Reason{};
  void ToJson(SimpleJsonWriter& json) const { json("u", User)("d", Deposits)("r", Reason); }
};

// At the time of the report, CurrentUid is the id being replaced, hence its key "ou" beside "nu".
struct TrackerUserUidUpdatedDto {
  std::int32_t AppId = 0, NetId = 0;
  std::optional<std::string> CurrentUid, NewUid;
  void ToJson(SimpleJsonWriter& json) const { json("a", AppId)("n", NetId)("ou", CurrentUid)("nu", NewUid); }
};

}  // namespace corvane
