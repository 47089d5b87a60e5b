#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/EventManager.h"
#include "foundation/Services.h"
#include "foundation/Tracked.h"
#include "protocol/account.h"
#include "services/TrackerClient.h"

namespace corvane {

class QxInAppPurchases_TransactionHistory;

/// Tells the publisher's tracking how players fare: logins, milestones, guilds, levels and purchases. Most of it it
/// hears by itself.
class AdSDKManager final : public IService, public Tracked {
 public:
  /// Where a client learns its public address, which is a setting; it stays unknown without one.
  explicit AdSDKManager(const std::string& addressService);
  static AdSDKManager& Instance() { return Services::Get<AdSDKManager>(); }

  // --- for the login ---
  QxLogin_ClientInfo CurrentSessionClientInfo;            ///< what this login says of the device
  std::vector<QxLogin_ClientInfo> LastSessionClientInfo;  ///< and the one before; only the first counts

  // --- for the store ---
  void TrackInitiateCheckoutEvent() { Update(TrackerUserUpdateReason::FirstOpeningWindowBank); }
  void OnTransactionHistoryLoaded(const std::vector<QxInAppPurchases_TransactionHistory>& history);
  void TrackRevenueEvent(const std::string& currency, float revenue, const std::string& transactionID,
                         std::int64_t dateCreatedMsTs);

 private:
  void ListenToServer();
  void TrackSignedInEvent();
  void TrackAccountLevelEvent(std::int32_t accountLevel);
  void Update(TrackerUserUpdateReason reason);
  /// None, which is reported, before there was a launch.
  std::optional<TrackerClient> Tracker() const;

  std::string clientIP_ = "n/a";
  std::optional<TrackerUserDto> dovrinUser_;
  std::vector<TrackerDepositDto> dovrinDeposits_;  // the newest first
  std::vector<Subscription> subscriptions_, whileLoggedIn_;
};

}  // namespace corvane
