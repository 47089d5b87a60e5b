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
#include "session/Session.h"

namespace corvane {

class LeaderboardDataSource;
class QxItem_AddMessage;
enum class QxPVP_TeamType : std::uint8_t;

/// The player's account as known from the server. Created by a full login, it survives lost connections and is replaced
/// by the next full login or removed by a forced logout. Access it with `LocalPlayer()`.
class ClientAccountData final : public OwnedItems, public AccountBalances, public Tracked {
 public:
  /// Fired when name or experience have changed.
  struct Updated : EventManagerEvent {};

  /// Creates its own managers for guild, events and hero collection first, then those of the features in this order.
  explicit ClientAccountData(const QxGukey& playerID, std::span<const FeatureManager::Maker> features = {});
  ~ClientAccountData();

  // --- login ---
  /// Takes the data of the login over several frames. `onStep` receives the name of each step.
  engine::Routine Init(LoginAccountData login, std::function<void(std::string_view step)> onStep = nullptr);
  /// The account follows server messages between these calls. Both can be called repeatedly.
  void LocalPlayerDidLogin();
  void LocalPlayerDidLogout();
  /// Stops everything that runs for the account before it is destroyed.
  void ShutdownLocalPlayer();

  // --- features ---
  /// Throws NullError with the class name if the account has no such manager.
  template <class Manager>
  Manager& Get() const {
    if (Manager* manager = Find<Manager>()) return *manager;
    throw NullError("The account has no " + ClassName(typeid(Manager)));
  }
  /// Returns null if the account has no such manager.
  template <class Manager>
  Manager* Find() const {
    return static_cast<Manager*>(FindFeature(typeid(Manager)));
  }

  // --- identity ---
  const QxGukey& KesplayerGukey() const { return playerID_; }
  const std::string& AccountName() const { return accountName_; }
  std::string AccountEmblemID;
  std::int32_t newPlayerCalendarVersion = 1;
  std::vector<std::string> testGroups;
  bool HasQAPermissions = false;
  bool HasDeveloperPermissons = false;
  DateTime PreviousLastSessionStartDate;
  DateTime FirstLoadCompleteDate;  ///< in 1970 or earlier if loading was never completed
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

  // --- storage and busy items ---
  const InventoryData& GetInventoryData() const { return inventoryData_; }
  /// Returns heroes and airships. An item that is busy for several reasons is included several times.
  std::vector<QxGukey> getOccupiedItemIDsByContext(BusyContext context) const;
  std::vector<QxGukey> getOccupiedItemIDs() const { return getOccupiedItemIDsByContext(BusyContext::Any); }
  bool IsItemWithIDBusyInContext(const QxGukey& id, BusyContext context) const;
  /// Returns an empty key if all airships are busy.
  QxGukey firstAvailableAirshipID(BusyContext context) const;
  std::int32_t getAirshipsBusyByContext(BusyContext context) const;

  // --- current teams ---
  std::vector<QxGukey> lastTeamUsed;
  const Heroes& getHeroesForPVPTeam(QxPVP_TeamType type) const;
  void setHeroesForPVPTeam(QxPVP_TeamType type, Heroes heroes);

  /// Adds the player's friends, which a feature provides.
  void AddFriends(std::vector<QxAccount_PlayerSummary>& friends) const;
  /// Returns the shared data source of a leaderboard, created on first use. An offset of -1 is the previous period.
  LeaderboardDataSource& getLeaderboardData(const std::string& leaderboardID, std::int32_t periodOffset = 0);

  // --- data loaded on demand ---
  /// Loads the equipment of these heroes. Always calls back.
  void LoadCharacterEquipment(const std::vector<QxGukey>& heroIDs, std::function<void()> callback = nullptr);
  /// Loads the heroes in reserve. Always calls back.
  void forceReserveBarracksLoaded(std::function<void()> callback);
  void LoadInventoryInformation();

  /// Shows the new name immediately, then the name that the server returns.
  void RequestToUpdatePlayerName(const std::string& newPlayerName, AccountCallback callback);

 private:
  FeatureManager* FindFeature(const std::type_info& type) const;
  void SetAccountXP(std::int32_t xp);
  void SetProfile(const LoginAccountData& login);
  void AddTeams(const LoginAccountData& login);
  void ListenToServer();
  void OnItemAdded(const QxItem_AddMessage& message);
  void OnHeroAdded(QxItem_HeroItem record);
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

  std::map<std::pair<std::string, std::int32_t>, std::unique_ptr<LeaderboardDataSource>> leaderboards_;

  bool reserveBarracksLoaded_ = false;

  std::vector<std::unique_ptr<FeatureManager>> features_;
  std::vector<Subscription> whileLoggedIn_;
};

/// Throws NullError if nobody is logged in.
inline ClientAccountData& LocalPlayer() { return Session::Current().LocalPlayer(); }

}  // namespace corvane
