#pragma once

#include <functional>
#include <map>
#include <optional>
#include <span>

#include "account/AccountBalances.h"
#include "account/AccountLevels.h"
#include "account/AccountRequests.h"
#include "account/FeatureManager.h"
#include "account/InventoryData.h"
#include "account/OwnedItems.h"
#include "engine/Routine.h"
#include "foundation/Errors.h"
#include "foundation/TypeName.h"
#include "net/TapShieldType.h"
#include "session/Session.h"

namespace corvane {

class LeaderboardDataSource;
class QxEvents_EventsUpdateMessage;
class QxGuild;
class QxGuildRequest;
class QxItem_AddMessage;
enum class QxPVP_TeamType : std::uint8_t;
struct PlayerGuild;

/// The player's account as the server has it. It is made by a full login, outlives lost connections and ends with the
/// next full login or a forced logout. Everybody reaches it by `LocalPlayer()`.
class ClientAccountData final : public OwnedItems, public AccountBalances, public Tracked {
 public:
  /// Name or experience have changed.
  struct Updated : EventManagerEvent {};

  /// The features hear of logins in the order given.
  explicit ClientAccountData(const QxGukey& playerID, std::span<const FeatureManager::Maker> features = {});
  ~ClientAccountData();

  // --- for the login ---
  /// Takes over what the login has gathered, spread over some frames. `onStep` hears the name of each step.
  engine::Routine Init(LoginAccountData login, std::function<void(std::string_view step)> onStep = nullptr);
  /// From the first to the second the account follows what the server tells. Both can run more than once.
  void LocalPlayerDidLogin();
  void LocalPlayerDidLogout();
  /// Ends what still runs for it; nobody uses it any more.
  void ShutdownLocalPlayer();

  // --- features ---
  /// Throws NullError, naming it, when the account has no such manager.
  template <class Manager>
  Manager& Get() const {
    if (Manager* manager = Find<Manager>()) return *manager;
    throw NullError("The account has no " + ClassName(typeid(Manager)));
  }
  /// The same, but null.
  template <class Manager>
  Manager* Find() const {
    return static_cast<Manager*>(FindFeature(typeid(Manager)));
  }

  // --- who the player is ---
  const QxGukey& KesplayerGukey() const { return playerID_; }
  const std::string& AccountName() const { return accountName_; }
  std::string AccountEmblemID;
  std::int32_t newPlayerCalendarVersion = 1;
  std::vector<std::string> testGroups;
  bool HasQAPermissions = false;
  bool HasDeveloperPermissons = false;
  DateTime PreviousLastSessionStartDate;
  DateTime FirstLoadCompleteDate;  ///< in 1970 or before: not yet
  bool AutoDeselectAfterEvolution;

  // --- levels ---
  std::int32_t AccountXP() const { return accountXP_; }
  std::int32_t AccountVIPXP() const { return accountVIPXP_; }
  std::int64_t CorvaneRaidVIPXP() const { return currency.getCurrency("corvane_raid_vip_points"); }
  std::int32_t AccountLevel() const { return level_.Level(accountXP_); }
  std::int32_t AccountVIPLevel() const { return vipLevel_.Level(accountVIPXP_); }
  std::int32_t CorvaneRaidVIPLevel() const { return raidVIPLevel_.Level(CorvaneRaidVIPXP()); }
  std::int32_t RemainingXPToNextLevel() const;
  float PercentTowardsNextAccountLevel() const { return level_.PercentTowardsNextLevel(accountXP_); }
  float PercentTowardsNextVIPLevel() const { return vipLevel_.PercentTowardsNextLevel(accountVIPXP_); }
  float PercentTowardsNextCorvaneRaidVIPLevel() const {
    return raidVIPLevel_.PercentTowardsNextLevel(CorvaneRaidVIPXP());
  }

  // --- room, and who is busy ---
  const InventoryData& GetInventoryData() const { return inventoryData_; }
  /// Of heroes and airships; several times when it is busy in several ways.
  std::vector<QxGukey> getOccupiedItemIDsByContext(BusyContext context) const;
  std::vector<QxGukey> getOccupiedItemIDs() const { return getOccupiedItemIDsByContext(BusyContext::Any); }
  bool IsItemWithIDBusyInContext(const QxGukey& id, BusyContext context) const;
  /// Empty when all are busy.
  QxGukey firstAvailableAirshipID(BusyContext context) const;
  std::int32_t getAirshipsBusyByContext(BusyContext context) const;

  // --- teams in use ---
  std::vector<QxGukey> lastTeamUsed;
  const Heroes& getHeroesForPVPTeam(QxPVP_TeamType type) const;
  void setHeroesForPVPTeam(QxPVP_TeamType type, Heroes heroes);

