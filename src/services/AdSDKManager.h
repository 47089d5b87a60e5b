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

/// Reports logins, milestones, guilds, levels and purchases to the publisher's tracking service. Receives most of them
/// through events.
class AdSDKManager final : public IService, public Tracked {
 public:
  /// Takes the address of a service that returns the public IP address. Without it the address is unknown.
  explicit AdSDKManager(const std::string& addressService);
  static AdSDKManager& Instance() { return Services::Get<AdSDKManager>(); }

  // --- login ---
  QxLogin_ClientInfo CurrentSessionClientInfo;            ///< data of this device for the current login
  std::vector<QxLogin_ClientInfo> LastSessionClientInfo;  ///< data of the previous login; only the first entry is used

  // --- store ---
  void TrackInitiateCheckoutEvent() { Update(TrackerUserUpdateReason::FirstOpeningWindowBank); }
  void OnTransactionHistoryLoaded(const std::vector<QxInAppPurchases_TransactionHistory>& history);
  void TrackRevenueEvent(const std::string& currency, float revenue, const std::string& transactionID,
                         std::int64_t dateCreatedMsTs);

 private:
  void ListenToServer();
  void TrackSignedInEvent();
  void TrackAccountLevelEvent(std::int32_t accountLevel);
  void Update(TrackerUserUpdateReason reason);
  /// Reports an error and returns nothing if there was no launch.
  std::optional<TrackerClient> Tracker() const;

  std::string clientIP_ = "n/a";
  std::optional<TrackerUserDto> dovrinUser_;
  std::vector<TrackerDepositDto> dovrinDeposits_;  // newest first
  std::vector<Subscription> subscriptions_, whileLoggedIn_;
};

}  // namespace corvane
