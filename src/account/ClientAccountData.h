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

/// The player's account as the server has it. It is made by a full login, outlives lost connections and ends with the
/// next full login or a forced logout. Everybody reaches it by `LocalPlayer()`.
class ClientAccountData final : public OwnedItems, public AccountBalances, public Tracked {
 public:
  /// Name or experience have changed.
  struct Updated : EventManagerEvent {};

  /// It has a guild, events and a hero collection of its own; the features hear of logins behind them, in the order
  /// given.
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

  /// The friends, from whichever feature knows them.
  void AddFriends(std::vector<QxAccount_PlayerSummary>& friends) const;
  /// The one for everybody, made when it is first asked for. The period before this one has the offset -1.
  LeaderboardDataSource& getLeaderboardData(const std::string& leaderboardID, std::int32_t periodOffset = 0);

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

/// Throws NullError when nobody is logged in.
inline ClientAccountData& LocalPlayer() { return Session::Current().LocalPlayer(); }

}  // namespace corvane
