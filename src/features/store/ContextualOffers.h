#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "account/FeatureManager.h"
#include "protocol/store.h"

namespace corvane {

/// Offers that the server puts in front of the player: at once, or one by one when the player comes home.
class ContextualOffers final : public FeatureManager {
 public:
  using ContextualOfferTriggeredCallback = std::function<void(const std::string& contextualOfferID)>;
  /// The player is done with the pop-up.
  using OnHandleContextualOfferComplete = std::function<void()>;

  explicit ContextualOffers(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;

  /// Whoever shows something that must not be covered hears of offers instead of the player, until the result goes, and
  /// shows them later. The last one who asked hears.
  [[nodiscard]] std::shared_ptr<void> SetContextualOfferTriggeredCallback(ContextualOfferTriggeredCallback callback);
  /// False when it is not sold.
  bool HandleContextualOffer(const std::string& contextualOfferID,
                             OnHandleContextualOfferComplete onComplete = nullptr);

  /// Shows the next one, if it is time for one and any waits.
  bool HandleContextualOfferScheduled();
  /// Such are sold nowhere else before they were shown.
  bool IsScheduled(std::string_view contextualOfferID) const;

 private:
  void OnTriggered(const std::string& contextualOfferID);
  bool Show(const QxStore_ContextualOffer& its, OnHandleContextualOfferComplete onComplete);

  std::vector<QxStore_ContextualOffer> scheduled_;
  DateTime lastShown_;
  std::weak_ptr<ContextualOfferTriggeredCallback> interceptor_;
};

}  // namespace corvane
