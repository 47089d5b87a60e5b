#pragma once

#include "engine/device/PurchaseService.h"

namespace corvane {

/// Serves where there is no phone's store: it asks in a dialog, takes no money, and writes receipts that the realm
/// knows. What was paid stays in the preferences until it is confirmed, and is told again after a restart, as stores
/// do.
class PurchaseStandIn final : public engine::PurchaseService {
 public:
  void Register(const std::vector<std::string>& productIDs, Listener listener) override;
  void Buy(const std::string& productID) override;
  void Confirm(const std::string& transactionID) override;

 private:
  void Pay(const std::string& productID);
  Listener listener_;
};

}  // namespace corvane