  // --- guild ---
  bool HasGuild() const { return guild_ != nullptr; }
  /// Null without a guild. Screens may change it after a successful edit; it is replaced whenever the server tells.
  PlayerGuild* guildData() const { return guild_.get(); }
  const std::string& guildGrade() const { return guildGrade_; }  ///< the player's own: the name of a QxGuild_Grade
  const std::string& guildLeaderGukey() const { return guildLeaderGukey_; }  ///< the owner's key as text
  bool HasGuildOfficerPriviledges() const;
  void setGuildData(std::optional<QxGuild> guild);
  /// The player has left, or the guild is no more.
  void removeGuildData();
  /// Asks the server. Calls back in any case, and says whether it answered.
  void reloadGuildInformation(std::function<void(bool success)> callback = nullptr);
  void OnGuildOwnerChanged(std::string_view newOwner);
  /// Players who ask to join; null when the server refuses to say.
  using GuildRequestsCallback = std::function<void(bool success, const std::vector<QxGuildRequest>* requests)>;
  void GetGuildRequests(GuildRequestsCallback callback, TapShieldType shield);
  std::int32_t GetNumGuildRequests() const { return static_cast<std::int32_t>(guildRequests_.size()); }
  void RemoveGuildRequest(std::string_view playerID);

  // --- friends and members of the guild ---
  using Summaries = std::vector<QxAccount_PlayerSummary>;
  const Summaries& friendSummaries() const { return friendSummaries_; }  ///< the player comes last
  const Summaries& guildmateSummaries() const { return guildmateSummaries_; }
  const Summaries& friendAndGuildmateSummaries() const { return friendAndGuildmateSummaries_; }  ///< by name

  /// The one for everybody, made when it is first asked for. The period before this one has the offset -1.
  LeaderboardDataSource& getLeaderboardData(const std::string& leaderboardID, std::int32_t periodOffset = 0);

  // --- events ---
  const std::vector<std::string>& GetActiveEventIDs() const { return activeEventIDs_; }
  const std::vector<std::string>& GetNextEventIDs() const { return nextEventIDs_; }
  const std::string& GetNextEventID() const { return nextEventID_; }
  void LoadEventsInformation(std::function<void(bool success)> callback = nullptr);
  void DEBUG_PrintEvents() const;

  // --- the hero collection: all that the player ever had, by their names ---
  /// Names between commas, with one before the first and behind the last.
  const std::string& getHeroCollection() const { return heroCollection_; }
  bool isHeroInCollection(std::string_view xmlName) const;
  bool isHeroUnseen(std::string_view xmlName) const;
  void addHeroToCollection(std::string_view xmlName, bool addToUnseenCollectionToo);
  /// A new hero: also unseen, unless the player had one before.
  void addPossibleHeroToCollection(std::string_view xmlName);
  void SetHeroSeen(const std::string& xmlName);
  void SyncHeroCollectionInfo(std::function<void(bool success)> callback = nullptr);
  void SearchForNewHeroCollectionHeroes(std::function<void(bool success, std::int32_t newHeroes)> callback = nullptr);

  // --- what is loaded when it is needed ---
  /// The equipment of these heroes. Calls back in any case.
  void LoadCharacterEquipment(const std::vector<QxGukey>& heroIDs, std::function<void()> callback = nullptr);
  /// The heroes in reserve. Calls back in any case.
  void forceReserveBarracksLoaded(std::function<void()> callback);
  void LoadInventoryInformation();

  /// Shows the new name at once, and afterwards the one that the server says.
  void RequestToUpdatePlayerName(const std::string& newPlayerName, AccountCallback callback);

 private:
  FeatureManager* FindFeature(const std::type_info& type) const;
  void SetAccountXP(std::int32_t xp);
  void SetProfile(const LoginAccountData& login);
  void AddTeams(const LoginAccountData& login);
  void ListenToServer();
  void ListenForGuild();
  void OnItemAdded(const QxItem_AddMessage& message);
  void OnHeroAdded(QxItem_HeroItem record);
  void OnEvents(const QxEvents_EventsUpdateMessage& message);
  void OnGuildXP(std::int32_t xp);
  void OnGuildGradeChanged();
  void OnGuildLevelUp();
  void refillFriendsAndGuildmates();
  engine::Routine LoadEquipmentOf(std::vector<QxGukey> heroIDs, std::function<void()> callback);
  engine::Routine LoadReserve(std::function<void()> callback);

  const QxGukey playerID_;
  std::string accountName_ = "Unnamed_Player";
  std::int32_t accountXP_ = 0;
  std::int32_t accountVIPXP_ = 0;
  LevelOnTrack level_{LevelTrack::Kind::Account};
  LevelOnTrack vipLevel_{LevelTrack::Kind::VIP};
  LevelOnTrack raidVIPLevel_{LevelTrack::Kind::CorvaneRaidVIP};
  InventoryData inventoryData_{*this};
  std::map<QxPVP_TeamType, Heroes> pvpTeams_;

  std::unique_ptr<PlayerGuild> guild_;
  std::string guildGrade_;
  std::string guildLeaderGukey_;
  std::map<std::string, QxGuildRequest, std::less<>> guildRequests_;  // by player
  Summaries friendSummaries_, guildmateSummaries_, friendAndGuildmateSummaries_;
  std::map<std::pair<std::string, std::int32_t>, std::unique_ptr<LeaderboardDataSource>> leaderboards_;

  std::vector<std::string> activeEventIDs_, nextEventIDs_;
  std::string nextEventID_;

  std::string heroCollection_, unseenHeroes_;
  bool reserveBarracksLoaded_ = false;

  std::vector<std::unique_ptr<FeatureManager>> features_;
  std::vector<Subscription> whileLoggedIn_;
};

/// Throws NullError when nobody is logged in.
inline ClientAccountData& LocalPlayer() { return Session::Current().LocalPlayer(); }

}  // namespace corvane
