#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "account/FeatureManager.h"
#include "protocol/store.h"

namespace corvane {

/// Offers that the server shows to the player, either immediately or one by one in the outpost.
class ContextualOffers final : public FeatureManager {
 public:
  using ContextualOfferTriggeredCallback = std::function<void(const std::string& contextualOfferID)>;
  /// Called after the player has bought, declined or closed the offer.
  using OnHandleContextualOfferComplete = std::function<void()>;

  explicit ContextualOffers(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;

  /// Screens that must not be covered can receive offers themselves and show them later. Active until the result is
  /// destroyed. The latest caller receives the offers.
  [[nodiscard]] std::shared_ptr<void> SetContextualOfferTriggeredCallback(ContextualOfferTriggeredCallback callback);
  /// Returns false if the offer is not available.
  bool HandleContextualOffer(const std::string& contextualOfferID,
                             OnHandleContextualOfferComplete onComplete = nullptr);

  /// Shows the next waiting offer if enough time has passed.
  bool HandleContextualOfferScheduled();
  /// True if the offer is waiting to be shown. Until then it is not sold elsewhere.
  bool IsScheduled(std::string_view contextualOfferID) const;

 private:
  void OnTriggered(const std::string& contextualOfferID);
  bool Show(const QxStore_ContextualOffer& its, OnHandleContextualOfferComplete onComplete);

  std::vector<QxStore_ContextualOffer> scheduled_;
  DateTime lastShown_;
  std::weak_ptr<ContextualOfferTriggeredCallback> interceptor_;
};

}  // namespace corvane
